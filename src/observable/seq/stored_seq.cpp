/*
 * Supplies the int and string lists, with their events, that the header declares extern.
 */
#include "observable/seq/stored_seq.h"

namespace TorqEngine {

// The extern declarations beside SingleSeqMutation<int> rely on these two as well.
template class SmartEvent<int, int>;
template class SmartEvent<int, int, int>;
template class StoredSeq<int>;
template class SmartEvent<int, std::string>;
template class SmartEvent<int, std::string, std::string>;
template class StoredSeq<std::string>;

}  // namespace TorqEngine
