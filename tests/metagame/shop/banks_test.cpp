/*
 * Checks the client's side of three shop features: a piggy bank that bags fill with points, a
 * coins bank that matches fill, and premium that runs for a set time. The fixture gives them one
 * player, one configuration and a clock that stands still until a test moves it, so times and
 * amounts can be compared exactly. Many checks feed a cache with JSON in the form of the back
 * end's answers and then look at its state. Two tests start a back end and go through the client
 * classes, which pass the answers on to the caches.
 */
#include "../model/clock_at.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/player.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/shop/premium.h"

namespace metagame {
namespace {

struct Configuration final : configuration::ReleaseRuntimeConfiguration {
  Configuration() {
    // Three missed fillings end the bank on most levels, but a single one does on level 2.
    _remote.PiggyBank = {.DefaultMaxResets = 3, .MaxResetsPerLevel = {{"2", 1}}};
    _remote.CoinsPiggyBank.Enabled = true;
    _remote.TourMechanicConfiguration.BagQueueEnabled = true;
  }
};

// Notes the reward instead of handing it out, so a test can see what an opened bank passes on.
struct NotingClaimer final : IRewardClaimer {
  ClaimedReward ClaimReward(const PackReward& reward, const json::Value&) const override {
    claimed = reward;
    return {reward, {}};
  }
  void ClaimRewards(const RewardList&) const override {}
  ClaimedReward ClaimRewards(const core::OrderedMap<std::string, int64_t>&,
                             const json::Value&) const override {
    return {};
  }
  void CorrectWildcards(const json::Value&) const override {}
  // Mutable because ClaimReward, which writes it, is const.
  mutable PackReward claimed;
};

// The first request never gets an answer.
struct FailsOnce final : net::IRequestChannel {
  // Counts the requests, the failed one included, so a test can tell a cached value from a new
  // request.
  int asked = 0;
  bool IsConnected() const override { return true; }
  void Request(const std::string&, const json::Value&, int32_t, net::SuccessCallback success,
               net::FailureCallback failure) override {
    if (++asked == 1) return failure({"DOZ-500", "", {}});
    // The amount is sent as text, and the test expects the number 1200 from it.
    success(json::Object({{"softCurrency", "1200"}, {"timesBought", 1}}));
  }
  void ForceDisconnect() override {}
};

class BanksTest : public OnlineTest {
 protected:
  BanksTest() {
    player = std::make_shared<MetagamePlayerCache>(
        std::make_shared<Player>("server", "token", "id"), seen,
        MetagamePlayerCache::Configs{configs.TourConfig, std::make_shared<MetagamePacksConfig>(), nullptr},
        configuration);
    // The high trophies put the player past the tour of the piggy bank. With 9 wins the coins
    // bank's test adds one more before it expects that bank to be available.
    player->UpdateCache(json::Parse(
        R"({"softCurrency": 0, "hardCurrency": 100, "trophies": 100000, "maxTrophies": 100000, "numberOfWins": 9})"));
    bank = core::Make<MetagamePiggyBankCache>(MetagamePiggyBankCache::Services{
        clock, configs.PiggyBankConfig, configs.TourConfig, player, configuration, seen});
  }
  // Replaces the bank's state as an answer from the back end would. The default expiry, the epoch,
  // stands for a bank that isn't counting down yet.
  void UpdateBank(int points, int level = 1, int resets = 0, const char* expiresAt = "1970-01-01T00:00:00Z") {
    bank->UpdateCache(json::Object({{"piggyBank", json::Object({{"points", points},
                                                                {"level", level},
                                                                {"resets", resets},
                                                                {"tourID", "Tour2"},
                                                                {"startedAt", "2023-11-14T00:00:00Z"},
                                                                {"expiresAt", expiresAt}})}}));
  }

  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::shared_ptr<Configuration> configuration = std::make_shared<Configuration>();
  // This is 2023-11-14T22:13:20Z, and the dates in the tests are chosen around it.
  const std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(1'700'000'000);
  const std::shared_ptr<LifetimeEvents> seen = std::make_shared<LifetimeEvents>();
  std::shared_ptr<MetagamePlayerCache> player;
  std::shared_ptr<MetagamePiggyBankCache> bank;
};

TEST_F(BanksTest, BagsFillThePiggyBankUntilItWaits) {
  EXPECT_FALSE(bank->AddPoints("king"));  // there is no bank yet
  // The state goes by how full the bank is and not by whether it has points: 149 of 300 still
  // counts as Empty, and the sponsor's 5 points make it 154, which is PartiallyFull.
  UpdateBank(149);
  EXPECT_EQ(bank->GetState(), PiggyBankState::Empty);
  EXPECT_FALSE(bank->AddPoints("unknown"));
  EXPECT_TRUE(bank->AddPoints("sponsor"));
  EXPECT_EQ(bank->GetState(), PiggyBankState::PartiallyFull);
  EXPECT_EQ(bank->GetCurrentRewards()[0].Amount, 770);  // 154 of 300 points are worth 770 of 1,500 coins

  // The king brings at least the 10 missing points, and the score stops at 300.
  UpdateBank(290);
  EXPECT_TRUE(bank->AddPoints("king"));
  EXPECT_EQ(bank->Current().Score, 300);
  EXPECT_EQ(bank->GetState(), PiggyBankState::Full);
  EXPECT_EQ(bank->GetStateBeforeAdd(), PiggyBankState::PartiallyFull);
  // 290 of 300 is 96.67 %, which is rounded down.
  EXPECT_EQ(bank->GetPercentageFullBeforeAdd(), 96);
  // The 48 hours start with the filling, by the client's own clock, before the back end has sent
  // an expiry.
  EXPECT_EQ(bank->GetRemainingTimeToExpire(), 48 * 3600);
  EXPECT_FALSE(bank->AddPoints("king"));
  EXPECT_TRUE(bank->ShouldTriggerAutomaticPopup());
  bank->SeenOfferPopup();
  EXPECT_FALSE(bank->ShouldTriggerAutomaticPopup());
  UpdateBank(300, 1, 0, "2023-11-16T22:13:23Z");  // by the back end's clock, which is 3 s ahead
  EXPECT_EQ(bank->GetRemainingTimeToExpire(), 48 * 3600 + 3);
  // The popup has to stay seen although the expiry has moved by 3 seconds, or one filling would
  // show it twice.
  EXPECT_FALSE(bank->ShouldTriggerAutomaticPopup());

  const int64_t scheduled = bank->Current().ExpiresAt;
  // The handler gets the time it was scheduled for and does nothing if that isn't the bank's
  // current expiry.
  bank->HandlePiggyBankExpired(scheduled - 1);  // an outdated call, from an earlier filling
  EXPECT_TRUE(bank->IsFull());
  clock->now = scheduled;
  // The bank stops being full in the very second of its expiry, even before the handler has run.
  EXPECT_FALSE(bank->IsFull());
  bank->HandlePiggyBankExpired(scheduled);
  // Expiry empties the bank and counts as one missed filling.
  EXPECT_EQ(std::pair(bank->Current().Score, bank->Current().Resets), std::pair(0, 1));
}

TEST_F(BanksTest, ThePiggyBankGoesAfterMissedFillingsAndItsLastLevel) {
  // Level 1 has no limit of its own, so the default of 3 applies: 2 resets still show the bank, 3
  // hide it.
  UpdateBank(0, 1, 2);
  EXPECT_TRUE(bank->ShouldDisplayPiggyBank());
  UpdateBank(0, 1, 3);
  EXPECT_FALSE(bank->ShouldDisplayPiggyBank());
  // Level 2 has its own limit of 1, so the first reset already hides the bank.
  UpdateBank(0, 2, 1);
  EXPECT_FALSE(bank->ShouldDisplayPiggyBank());
  // There are no resets here, so the level alone hides the bank.
  UpdateBank(0, 4);
  EXPECT_FALSE(bank->ShouldDisplayPiggyBank());
  EXPECT_FALSE(bank->AddPoints("king"));
  EXPECT_EQ(bank->GetState(), PiggyBankState::Empty) << "home asks for it whether there is one or not";
  // Brings back a bank that could be shown, so that the trophies alone decide the next check.
  UpdateBank(0);
  player->UpdateCache(json::Parse(R"({"trophies": 0, "maxTrophies": 0})"));
  EXPECT_FALSE(bank->ShouldDisplayPiggyBank());  // this player hasn't reached the bank's tour yet
  // An answer without a piggyBank leaves the client with no bank, which takes no points and still
  // reports Empty.
  bank->UpdateCache(json::Object());
  EXPECT_FALSE(bank->AddPoints("king"));
  EXPECT_EQ(bank->GetState(), PiggyBankState::Empty);
}

TEST_F(BanksTest, OpeningBringsThePrizesAndTheNextLevel) {
  StartBackend();
  OnlinePlayer online(*backend);
  // Sets the answer that the back end gives to this route, so the test knows the prizes in
  // advance.
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                    R"({"answers": {"metagame.piggyBankHandler.open": {"code": "DOZ-200", "payload": {
      "openingChestId": "1", "rewardContent": [], "reward": {"softCurrency": 1500, "hardCurrency": 3,
        "items": [{"itemId": "card", "quantity": 4}]},
      "piggyBank": {"points": 0, "level": 2, "resets": 0, "tourID": "Tour3", "startedAt": "2023-11-14T00:00:00Z",
        "expiresAt": "1970-01-01T00:00:00Z"}}}}})");
  const auto rewards = std::make_shared<NotingClaimer>();
  const auto opened = Wait(MetagamePiggyBankClient(online.lanes, bank, rewards).Open());
  EXPECT_EQ(opened.Prizes.SoftCurrency(), 1500);
  // The rewardContent of the answer is empty, so these amounts come from its reward.
  EXPECT_EQ(std::pair(rewards->claimed.SoftCurrency, rewards->claimed.HardCurrency), std::pair(1500, 3));
  EXPECT_EQ(rewards->claimed.Items, (PackReward::Amounts{{"card", 4}}));
  // The answer also carries the next bank, which has to replace the one in the cache.
  EXPECT_EQ(bank->Current().Level, 2);
}

