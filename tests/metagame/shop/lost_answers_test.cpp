/*
 * Checks that calls whose answer gets lost still succeed over the next connection, and that client
 * and back end agree afterwards. The test first gives an account what the calls need, then loads
 * the caches from it, and finally runs a table of calls in order. They share one account and one
 * set of caches, so each call finds what the earlier ones left behind.
 */
#include "backend/events/prize_wheels.h"
#include "backend/events/season_track.h"
#include "backend/shop/piggy_banks.h"
#include "backend/wallet.h"
#include "engine/core/log.h"
#include "foundation/security/unique_id.h"
#include "metagame/events/gacha.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/lost_answer.h"
#include "metagame/progress/progress_caches.h"
#include "metagame/shop/metagame_redeem_code_client.h"
#include "metagame/shop/piggy_bank.h"

namespace metagame {
namespace {

struct LostAnswersTest : OnlineTest {
  LostAnswersTest() { StartBackend(); }
};

TEST_F(LostAnswersTest, WhatAPlayerHasWonShowsOverTheNextConnection) {
  const logging::Capture log;
  OnlinePlayer online(*backend);
  backend::Services& services = backend->GetServices();
  const auto clock = std::make_shared<foundation::SystemClock>();
  ProgressCaches caches(online, clock);
  const json::Value wheels = json::ParseFile(content / "wheel.json"), premium = wheels["premium"];
  // The test makes the ticket's id itself, so that the grant and the later spin name the same
  // ticket.
  const std::string ticket = foundation::UniqueId::Generate().ToString();
  // Has to happen before the caches are loaded, as they would otherwise not know of the trophies,
  // the filled bank or the season's points.
  services.Change([&] {
    backend::Wallet wallet(*online.account);
    for (const char* balance : {"trophies", "maxTrophies"}) wallet.Add(balance, 3000);
    wallet.Add("gacha_academy", 10);
    wallet.Add("hardCurrency", 1000);
    for (int bag = 0; bag < 20; ++bag) backend::FillPiggyBank(services, *online.account, "king");
    backend::SeasonTrack(*online.account, services).AddPoints(30);
    backend::PrizeWheels(services, *online.account).AddPremiumTicket(ticket, premium["productSku"].Text());
    return true;
  });
  Wait(caches.Load());
  const auto academy = core::Make<MetagameGachaCache>(
      MetagameGachaCache::Services{caches.player, clock, caches.configuration, caches.seen});
  // The gacha has a cache of its own beside the ProgressCaches, so it needs a separate request
  // before a prize can be drawn.
  academy->UpdateCache(Wait(online.queue->RequestAsync("metagame.gachaHandler.getAndPreparePlayerGacha")));
  const auto bank = core::Make<MetagamePiggyBankCache>(
      MetagamePiggyBankCache::Services{clock, caches.configs.PiggyBankConfig, caches.configs.TourConfig,
                                       caches.player, caches.configuration, caches.seen});
  // The id is copied before any reroll changes the list. The second reroll looks up its quest only
  // when it runs.
  const std::string quest = caches.quests->ActiveDailyQuests().front()->Id;
  const auto claimOnRoad = [&](const char* tour) {
    return caches.road->ClaimMarkerAsync(caches.road->GetTourMarkers(tour).front()).WithoutValue();
  };

  // Set if the lanes give up on a request. It has to stay false, because a lost answer should be
  // made up for without a restart.
  bool restarts = false;
  online.lanes->SetAbortCallback([&](const auto&, const auto&) { restarts = true; });
  // Pairs the route whose answer is lost with the call that asks for it. The calls are lambdas, so
  // nothing is sent before the loop reaches them.
  const struct {
    const char* route;
    std::function<core::Task<>()> ask;
  } cases[] = {
      {"metagame.wheelHandler.spinWheel",
       [&] {
         return MetagameWheelClient(online.queue, caches.rewards)
             .SpinWheel(wheels["id"].Text(), premium["id"].Text(), ticket, "")
             .WithoutValue();
       }},
      {"metagame.gachaHandler.drawGachaPrize",
       [&] {
         return MetagameGachaClient({online.queue, academy, caches.tokens, caches.rewards, caches.inventory})
             .RequestDrawGachaPrizesAsync(1)
             .WithoutValue();
       }},
      {"metagame.questsHandler.rerollQuestWithAd",
       [&] { return caches.questsClient.RerollQuestWithAd(quest, "video").WithoutValue(); }},
      {"metagame.questsHandler.rerollQuest",
       [&] {
         return caches.questsClient.RerollQuest(caches.quests->ActiveDailyQuests().back()->Id, "")
             .WithoutValue();
       }},
      {"metagame.trophyRoadHandler.claimMarker", [&] { return claimOnRoad("Tour1"); }},
      {"metagame.trophyRoadHandler.claimGrandTourMarker", [&] { return claimOnRoad("GrandTour"); }},
      {"metagame.piggyBankHandler.open",
       [&] { return MetagamePiggyBankClient(online.queue, bank, caches.rewards).Open().WithoutValue(); }},
      {"metagame.seasonHandler.claimNextMilestone",
       [&] {
         return caches.seasonClient.ClaimNextFreeMilestone(caches.seasons->CurrentSeason()).WithoutValue();
       }},
      {"metagame.redemptionCodeHandler.redeem",
       [&] {
         return MetagameRedeemCodeClient(online.queue, caches.player)
             .RedeemCode("WELCOME", [](int32_t, int32_t) {});
       }},
      {"metagame.trophyRoadHandler.getPlayerProgression",
       [&] {  // brings the prizes of the season that has ended
         // Moves the back end 28 days, or 2,419,200 seconds, ahead. This has to be the last case,
         // since the milestone above is claimed in the season that ends here.
         services.clock.Move(28 * 86'400);
         return caches.road->UpdateData();
       }}};
  for (const auto& [route, ask] : cases)
    EXPECT_TRUE(LoseAnswer<void>(online, route, ask).HasSucceeded()) << route;
  EXPECT_FALSE(restarts);
  // A prize that was lost or counted twice on the way would make the two balances differ.
  EXPECT_EQ(caches.player->SoftCurrency(), backend::Wallet(*online.account).Balance("softCurrency"));
}

}  // namespace
}  // namespace metagame
