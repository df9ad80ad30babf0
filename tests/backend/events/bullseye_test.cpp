#include "backend/events/bullseye.h"

#include <gtest/gtest.h>

#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"

namespace backend {

class BullseyeTest : public ::testing::Test {
 protected:
  BullseyeTest() {
    std::filesystem::remove_all(_folder);
    services = std::make_unique<Services>(_folder, core::Folders::Content() / "metagame", "test");
    player = &services->players.Create().player;
    Wallet(*player).Add("trophies", 1000);
    Wallet(*player).Add("bullseyeTicket", 1);
    Wallet(*player).Add("hardCurrency", 100 - Gems());
  }
  Bullseye Event() { return Bullseye(*services, *player); }
  json::Value Answer() { return Event().Describe()["bullseye"]; }
  int64_t Gems() const { return Wallet::BalanceOf(*player, "hardCurrency"); }
  int64_t Coins() const { return Wallet::BalanceOf(*player, "softCurrency"); }
  Bullseye::End Play(int32_t score) {
    const std::string id = Event().Start().id;
    return Event().EndMatch(id, score);
  }

  // Returns another back end, in whose bullseye.json `member` is replaced.
  std::unique_ptr<Services> StartWith(const char* member, const json::Value& value) {
    const auto content = _folder / "metagame";
    std::filesystem::copy(core::Folders::Content() / "metagame", content);
    json::Value rules = json::ParseFile(content / "bullseye.json");
    rules.Set(member, value);
    core::ReplaceFile(content / "bullseye.json", json::Write(rules));
    return std::make_unique<Services>(_folder / "data", content, "test");
  }

