#pragma once

#include "observable/map/observable_set.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct ProfileData;

// The red dots that tell the player of something new. A feature lights one by its name, looking at the news puts it
// out, and every badge follows the set. Three of them tell of others: the buttons of the map, the shop and the goals.
class NotifyController final : public Object {
public:
    static constexpr char PRESTIGE[] = "prestige";
    static constexpr char WORLD_2[] = "world_2";
    static constexpr char TREEHOUSE[] = "treehouse";
    static constexpr char EXPEDITION[] = "expedition";
    static constexpr char TRAINING_STATION[] = "trainingStation";
    static constexpr char GACHA[] = "gacha";
    static constexpr char MAIN_MISSION[] = "mainMission";
    static constexpr char GALLERY[] = "gallery";
    static constexpr char BOUNTY_MISSION[] = "bountyMission";
    static constexpr char REFERRAL_REWARD[] = "referralReward";
    static constexpr char DAILY_MISSION[] = "dailyMission";
    static constexpr char ACHIEVEMENT[] = "achievement";
    static constexpr char SHOP_SOUL[] = "shop_soul";
    static constexpr char MENU_WORLD[] = "menu_world";
    static constexpr char MENU_SHOP[] = "menu_shop";
    static constexpr char MENU_GOALS[] = "menu_goals";

    static const Ref<NotifyController>& instance();
    static bool isWorldNotifier(const std::string& id);

    Ref<Set<std::string>> notifierSet() const { return notifierSet_; }
    void activateNotifier(const std::string& id);
    void deactivateNotifier(const std::string& id);
    void setNotifier(const std::string& id, bool active) { active ? activateNotifier(id) : deactivateNotifier(id); }

    void saveNotifierDataToLocal(ProfileData& data) const;
    void loadNotifierDataFromLocal(const ProfileData& data);
    void resetNotifierData();

private:
    void initialize();

    Ref<ObservableSet<std::string>> notifierSet_ = std::make_shared<ObservableSet<std::string>>();
    RegistrationGroup menuRegs_;
};

}  // namespace Kelmar::inline Hoardkeep