TEST_F(BanksTest, TheCoinsBankIsAskedForUntilItIsKnown) {
  const logging::Capture log;
  const auto channel = std::make_shared<FailsOnce>();
  const auto coins = core::Make<CoinsPiggyBankCache>(
      CoinsPiggyBankCache::Services{configuration, player, configs.CoinsPiggyBankConfig, nullptr, seen,
                                    core::Make<net::RequestLanes>(channel)});
  // A failed request must not be remembered as the result, so the next Get asks again.
  EXPECT_FALSE(Wait(coins->Get()));
  EXPECT_EQ(Wait(coins->Get())->SoftCurrency, 1200);
  // Raises the count from 1 to 2 in the cache alone. The two requests counted at the end are the
  // failed one and the one that succeeded.
  coins->UpdateAfterClaim();
  EXPECT_EQ(Wait(coins->Get())->TimesBought, 2) << "the back end isn't asked again";
  EXPECT_EQ(channel->asked, 2);
}

TEST_F(BanksTest, MatchesFillTheCoinsBankOnceItIsUnlocked) {
  const auto coins = core::Make<CoinsPiggyBankCache>(
      CoinsPiggyBankCache::Services{configuration, player, configs.CoinsPiggyBankConfig, nullptr, seen});
  player->IncreaseWins(1);
  EXPECT_FALSE(coins->IsAvailable());  // the back end hasn't answered
  // Without an answer from the back end there is no amount to add to, so the match is dropped.
  coins->UpdateAfterMatch("Tour2", 4);
  EXPECT_FALSE(coins->Value());
  coins->UpdateCache(json::Parse(R"({"softCurrency": 0, "timesBought": 0})"));
  EXPECT_TRUE(coins->IsAvailable());

  coins->UpdateAfterMatch("Tour2", 4);  // the win that unlocks the bank
  EXPECT_EQ(coins->Value()->SoftCurrency, 1000);
  // From the second match on, points count: 4 points in Tour2 add 80, which is 20 for each.
  coins->UpdateAfterMatch("Tour2", 4);
  EXPECT_EQ(coins->Value()->SoftCurrency, 1080);
  // 70 points in Tour3 add 4,200, which is 60 for each. The single point after it adds only 30,
  // because the bank is fuller by then.
  coins->UpdateAfterMatch("Tour3", 70);
  EXPECT_EQ(coins->Value()->SoftCurrency, 5280);
  EXPECT_EQ(coins->GetMultiplier(), 5);
  coins->UpdateAfterMatch("Tour3", 1);  // a fuller bank earns less for each point
  EXPECT_EQ(coins->Value()->CoinsEarnedOnLastPlayedMatch, 30);
  // A tour that isn't known earns nothing and leaves the amount at 5,280 + 30.
  coins->UpdateAfterMatch("nowhere", 4);
  EXPECT_EQ(coins->Value()->SoftCurrency, 5310);

  // The third claim reaches the limit, and the amount is back at the 1,000 that the bank starts
  // with.
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(coins->IsMaxedOut());
    coins->UpdateAfterClaim();
  }
  EXPECT_TRUE(coins->IsMaxedOut());
  EXPECT_EQ(coins->Value()->SoftCurrency, 1000);
}

