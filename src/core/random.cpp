#include "core/random.h"

#include <map>
#include <string>

namespace TorqEngine {
namespace {

struct Sequences {
    std::uint64_t seed = 0;
    std::map<std::string, std::mt19937_64, std::less<>> byName;

    std::uint64_t seedOf(std::string_view name) const {
        std::uint64_t hash = 0xcbf29ce484222325 ^ seed;
        for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3;
        return hash;
    }
};

Sequences& sequences() {
    static auto* all = new Sequences;
    return *all;
}

}  // namespace

Random::Random(std::string_view name) {
    Sequences& all = sequences();
    auto at = all.byName.find(name);
    if (at == all.byName.end()) at = all.byName.emplace(name, std::mt19937_64(all.seedOf(name))).first;
    sequence_ = &at->second;
}

void Random::seed(std::uint64_t seed) {
    Sequences& all = sequences();
    all.seed = seed;
    for (auto& [name, sequence] : all.byName) sequence.seed(all.seedOf(name));
}

std::int64_t Random::below(std::int64_t count) { return count <= 1 ? 0 : betweenWhole(0, count - 1); }

std::int64_t Random::betweenWhole(std::int64_t low, std::int64_t high) {
    if (high < low) std::swap(low, high);
    const std::uint64_t choices = static_cast<std::uint64_t>(high) - static_cast<std::uint64_t>(low) + 1;
    if (choices == 0) return static_cast<std::int64_t>((*sequence_)());  // the whole range
    // Draws beyond the last whole multiple would favour the low numbers. Written out because the standard library's
    // distributions differ from one machine to the next.
    const std::uint64_t beyond = (UINT64_MAX % choices + 1) % choices;
    std::uint64_t drawn;
    do drawn = (*sequence_)();
    while (drawn > UINT64_MAX - beyond);
    return static_cast<std::int64_t>(static_cast<std::uint64_t>(low) + drawn % choices);
}

float Random::between(float low, float high) { return low + (high - low) * fraction(); }
double Random::unit() { return static_cast<double>((*sequence_)() >> 11) * 0x1p-53; }
float Random::fraction() { return static_cast<float>((*sequence_)() >> 40) / static_cast<float>(0xFFFFFF); }

}  // namespace TorqEngine
