#pragma once

#include <cassert>
#include <thread>

namespace TorqEngine {

inline const std::thread::id mainThread = std::this_thread::get_id();

// Stops a debug build when another thread uses what belongs to the main one. The way back is `Engine::post`.
inline void assertMainThread() { assert(std::this_thread::get_id() == mainThread); }

}  // namespace TorqEngine