// Counts the unlocks, so that a repeated one is noticed.
struct Season final : IMetagameSeasonCache {
  void UnlockPremiumTrack() override { ++unlocked; }
  int32_t IncrementScore(int32_t) override { return 0; }
  int unlocked = 0;
};

TEST_F(BanksTest, PremiumIsActiveFromItsFirstToItsLastSecond) {
  const auto premium = std::make_shared<MetagamePremiumCache>(clock, configs.PremiumConfig, configuration);
  EXPECT_TRUE(premium->FreeTrialEnabled());
  EXPECT_FALSE(premium->IsActive());
  premium->UpdateCache(json::Parse(R"({"purchaseBlocked": true, "premium": {"type": "monthly",
      "startsAt": "2023-11-14T22:13:20Z", "endsAt": "2023-11-14T22:13:25Z"}})"));
  EXPECT_EQ(premium->Type, PremiumType::Monthly);
  // The period runs from second 0 to second 5 and includes both ends, so 5 is active and 6 isn't.
  for (const auto& [now, isActive] : {std::pair(-1, false), {0, true}, {5, true}, {6, false}}) {
    clock->now = 1'700'000'000 + now;
    EXPECT_EQ(premium->IsActive(), isActive) << now;
  }
  // One second after the end the remaining time is 0 and not negative.
  EXPECT_EQ(premium->RemainingTime(), 0);
  EXPECT_FALSE(premium->FreeTrialEnabled());
  EXPECT_FALSE(premium->Perks().FreeEntryEnabled);

  clock->now = 1'700'000'000;
  EXPECT_TRUE(premium->IsBagQueueEnabled());
  // The clock is inside the period again and End keeps its value, yet premium is off, so IsActive
  // doesn't rest on the times alone. The missing purchaseBlocked reads as false.
  premium->UpdateCache(json::Parse(R"({"ownedByAnotherAccount": true})"));
  EXPECT_FALSE(premium->IsActive());
  EXPECT_FALSE(premium->IsPurchaseBlocked);
  EXPECT_EQ(premium->End, 1'700'000'005);
  // The names are case-sensitive: "monthly" was understood above, while "Monthly" gives Null.
  EXPECT_EQ(PremiumTypeExtensions::ToPremiumType("Monthly"), PremiumType::Null);
}

TEST_F(BanksTest, NewPremiumUnlocksTheSeasonsTrackOnce) {
  StartBackend();
  OnlinePlayer online(*backend);
  const auto premium = std::make_shared<MetagamePremiumCache>(clock, configs.PremiumConfig, configuration);
  const auto season = std::make_shared<Season>();
  MetagamePremiumClient client(online.lanes, premium, season);
  EXPECT_FALSE(Wait(client.GetPremium()));
  EXPECT_EQ(season->unlocked, 0);
  // Puts premium straight into the account, with a period that contains the fixture's clock.
  online.account->data.Set("premium", json::Parse(R"({"type": "weekly", "startsAt": "2023-11-14T00:00:00Z",
      "endsAt": "2023-11-21T00:00:00Z"})"));
  Wait(client.GetPremium());
  // The second answer brings the same premium, which isn't new any more and must not unlock the
  // track again.
  Wait(client.GetPremium());
  EXPECT_TRUE(premium->IsActive());
  EXPECT_EQ(season->unlocked, 1);
}

}  // namespace
}  // namespace metagame
