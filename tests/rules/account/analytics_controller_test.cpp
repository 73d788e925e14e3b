#include "rules/account/analytics_controller.h"

#include <gtest/gtest.h>

using namespace Kelmar;

TEST(Analytics, CountsWhatOffersPaidUntilTheProgramEnds) {
    AnalyticsController run;
    EXPECT_EQ(run.count(AnalyticsController::KEY_OFFERWALL_CREDITED), 0);
    for (const int credits : {5, 7, -2}) run.sendCompletedOfferwallEvent("Shop Offerwall", credits);
    run.sendWatchedAdEvent("TV");
    EXPECT_EQ(run.count(AnalyticsController::KEY_OFFERWALL_CREDITED), 10);
    EXPECT_EQ(run.count(AnalyticsController::KEY_AD_WATCHED), 1);
}
