#include "engine/options.h"

#include <charconv>
#include <cstdio>

#include "core/errors.h"

namespace engine {

const char* const Options::usage = R"(Options:
  --window 540x960          the window's size
  --language de             the language, instead of the player's own
  --offline                 no network
  --data DIR                the folder of saves and preferences; headless: a new temporary one
  --set KEY=VALUE           a setting for this run
  --backend DIR             the folder of accounts and cloud saves; games that share it meet there

  --headless                no window and no sound; frames of a fixed length, as fast as they can
  --frames N                end after N frames
  --dt S                    the length of a headless frame in seconds, 1/60 unless given
  --seed N                  the seed of all random numbers; 1 in a headless run
  --clock 2024-05-01T12:00  the wall clock at the start, UTC
  --script FILE             lets a script play, one verb a line
  --check                   looks through all content for faults and ends
  --scene NAME              the scene to start in
  --content DIR             the packed content, instead of that beside the program
)";

Vector2 Options::parseSize(const std::string& text) {
    Vector2 size;
    if (std::sscanf(text.c_str(), "%fx%f", &size.x, &size.y) != 2 || size.x < 16 || size.y < 16)
        throw ArgumentError("A window has a size such as 540x960, not " + text);
    return size;
}

Options Options::parse(const std::vector<std::string>& arguments) {
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        const auto next = [&]() -> const std::string& {
            if (i + 1 >= arguments.size()) throw ArgumentError(name + " needs a value");
            return arguments[++i];
        };
        const auto number = [&](auto& value) {
            const std::string& text = next();
            const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
            if (error != std::errc() || end != text.data() + text.size())
                throw ArgumentError(name + " needs a number, not " + text);
        };
        if (name == "--help")
            options.help = true;
        else if (name == "--headless")
            options.headless = true;
        else if (name == "--check")
            options.check = options.headless = true;
        else if (name == "--offline")
            options.offline = true;
        else if (name == "--frames")
            number(options.frames);
        else if (name == "--dt")
            number(options.frameLength);
        else if (name == "--seed")
            number(options.seed.emplace());
        else if (name == "--data")
            options.data = next();
        else if (name == "--backend")
            options.settings["backend.folder"] = next();
        else if (name == "--content")
            options.content = next();
        else if (name == "--script")
            options.script = next();
        else if (name == "--scene")
            options.scene = next();
        else if (name == "--language")
            options.language = next();
        else if (name == "--clock") {
            options.clock = DateTime::parse(next());
            if (!options.clock) throw ArgumentError("--clock needs a time such as 2024-05-01T12:00");
        } else if (name == "--window") {
            options.window = parseSize(next());
        } else if (name == "--set") {
            const std::string& pair = next();
            const std::size_t equals = pair.find('=');
            if (equals == std::string::npos) throw ArgumentError("--set needs key=value");
            options.settings[pair.substr(0, equals)] = pair.substr(equals + 1);
        } else {
            throw ArgumentError("There is no option " + name + "; --help lists them");
        }
    }
    return options;
}

}  // namespace engine
