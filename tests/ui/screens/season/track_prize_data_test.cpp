#include "ui/screens/season/track_prize_data.h"

#include "engine/core/engine_test.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct TrackPrizeDataTest : core::EngineTest {
  TrackPrizeDataTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
  }
  ~TrackPrizeDataTest() override { Localization::Reset(); }
};

TEST_F(TrackPrizeDataTest, OneThingStandsForAllThatAPrizeHolds) {
  const auto services = SampleServices();
  const TrackPrizeDataFactory factory(services);
  using enum TrackPrizeType;
  const struct {
    metagame::PackReward reward;
    TrackPrizeType type;
    const char* title;
  } cases[] = {
      {{.SoftCurrency = 200, .Chests = {{"gold", 1}}, .ChestsTour = "Tour2"}, Chest, "Gold bag"},
      {{.Chests = {{"gold", 5}}, .ChestsTour = "Tour2"}, Chest, "5x Gold bag"},
      {{.HardCurrency = 5, .SoftCurrency = 1200}, HardCurrency, "5"},
      {{.SoftCurrency = 1200, .Tickets = {{"season_token", 2}}}, SoftCurrency, "1,200"},
      {{.Boosters = {{std::string(metagame::MetagameBoostersConfig::kSMShardWildId), 1}}},
       SignatureMoveShard,
       nullptr},
      {{.Tickets = {{"season_token", 2}}}, Ticket, "2 Season token"},
  };
  for (const auto& [reward, type, title] : cases) {
    const TrackPrizeData prize = factory.Build(reward, TrackPrizeState::Unlocked, 3);
    EXPECT_EQ(prize.Type, type);
    EXPECT_TRUE(prize.HasReward && prize.Sprite);
    EXPECT_EQ(prize.State, TrackPrizeState::Unlocked);
    EXPECT_EQ(prize.MaxNumberOfRerolls, type == Chest ? 3 : 0);
    EXPECT_EQ(prize.Title.value().Text, title ? title : prize.Title->Text);
  }
  EXPECT_FALSE(factory.Build({}, TrackPrizeState::Locked, 0).HasReward);
}

}  // namespace
}  // namespace ui
