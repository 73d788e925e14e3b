#pragma once

#include <concepts>
#include <cstdint>
#include <random>
#include <string_view>
#include <utility>
#include <vector>

namespace TorqEngine {

// Random numbers that can be repeated. Every name draws its own sequence from the run's seed, so a new draw in one
// feature moves no other. Copies and later `Random`s of one name go on with the same sequence.
class Random {
public:
    explicit Random(std::string_view name);

    // Starts every sequence anew.
    static void seed(std::uint64_t seed);

    std::int64_t below(std::int64_t count);  // 0 to count - 1; 0 when there is nothing to choose
    // Both ends included.
    std::int64_t between(std::integral auto low, std::integral auto high) {
        return betweenWhole(static_cast<std::int64_t>(low), static_cast<std::int64_t>(high));
    }
    float between(float low, float high);
    double unit();     // [0, 1)
    float fraction();  // [0, 1]
    template <class T>
    void shuffle(std::vector<T>& list) {
        for (std::size_t i = list.size(); i > 1; --i)
            std::swap(list[i - 1], list[static_cast<std::size_t>(below(static_cast<std::int64_t>(i)))]);
    }

private:
    std::int64_t betweenWhole(std::int64_t low, std::int64_t high);

    std::mt19937_64* sequence_;  // owned by the process, never destroyed
};

}  // namespace TorqEngine
