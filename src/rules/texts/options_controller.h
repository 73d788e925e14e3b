#pragma once

#include "core/process_wide.h"
#include "observable/map/mutable_map.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The player's choices on this device: language, volumes and the like. They are no part of the save game. Every change
// is stored at once, and screens may follow the map.
class OptionsController final : public Object {
public:
    static constexpr char OPTION_LANGUAGE[] = "OPTION_LANGUAGE";
    static constexpr char OPTION_MUSIC_VOLUME[] = "OPTION_MUSIC_VOLUME";
    static constexpr char OPTION_SOUND_VOLUME[] = "OPTION_SOUND_VOLUME";
    static constexpr char OPTION_BGM[] = "OPTION_BGM";
    static constexpr char OPTION_POWERSAVE[] = "OPTION_POWERSAVE";  // minutes, 0 for never
    static constexpr char OPTION_SCIENTIFIC_NUMBER[] = "OPTION_SCIENTIFIC_NUMBER";
    static constexpr char OPTION_NOTIFICATION[] = "OPTION_NOTIIFICATION";  // as players' devices have it stored
    static constexpr char OPTION_ROUNDUP_LEVELING[] = "OPTION_ROUNDUP_LEVELING";

    OptionsController();
    static const Ref<OptionsController>& instance() { return singleton<OptionsController>(); }

    const Ref<MutableMap<std::string, std::string>>& preferences() const { return preferences_; }
    // Text that is no number reads as 0.
    float getPreferenceFloat(const std::string& key) const;
    int getPreferenceInt(const std::string& key) const;  // halves go to the even neighbour
    bool getPreferenceBool(const std::string& key) const;
    template <class T>
    void setPreference(const std::string& key, const T& value) {
        preferences_->upsert(key, toText(value));
    }

    // Other texts of this device, which nobody follows.
    static std::string getLocalPreference(const std::string& key, const std::string& defaultValue);
    static void setLocalPreference(const std::string& key, const std::string& value);

private:
    void onPreferenceChanged(const std::string& key, const std::string& value);

    Ref<MutableMap<std::string, std::string>> preferences_ = std::make_shared<MutableMap<std::string, std::string>>();
    Ref<Registration> reg_;
};

}  // namespace Kelmar::inline Hoardkeep
