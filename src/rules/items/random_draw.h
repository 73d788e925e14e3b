#pragma once

#include <functional>
#include <vector>

#include "core/errors.h"
#include "core/random.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Draws from pools whose entries have shares that add up to 1. The entries are gone through in a random order, so none
// gains by its place where the shares add up to more. Where they add up to less, a draw can fail.
struct RandomPoolDrawer {
    static std::size_t drawIndex(const std::vector<double>& shares, Random random = Random("RandomPoolDrawer"));
    static std::vector<std::size_t> drawIndexMultiple(const std::vector<double>& shares, int count);

    // `share` tells an entry's share, such as `&ExpeditionInfo::probability`.
    template <class T, class Share>
    static const T& drawRandom(const std::vector<T>& pool, Share share, Random random = Random("RandomPoolDrawer")) {
        std::vector<double> shares;
        for (const T& entry : pool) shares.push_back(std::invoke(share, entry));
        return pool.at(drawIndex(shares, random));
    }
    // Entries may come more than once.
    template <class T, class Share>
    static std::vector<T> drawRandomMultiple(const std::vector<T>& pool, Share share, int count) {
        std::vector<T> drawn;
        while (count-- > 0) drawn.push_back(drawRandom(pool, share));
        return drawn;
    }
};

}  // namespace Kelmar::inline Hoardkeep
