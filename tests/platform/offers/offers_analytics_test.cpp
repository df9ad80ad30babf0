/*
 * Checks which offer events reach the analytics and how their parameters are written, with truth
 * values sent as the words True and False.
 */
#include "platform/offers/offers_analytics.h"

#include <gtest/gtest.h>

#include "platform/api/recording_analytics.h"

namespace platform {
namespace {

TEST(OffersAnalyticsTest, TellsOnlyWhatSomebodyWantsToKnow) {
  const auto analytics = std::make_shared<RecordingAnalytics>();
  // A list of names lets only those events through, so the first call below sends nothing; without
  // a list the same kind of event is sent.
  const OffersAnalytics some(analytics, {{std::string(OffersAnalytics::GetOfferSuccess)}});
  some.SendOfferValid("a", true, true, "");
  some.SendGetOfferSuccess("a");
  OffersAnalytics(analytics).SendOfferValid("b", true, false, "sold out");
  EXPECT_EQ(
      analytics->Events,
      (std::vector<std::string>{
          R"(liveops_sdk:offers:get_offer_success {"offer_id":"a","source":"OFFERS_MODULE","sdk_version":"2.5.0"})",
          R"(liveops_sdk:offers:offer_valid {"offer_id":"b","is_valid":"False","message":"sold out","enabled":"True","source":"OFFERS_MODULE","sdk_version":"2.5.0"})"}));
}

}  // namespace
}  // namespace platform
