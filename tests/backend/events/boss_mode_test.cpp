#include "backend/events/boss_mode.h"

#include <gtest/gtest.h>

#include "backend/events/event_calendar.h"
#include "backend/events/minigames.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/folders.h"
#include "metagame/model/metagame_config_collection.h"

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

TEST_F(BossModeTest, EachBossPaysOnceAndNotTooSoonAfterTheLast) {
  const int64_t before = Coins();
  EXPECT_FALSE(Win(2));  // the first boss comes first
  EXPECT_TRUE(Win(1));
  EXPECT_TRUE(Bosses().CompleteStage(1));  // repeated because the answer was lost
  EXPECT_EQ(Seen()["currentStage"].Int(), 2);
  EXPECT_TRUE(Seen()["hasPendingReward"].Bool());  // waits even if the game was killed before the ceremony
  EXPECT_EQ(Coins(), before);
  EXPECT_EQ(Bosses().ClaimReward().Size(), 1);
  EXPECT_EQ(Bosses().ClaimReward().Size(), 0);
  EXPECT_EQ(Coins(), before + 200);
  EXPECT_FALSE(Seen()["hasPendingReward"].Bool());

  EXPECT_FALSE(Win(2, 10));  // too soon after the last win
  for (int32_t stage = 2; stage <= 5; ++stage) EXPECT_TRUE(Win(stage)) << stage;
  EXPECT_EQ(Bosses().ClaimReward().Size(), 5);
  EXPECT_FALSE(Win(5));  // beaten bosses don't pay again
  EXPECT_EQ(Seen()["currentStage"].Int(), 6);
}

// The connection broke just before the match, so the back end didn't hear of its start.
TEST_F(BossModeTest, AWinCountsThoughTheMatchsStartWasLost) {
  std::string string;  // one that wears out
  Inventory inventory(*player, *services);
  for (const auto& [id, card] : services->documents.Configs().ItemsConfig->GetConfigs())
    if (card.IsString() && !inventory.items.contains(id)) string = id;
  inventory.Earn(string, 5);
  inventory.ActiveDeck()->string = string;
  inventory.Save();

  Bosses().StartMatch();  // in the last event, without a win
  services->clock.Move(7 * 86'400);
  for (int report = 0; report < 2; ++report) {  // repeated, as the first answer may have been lost
    EXPECT_TRUE(Bosses().CompleteStage(1));
    services->clock.Move(60);
  }
  EXPECT_EQ(Seen()["currentStage"].Int(), 2);
  EXPECT_EQ(Bosses().ClaimReward().Size(), 1);
  EXPECT_EQ(Inventory(*player, *services).items.at(string).CopiesOwned, 5 - 2);

  Player& newcomer = services->players.Create().player;
  EXPECT_FALSE(BossMode(*services, newcomer).CompleteStage(1));
}

TEST_F(BossModeTest, WinsCountThoughTheMachinesClockWasSetBack) {
  ASSERT_TRUE(Win(1, 200));
  Bosses().ClaimReward();
  services->clock.Move(-150);
  EXPECT_TRUE(Win(2));
}

TEST_F(BossModeTest, NewcomersCantBeginEventsWhateverTheirProgramSends) {
  Player& newcomer = services->players.Create().player;
  EXPECT_THROW(BossMode(*services, newcomer).StartMatch(), Refusal);
  EXPECT_THROW(Minigame(*services, newcomer, "free_kick").Start(), Refusal);
}

TEST_F(BossModeTest, AMatchOutlivesItsEvent) {
  ASSERT_TRUE(Win(1));
  Bosses().StartMatch();
  EXPECT_TRUE(player->data["bossMode"]["match"]["since"].IsNumber());  // earlier back ends need it
  services->clock.Move(7 * 86'400);
  EXPECT_TRUE(Bosses().CompleteStage(2));
  EXPECT_EQ(Seen()["currentStage"].Int(), 1);
  EXPECT_EQ(Bosses().ClaimReward().Size(), 2);
}

}  // namespace backend
