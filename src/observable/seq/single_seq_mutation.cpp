/*
 * Supplies the code for single int and bool values that the header declares extern.
 */
#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {

template class SingleSeqMutation<int>;
template class SmartEvent<int, bool>;
template class SmartEvent<int, bool, bool>;
template class SingleSeqMutation<bool>;

}  // namespace TorqEngine
