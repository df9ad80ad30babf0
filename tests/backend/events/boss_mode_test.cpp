#include "backend/events/boss_mode.h"

#include <gtest/gtest.h>

#include "backend/events/event_calendar.h"
#include "backend/events/minigames.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/folders.h"

namespace backend {

class BossModeTest : public ::testing::Test {
 protected:
  BossModeTest() {
    std::filesystem::remove_all(_folder);
    services = std::make_unique<Services>(_folder, core::Folders::Content() / "metagame", "test");
    player = &services->players.Create().player;
    Wallet(*player).AddTrophies(100, *services);  // events begin with the second tour
  }
  BossMode Bosses() { return BossMode(*services, *player); }
  bool Win(int32_t stage, int64_t seconds = 60) {
    Bosses().StartMatch();
    services->clock.Move(seconds);
    return Bosses().CompleteStage(stage);
  }
  json::Value Seen() {  // as the player's client sees the event
    json::Value events = VisibleEvents(*services);
    BossMode::Personalize(events, *services, *player);
    for (const json::Value& event : events.At("OngoingEvents").Items())
      if (event.At("Type").Text() == "boss_mode") return event.At("Metadata");
    return {};
  }
  int64_t Coins() const { return Wallet::BalanceOf(*player, "softCurrency"); }

  const std::filesystem::path _folder = core::Folders::Data() / "boss_mode_test";
  std::unique_ptr<Services> services;
  Player* player = nullptr;
};

TEST_F(BossModeTest, EachBossPaysOnceAndOnlyForAMatch) {
  const int64_t before = Coins();
  EXPECT_FALSE(Bosses().CompleteStage(1));  // no match was played
  EXPECT_FALSE(Win(2));                     // the first boss comes first
  EXPECT_FALSE(Win(1, 10));                 // too short for a real match
  EXPECT_TRUE(Win(1));
  EXPECT_TRUE(Bosses().CompleteStage(1));  // repeated because the answer was lost
  EXPECT_EQ(Seen()["currentStage"].Int(), 2);
  EXPECT_TRUE(Seen()["hasPendingReward"].Bool());  // waits even if the game was killed before the ceremony
  EXPECT_EQ(Coins(), before);
  EXPECT_EQ(Bosses().ClaimReward().Size(), 1);
  EXPECT_EQ(Bosses().ClaimReward().Size(), 0);
  EXPECT_EQ(Coins(), before + 200);
  EXPECT_FALSE(Seen()["hasPendingReward"].Bool());

  for (int32_t stage = 2; stage <= 5; ++stage) EXPECT_TRUE(Win(stage)) << stage;
  EXPECT_EQ(Bosses().ClaimReward().Size(), 5);
  EXPECT_FALSE(Win(5));  // beaten bosses don't pay again
  EXPECT_EQ(Seen()["currentStage"].Int(), 6);
}

TEST_F(BossModeTest, NewcomersCantBeginEventsWhateverTheirProgramSends) {
  Player& newcomer = services->players.Create().player;
  EXPECT_THROW(BossMode(*services, newcomer).StartMatch(), Refusal);
  EXPECT_THROW(Minigame(*services, newcomer, "free_kick").Start(), Refusal);
}

TEST_F(BossModeTest, AMatchOutlivesItsEvent) {
  ASSERT_TRUE(Win(1));
  Bosses().StartMatch();
  services->clock.Move(7 * 86'400);
  EXPECT_TRUE(Bosses().CompleteStage(2));
  EXPECT_EQ(Seen()["currentStage"].Int(), 1);
  EXPECT_EQ(Bosses().ClaimReward().Size(), 2);
}

}  // namespace backend
