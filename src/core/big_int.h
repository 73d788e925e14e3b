#pragma once

#include <boost/multiprecision/cpp_int.hpp>

namespace TorqEngine {

// Money and everything else that outgrows 64 bits.
using BigInt = boost::multiprecision::cpp_int;

}  // namespace TorqEngine