  const std::filesystem::path _folder = core::Folders::Data() / "bullseye_test";
  std::unique_ptr<Services> services;
  Player* player = nullptr;
};

TEST_F(BullseyeTest, ATicketGoesWithTheEndOfItsRunAndThePrizeWaits) {
  const std::string left = Event().Start().id;  // abandoned by its match server
  const std::string id = Event().Start().id;
  EXPECT_EQ(Answer()["ticketsFree"], 1);
  for (int report = 0; report < 2; ++report) {  // repeated, as the first answer may have been lost
    const Bullseye::End end = Event().EndMatch(id, 190);
    EXPECT_EQ(end.rewardIndex, 2);
    EXPECT_EQ(end.costs, (std::array{30, 50}));
  }
  EXPECT_EQ(Event().EndMatch(left, 450).rewardIndex, -1);
  EXPECT_EQ(Answer()["ticketsFree"], 0);
  EXPECT_EQ(Answer()["tickets"], 1);
  EXPECT_EQ(Answer()["highscore"], 190);

  Play(50);  // a worse run neither adds nor removes a prize
  EXPECT_EQ(Answer()["tickets"], 0);
  EXPECT_THROW(Event().Start(), Refusal);
  EXPECT_EQ(Answer()["hasPendingRewards"], true);
  const int64_t coins = Coins();
  EXPECT_EQ(Event().Claim()["rewardBagType"], "super_bullseye_3");
  EXPECT_EQ(Coins(), coins + 200);
  EXPECT_THROW(Event().Claim(), Refusal);
  EXPECT_EQ(Answer()["hasPendingRewards"], false);
}

TEST_F(BullseyeTest, ContinuingARunIsPaidAfterTheMatchAndThePriceDoubles) {
  EXPECT_THROW(Event().Continue(1), Refusal);
  Play(190);
  const Bullseye::Match match = Event().Continue(2);
  EXPECT_EQ(match.extraRounds, (std::vector{4, 5}));
  EXPECT_EQ(std::tuple(match.score, match.roundStart, match.premiumMultiplier), std::tuple(190, 5, 2));
  EXPECT_EQ(Gems(), 100);
  Wallet(*player).Add("hardCurrency", -60);  // the player has spent the gems meanwhile
  const Bullseye::End end = Event().EndMatch(match.id, 250);
  EXPECT_EQ(end.rewardIndex, 3);
  EXPECT_EQ(end.costs, (std::array{60, 100}));
  EXPECT_EQ(Gems(), 0);
  Wallet(*player).Add("hardCurrency", 69);
  EXPECT_EQ(Gems(), 59);  // going on had cost 50 gems, of which 10 were still owed
  EXPECT_THROW(Event().Continue(1), Refusal);
  EXPECT_EQ(Answer()["matches"], 2);
  EXPECT_EQ(Event().Claim()["rewardBagType"], "super_bullseye_4");
  EXPECT_THROW(Event().Claim(), Refusal);
  EXPECT_EQ(Answer()["tickets"], 1);  // continued matches belong to one run and cost one ticket
}

TEST_F(BullseyeTest, ExtraRoundsCountThoughTheWeekEndsMeanwhileButNotAfterAClaim) {
  Play(190);
  const std::string overTheEnd = Event().Continue(2).id;
  services->clock.Move(7 * 86'400);
  EXPECT_EQ(Answer()["hasPendingRewards"], true);
  EXPECT_EQ(Event().EndMatch(overTheEnd, 250).rewardIndex, 3);
  EXPECT_EQ(Event().Claim()["rewardBagType"], "super_bullseye_4");
  EXPECT_THROW(Event().Claim(), Refusal);

  Play(190);
  const int64_t gems = Gems();
  const std::string claimed = Event().Continue(1).id;
  EXPECT_EQ(Event().Claim()["rewardBagType"], "super_bullseye_3");  // claimed on another device
  EXPECT_EQ(Event().EndMatch(claimed, 250).rewardIndex, -1);
  EXPECT_EQ(Gems(), gems);
  EXPECT_THROW(Event().Claim(), Refusal);

  Play(190);
  services->clock.Move(7 * 86'400);
  Event().Claim();
  EXPECT_EQ(Answer()["rewards"][0]["state"], metagame::BullseyeRewards::StateLocked) << "it can be won again";
}

// All rooms were taken, or the match's server died.
TEST_F(BullseyeTest, ARunGoesOnThoughItsNextMatchNeverBegan) {
  Play(190);
  const std::string lost = Event().Continue(1).id, match = Event().Continue(1).id;
  EXPECT_EQ(Event().EndMatch(lost, 450).rewardIndex, -1);
  EXPECT_EQ(Event().EndMatch(match, 250).rewardIndex, 3);
  EXPECT_EQ(Gems(), 70);
}

// The back end restarts with other prices while the player still sees the old ones.
TEST_F(BullseyeTest, ContinuingARunCostsWhatThePlayerWasShown) {
  const auto changed =
      StartWith("continues", json::Parse(R"([{"rounds": [5], "gems": 80}, {"rounds": [4, 5], "gems": 90}])"));
  for (const auto& [isOfBefore, price] : {std::pair(false, 30), {true, 80}}) {
    Wallet(*player).Add("hardCurrency", 100 - Gems());
    Wallet(*player).Add("bullseyeTicket", 1);
    Play(190);
    if (isOfBefore) {
      json::Value state = player->data["bullseye"], run = state["run"];
      run.Remove("continues");
      state.Set("run", run);
      player->data.Set("bullseye", state);
    }
    const std::string match = Bullseye(*changed, *player).Continue(1).id;
    Bullseye(*changed, *player).EndMatch(match, 200);
    EXPECT_EQ(Gems(), 100 - price);
  }
}

TEST_F(BullseyeTest, StringsOfATierAreGivenToo) {
  const std::string nylon = "33cdfa58-11a7-472b-a409-c3ce53375b6b";
  json::Value tier = services->documents.Content("bullseye")["rewards"][0];
  tier.Set("fixedItems", json::Object({{nylon, 7}}));
  const auto changed = StartWith("rewards", json::Array({tier}));
  Bullseye event(*changed, *player);
  event.EndMatch(event.Start().id, 60);
  const auto before = Inventory(*player, *changed).items.at(nylon).CopiesOwned;
  event.Claim();
  EXPECT_EQ(Inventory(*player, *changed).items.at(nylon).CopiesOwned, before + 7);
}

}  // namespace backend
