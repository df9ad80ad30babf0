#include "ui/screens/match/match_exits.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "liveops/api/rudara_ads.h"
#include "match/model/match_type.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct Interstitials final : liveops::NullRudaraAds {
  bool CanShowInterstitial() const override { return true; }
  core::Task<> GetInterstitial(liveops::InterstitialExitMode) override {
    ++shown;
    return core::Task<>::Completed();
  }
  int shown = 0;
};

struct MatchExitsTest : core::EngineTest {};

TEST_F(MatchExitsTest, FriendsLeaveTheirMatchWithoutAnAd) {
  namespace Type = match::MatchType;
  const std::shared_ptr<ClientServices> services = SampleServices();
  for (const auto& [type, ads] : {std::pair(Type::MatchTypeNormal, 1), {Type::MatchTypeFriend, 0}}) {
    const auto shown = std::make_shared<Interstitials>();
    services->Ads = shown;
    const auto exits = core::Make<MatchExits>(services, MatchKind::Of(type));
    const core::Task<> left = exits->Left();
    exits->ExitMatch();
    core::Frame::Step();
    EXPECT_TRUE(left.IsEnded());
    EXPECT_EQ(shown->shown, ads) << type;
  }
}

}  // namespace
}  // namespace ui
