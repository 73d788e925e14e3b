#pragma once

#include <vector>

namespace TorqEngine {
inline namespace datastructure {

// Lists in the rows of tables: one whose elements stand in one line, and one with a line for each.
template <class T>
struct InlineList : std::vector<T> {};
template <class T>
struct NewLineList : std::vector<T> {};

}  // namespace datastructure
}  // namespace TorqEngine
