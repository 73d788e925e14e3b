/*
 * Checks that prestige stops at the last level in the table and survives saving and loading.
 */
#include "rules/tower/prestige_controller.h"

#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

using Prestige = OwnedThings;

TEST_F(Prestige, RisesToTheLastLevelAndIsKept) {
    const auto& prestige = PrestigeController::instance();
    // One time more than there are levels: the third call changes nothing and only leaves a line
    // in the log.
    for (int i = 0; i < 3; ++i) prestige->prestige(Awaken::Awaken0);
    EXPECT_EQ(prestige->getPrestigeLevel(Awaken::Awaken0), 2);
    EXPECT_TRUE(prestige->isPrestigeMax(Awaken::Awaken0));
    EXPECT_TRUE(engine::Log::contains("Prestige Already Max Level: Awaken0"));
    EXPECT_ANY_THROW(PrestigeInfoManager::instance()->getNext(Awaken::Awaken0));

    ProfileData profile;
    prestige->savePrestigeDataToLocal(profile);
    // Loading an empty profile clears the levels, so the 2 found later must come from the saved
    // one.
    prestige->loadPrestigeDataFromLocal({});
    EXPECT_EQ(prestige->getTotalPrestigeLv(), 0);
    profile.Prestige.set(Awaken::Awaken1, 8);  // once there were more levels
    prestige->loadPrestigeDataFromLocal(profile);
    EXPECT_EQ(prestige->getPrestigeLevel(Awaken::Awaken0), 2);
    EXPECT_EQ(prestige->getPrestigeLevel(Awaken::Awaken1), 0);
}
