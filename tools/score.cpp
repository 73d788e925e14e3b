#include "tools/score.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <random>
#include <vector>

#include "core/json.h"

namespace packer {
namespace {

using namespace TorqEngine;
constexpr int rate = 44100;

enum class Wave { Sine, Triangle, Square, Saw, Noise };
BOOST_DESCRIBE_ENUM(Wave, Sine, Triangle, Square, Saw, Noise)

struct Note {
    std::string pitch;  // "C5", "F#4", "E4+G4" for a chord, "-" for a rest
    float beats = 1;
};
BOOST_DESCRIBE_STRUCT(Note, (), (pitch, beats))

struct Voice {
    Wave wave = Wave::Sine;
    float volume = 0.5f;
    float attack = 0.01f, decay = 0.1f, sustain = 0.6f, release = 0.1f;  // seconds, and a part of the volume
    float slide = 0;                                                     // half tones over the length of a note
    std::vector<Note> notes;
};
BOOST_DESCRIBE_STRUCT(Voice, (), (wave, volume, attack, decay, sustain, release, slide, notes))

struct Score {
    float tempo = 120;  // beats a minute
    std::vector<Voice> voices;
};
BOOST_DESCRIBE_STRUCT(Score, (), (tempo, voices))

double frequencyOf(std::string_view pitch) {
    constexpr int halfTones[] = {9, 11, 0, 2, 4, 5, 7};  // A to G
    if (pitch.size() < 2 || pitch[0] < 'A' || pitch[0] > 'G')
        throw FormatError("there is no note \"" + std::string(pitch) + "\"");
    int tone = halfTones[pitch[0] - 'A'];
    if (pitch[1] == '#') ++tone;
    if (pitch[1] == 'b') --tone;
    tone += 12 * (pitch.back() - '0' + 1);
    return 440 * std::pow(2, (tone - 69) / 12.0);
}

}  // namespace

std::string renderScore(std::string_view json) {
    Score score;
    readJson(score, json, {.positional = true});
    std::vector<double> sound;
    std::mt19937 noise(1);
    for (const Voice& voice : score.voices) {
        double start = 0;
        for (const Note& note : voice.notes) {
            const double length = note.beats * 60.0 / score.tempo;
            const auto first = static_cast<std::size_t>(start * rate);
            const auto count = static_cast<std::size_t>((length + voice.release) * rate);
            if (sound.size() < first + count) sound.resize(first + count);
            for (std::string_view rest = note.pitch; !rest.empty() && rest != "-";) {
                const std::size_t plus = std::min(rest.find('+'), rest.size());
                const double frequency = frequencyOf(rest.substr(0, plus));
                rest.remove_prefix(std::min(plus + 1, rest.size()));
                double phase = 0, held = 0;
                for (std::size_t i = 0; i < count; ++i) {
                    const double t = static_cast<double>(i) / rate;
                    const double before = phase;
                    phase += frequency * std::pow(2, voice.slide * t / length / 12) / rate;
                    const double turn = phase - std::floor(phase);
                    double value = 0;
                    switch (voice.wave) {
                        case Wave::Sine:
                            value = std::sin(turn * 2 * std::numbers::pi);
                            break;
                        case Wave::Triangle:
                            value = 4 * std::abs(turn - 0.5) - 1;
                            break;
                        case Wave::Square:
                            value = turn < 0.5 ? 0.6 : -0.6;
                            break;
                        case Wave::Saw:
                            value = (2 * turn - 1) * 0.7;
                            break;
                        case Wave::Noise:
                            if (std::floor(before * 16) != std::floor(phase * 16))
                                held = static_cast<double>(noise()) / 2147483648.0 - 1;
                            value = held;
                            break;
                    }
                    double loudness = t < voice.attack ? t / voice.attack
                                      : t < voice.attack + voice.decay
                                          ? 1 - (1 - voice.sustain) * (t - voice.attack) / voice.decay
                                          : voice.sustain;
                    if (t > length) loudness *= std::max(0.0, 1 - (t - length) / voice.release);
                    sound[first + i] += value * loudness * voice.volume;
                }
            }
            start += length;
        }
    }
    std::string wav;
    const auto number = [&](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) wav += static_cast<char>(value >> (8 * i));
    };
    const auto size = static_cast<std::uint32_t>(sound.size() * 2);
    wav += "RIFF";
    number(36 + size, 4);
    wav += "WAVEfmt ";
    number(16, 4);
    number(1, 2);
    number(1, 2);
    number(rate, 4);
    number(rate * 2, 4);
    number(2, 2);
    number(16, 2);
    wav += "data";
    number(size, 4);
    for (const double sample : sound)
        number(static_cast<std::uint32_t>(static_cast<std::int32_t>(std::clamp(std::tanh(sample), -1.0, 1.0) * 32000)),
               2);
    return wav;
}

}  // namespace packer
