#pragma once

#include "core/ordered_map.h"
#include "core/service.h"

namespace Kelmar {

using namespace TorqEngine;

// What a report of a crash tells of the run besides the crash. This one only keeps the notes.
class ICrashNotes : public Object {
public:
    virtual void note(const std::string& key, const std::string& value) { notes[key] = value; }
    OrderedMap<std::string, std::string> notes;
};

}  // namespace Kelmar
