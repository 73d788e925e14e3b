#pragma once

#include <string>

#include "observable/bulk_change_extension.h"
#include "observable/seq/seq.h"

namespace TorqEngine {

// Writes down what the listeners of a collection hear, in one line: "+a 1" for an addition, "-a 1" for a removal, "=a
// 2<1" for 2 in place of 1. Several collections can write into the same line.
class ChangeLog {
public:
    template <class K, class V>
    void follow(const std::string& name, const ChangeEvents<K, V>& source) {
        registrations_ += BulkChangeExtension::register_(
            source, [=, this](const K& key, const V& value) { write(name, "+", key, toText(value)); },
            [=, this](const K& key, const V& old) { write(name, "-", key, toText(old)); },
            [=, this](const K& key, const V& value, const V& old) {
                write(name, "=", key, toText(value) + "<" + toText(old));
            });
    }
    void note(const std::string& what) { text_ += (text_.empty() ? "" : ", ") + what; }
    std::string take() { return std::exchange(text_, ""); }

private:
    template <class K>
    void write(const std::string& name, const char* what, const K& key, const std::string& values) {
        note(name + what + toText(key) + " " + values);
    }

    std::string text_;
    RegistrationGroup registrations_;
};

template <class T>
std::string text(const Seq<T>& seq) {
    std::string text;
    for (const T& value : seq) text += (text.empty() ? "" : " ") + toText(value);
    return text;
}

}  // namespace TorqEngine
