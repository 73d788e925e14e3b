#pragma once

#include <boost/json/serialize.hpp>
#include <functional>

#include "core/json.h"
#include "engine/files.h"

// A save of long ago, with something of everything in it.
inline std::string goldenSave() {
    return engine::Files::read(engine::Paths::content() + "/../../../tests/rules/save/golden_save.json");
}

// What a value in a save may have become.
struct Damage {
    const char* name;
    boost::json::value number, date, bigNumber, time;  // none: it is missing
    boost::json::value word{};                         // none: words are spared
};

inline const Damage damages[] = {
    {"Zero", 0, 0, "0", "00:00:00"},
    {"Negative", -1, -1, "-1", "-00:00:01"},
    {"TheGreatest", INT32_MAX, INT64_MAX, "999999999999999999999999999999999999999999", "10675199.02:48:05.4775807"},
    {"AText", "soon", "soon", "soon", "soon"},
    {"Missing", nullptr, nullptr, nullptr, nullptr},
};
// A name that another version of the game may have given.
inline const Damage unknownName{"AnUnknownName", nullptr, nullptr, nullptr, nullptr, "Unheard"};

// Damages the numbers, or the words, that `choose` wants, given a name such as "Floors.row" and what it is.
inline void damage(boost::json::value& save, const Damage& how,
                   const std::function<bool(const std::string&, const boost::json::value&)>& choose,
                   const std::string& place = "") {
    if (auto* list = save.if_array())
        for (auto& element : *list) damage(element, how, choose, place);
    auto* members = save.if_object();
    for (std::size_t i = members ? members->size() : 0; i-- > 0;) {
        auto& [key, value] = *(members->begin() + i);
        const std::string name = place + (place.empty() ? "" : ".") + std::string(key);
        const std::string text = value.is_string() ? std::string(value.get_string()) : "";
        const bool isTime = text.find(':') != std::string::npos;
        const auto holdsOnly = [&](const char* signs) { return text.find_first_not_of(signs) == std::string::npos; };
        const bool isNumber = value.is_number() || (!text.empty() && holdsOnly(isTime ? "0123456789:." : "0123456789"));
        const bool isWord = !isNumber && !holdsOnly("0123456789abcdef-");  // and no id
        if (how.word.is_null() ? !isNumber : !isWord) {
            damage(value, how, choose, name);
        } else if (choose(name, value)) {
            const bool isDate = value.is_int64() && value.get_int64() > INT32_MAX;
            const auto& broken = isWord              ? how.word
                                 : isDate            ? how.date
                                 : value.is_number() ? how.number
                                 : isTime            ? how.time
                                                     : how.bigNumber;
            broken.is_null() ? (void)members->erase(members->begin() + i) : (void)(value = broken);
        }
    }
}
