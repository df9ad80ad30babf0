#include "metagame/events/metagame_events_cache.h"

#include "backend/events/tournaments.h"
#include "backend/matches/match_results.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/champion_badge.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/gacha.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/lost_answer.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/player.h"
#include "metagame/real_claimer.h"
#include "protos/match_ended.pb.h"

namespace metagame {
namespace {

struct Configuration final : configuration::ReleaseRuntimeConfiguration {
  Configuration() {
    _remote.FreeKickConfiguration.Enabled = _remote.PopABarrelConfiguration.PopABarrelEnabled = true;
  }
};

class MetagameEventsCacheTest : public OnlineTest {
 protected:
  MetagameEventsCacheTest() {
    print = [this](const std::string& line) {
      for (const char* route : {"getVisibleEvents", "getPlayerTournament", "getMinigameTemplate"})
        if (line.find(route) != line.npos)
          withToken[route] = line.find(R"("accessToken":"...")") != line.npos;
    };
    StartBackend();
    online = std::make_unique<OnlinePlayer>(*backend);
    player = std::make_shared<MetagamePlayerCache>(
        std::make_shared<Player>("server", online->accessToken, online->id), seen,
        MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration);
    events = core::Make<MetagameEventsCache>(MetagameEventsCache::Services{
        .clock =
            std::shared_ptr<const foundation::IClock>(std::shared_ptr<void>(), &backend->GetServices().clock),
        .configuration = configuration,
        .seen = seen,
        .events = configs.EventsConfig,
        .tours = configs.TourConfig,
        .player = player,
        .freeKickPass = core::Make<MetagameFreeKickPassCache>(seen),
        .pay = [this](const BuyInfo& price, bool) {
          player->AddCurrencyRewards(-price.HardCurrency, -price.SoftCurrency);
          return MetagameEventsCache::Payment{price.SoftCurrency, price.HardCurrency};
        }});
    rewards = MakeClaimer({.PlayerCache = player,
                           .PlayerInventoryCache = std::make_shared<PlayerInventoryCache>(
                               configs, std::make_shared<FakePremium>(), configuration),
                           .PlayerBoosterInventoryCache = boosters},
                          configs, configuration);
    events->SetClient(std::make_shared<MetagameEventsClient>(online->queue, online->client,
                                                             std::make_shared<MetagameRegionCache>()),
                      rewards);
  }
  // Sets the back end's answer from now on.
  void Answer(const char* route, const char* payload) {
    answers.Set(route, json::Object({{"code", "DOZ-200"}, {"payload", json::Parse(payload)}}));
    core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                      json::Write(json::Object({{"answers", answers}})));
  }
  // Restores a lost connection.
  void ComeBack() {
    ASSERT_TRUE(Until([&] { return online->client->IsInitialized(); }));
    online->client->Reconnect();
    ASSERT_TRUE(Until([&] { return online->client->IsConnected(); }));
    Wait(online->queue->RequestOffQueueAsync("metagame.seasonHandler.getSeasons",
                                             json::Object({{"accessToken", online->accessToken}})));
    online->lanes->ResumeRequests();
  }

  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
      std::make_shared<Configuration>();
  const std::shared_ptr<LifetimeEvents> seen = std::make_shared<LifetimeEvents>();
  const std::shared_ptr<PlayerBoosterInventoryCache> boosters =
      std::make_shared<PlayerBoosterInventoryCache>(configs.BoostersConfig, configs.ItemsConfig);
  json::Value answers = json::Object();
  std::map<std::string, bool> withToken;  // whether each request contained the player's token
  std::unique_ptr<OnlinePlayer> online;
  std::shared_ptr<MetagamePlayerCache> player;
  std::shared_ptr<MetagameEventsCache> events;
  std::shared_ptr<const RewardClaimer> rewards;
};

}  // namespace

TEST_F(MetagameEventsCacheTest, ARefreshFetchesEachKindThatRuns) {
  // A bad answer, so only the minigames are missing.
  Answer("metagame.miniGameHandler.getMinigameTemplate", "[]");
  const auto before = events->RefreshToken();
  std::set<MetagameEventType> updated;
  const auto refresh = events->RefreshEvents([&](MetagameEventType type) { updated.insert(type); });
  EXPECT_TRUE(events->Refreshing());
  Wait(refresh);
  EXPECT_FALSE(events->Refreshing());
  EXPECT_TRUE(updated.empty());  // the callbacks come later
  EXPECT_NE(events->RefreshToken(), before);
  EXPECT_GE(events->AllOnGoing().size(), 5);  // one more at weekends; the academy isn't unlocked
  EXPECT_EQ(events->AllUpcoming().size(), 6);
  EXPECT_TRUE(Until([&] { return updated.contains(MetagameEventType::Tournament); }));
  EXPECT_FALSE(events->FreeKickCache()->IsAvailable());
  EXPECT_TRUE(events->TournamentCache()->IsAvailable());
  EXPECT_TRUE(Until([&] {
    return withToken == std::map<std::string, bool>{{"getMinigameTemplate", true},
                                                    {"getPlayerTournament", true},
                                                    {"getVisibleEvents", true}};
  }));
}

TEST_F(MetagameEventsCacheTest, PrizesArePaidOnceTheyCanBeRead) {
  Answer("metagame.miniGameHandler.claimRewards",
         R"({"rewardBagType": "king", "reward": {"softCurrency": 70, "hardCurrency": 3, "boosters": [
             {"boosterID": "80bfff08-a660-4aca-9287-5eb0b7ad3f96", "quantity": 2}]}})");
  const int64_t coins = player->SoftCurrency();
  EXPECT_EQ(Wait(events->MiniGameClaimReward()).RewardBagType, "king");
  EXPECT_EQ(player->SoftCurrency(), coins + 70);
  EXPECT_EQ((*boosters)[std::string(MetagameBoostersConfig::kEnergyDrinkBoosterId)].Quantity, 2);

  Answer("metagame.eventsHandler.bullseyeClaimReward", "{}");
  const auto claim = events->BullseyeClaimReward(1, 0);
  ASSERT_TRUE(Until([&] { return claim.IsEnded(); }));
  try {
    claim.Get();
    ADD_FAILURE() << "it had no prize";
  } catch (const net::MetagameClientResponseException& error) {
    EXPECT_EQ(error.Code(), "DOZ-500");
  }
}

// By then, the screen that sent the request may be gone. Claims are sent again if the connection is lost
// before the answer.
TEST_F(MetagameEventsCacheTest, APrizeCountsAsSoonAsTheAnswerArrives) {
  constexpr const char* given = R"({"rewards": [{"id": "softCurrency", "quantity": 70}]})";
  const auto pass = core::Make<MetagameFreeKickPassCache>(seen);
  pass->UpdateCache(json::Parse(R"({"instanceId": "p"})"));
  const struct {
    const char *route, *answer;
    std::function<void()> claim;
    bool isRepeated = true;
  } cases[] = {
      {"bossModeHandler.claimReward", given,
       [&] { MetagameBossModeClient(online->queue, rewards, "", "").ClaimReward().Forget(); }},
      {"miniGameHandler.claimFreeKickPassMilestone", given,
       [&] {
         MetagameFreeKickPassClient(online->queue, pass, rewards).ClaimFreeKickPassMilestone(true).Forget();
       }},
      {"miniGameHandler.claimMilestoneRewards", given,
       [&] { events->PopABarrelClaimMilestone(100).Forget(); }},
      {"miniGameHandler.finishMatch",
       R"({"finishedMatch": {"matchXP": 5, "matchRewards": [{"id": "softCurrency", "quantity": 70}]}})",
       [&] { events->MiniGameFinish(json::Object()).Forget(); }, /*isRepeated=*/false},
      {"wheelHandler.spinWheel",
       R"({"updatedGroupedWheel": null, "drawnIndex": 0, "rewardedWedge": {"type": "WEDGE_TYPE_REGULAR", "weight": 1,
           "reward": {"id": "softCurrency", "quantity": 70, "category": "coins"}}})",
       [&] { MetagameWheelClient(online->queue, rewards).SpinWheel("g", "w", "t", "").Forget(); }}};
  for (const auto& [route, answer, claim, isRepeated] : cases) {
    Answer((std::string("metagame.") + route).c_str(), answer);
    const int64_t coins = player->SoftCurrency();
    claim();
    if (isRepeated) {
      online->client->ForceDisconnect();
      ComeBack();
    }
    EXPECT_TRUE(Until([&] { return player->SoftCurrency() == coins + 70; })) << route;
  }
}

// The player has had enough time to beat the first giant.
struct BeatenGiantTest : MetagameEventsCacheTest {
  BeatenGiantTest() {
    backend::Wallet(*online->account)
        .AddTrophies(100, backend->GetServices());  // events need the second tour
    bosses.StartMatch();
    EXPECT_TRUE(Until([&] { return State("match").IsObject(); }));
    backend->GetServices().clock.Move(60);
  }
  json::Value State(const char* key) const { return online->account->data["bossMode"][key]; }
  void AnswerReports(const char* how) {
    core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                      std::string(R"({"answers": {"metagame.bossModeHandler.completeStage": )") + how + "}}");
  }

  MetagameBossModeClient bosses{online->queue, rewards, "ann", "e"};
};

TEST_F(BeatenGiantTest, CountsAlsoWhenTheConnectionIsLost) {
  AnswerReports(R"({"code": "DOZ-400"})");
  EXPECT_FALSE(Wait(bosses.CompleteStage(1)));  // refused, so it isn't sent again
  EXPECT_FALSE(Wait(bosses.ReportUnacknowledgedWin()));
  EXPECT_TRUE(online->client->IsConnected());

  AnswerReports(R"({"silent": true})");
  const auto reporting = bosses.CompleteStage(1);
  ASSERT_TRUE(Until([&] { return State("match").IsNull(); }));
  AnswerReports("null");
  online->client->ForceDisconnect();
  ComeBack();
  EXPECT_TRUE(Wait(reporting));
  EXPECT_EQ(State("rewards").Size(), 1);
}

TEST_F(BeatenGiantTest, IsReportedLaterWhenNoConnectionLasts) {
  int aborts = 0;  // an abort would make the game start over
  online->lanes->SetAbortCallback([&](const auto&, const auto&) { ++aborts; });
  AnswerReports(R"({"code": "TRW-LIB-400"})");
  const auto reporting = bosses.CompleteStage(1);
  for (int lost = 0; lost < 2; ++lost) ComeBack();
  EXPECT_FALSE(Wait(reporting));
  EXPECT_EQ(aborts, 0);

  AnswerReports("null");
  for (const auto& [player, event] : {std::pair("bob", "e"), {"ann", "the next event"}})
    EXPECT_FALSE(
        Wait(MetagameBossModeClient(online->queue, rewards, player, event).ReportUnacknowledgedWin()));
  EXPECT_TRUE(Wait(bosses.ReportUnacknowledgedWin()));
  EXPECT_EQ(State("rewards").Size(), 1);
  EXPECT_FALSE(Wait(bosses.ReportUnacknowledgedWin()));  // the back end already knows of the win
}

TEST_F(MetagameEventsCacheTest, TheAcademysPrizesCountOnce) {
  backend::Wallet wallet(*online->account);
  wallet.Add("maxTrophies", 3000);
  wallet.Add("gacha_academy", 100);
  const auto tokens = core::Make<PlayerTokensCache>();
  const auto cards =
      std::make_shared<PlayerInventoryCache>(configs, std::make_shared<FakePremium>(), configuration);
  const auto claimer = MakeClaimer(
      {.PlayerCache = player,
       .PlayerInventoryCache = cards,
       .PlayerBoosterInventoryCache = boosters,
       .BagCache = std::make_shared<MetagameBagCache>(configs.BagsConfig, configuration,
                                                      std::make_shared<foundation::SystemClock>()),
       .SignatureMoveCache = std::make_shared<MetagameSignatureMoveCache>(configs.SignatureMovesConfig),
       .PlayerTokensCache = tokens},
      configs, configuration);
  const auto login = [&] {
    player->UpdateCache(Wait(online->queue->RequestAsync("metagame.playerHandler.getPlayer"))["player"]);
    tokens->UpdateCache(Wait(online->queue->RequestAsync("metagame.playerTokensHandler.getPlayerTokens")));
  };
  login();
  events->UpdateEventOfType(
      MetagameEventType::Gacha,
      Wait(online->queue->RequestAsync("metagame.gachaHandler.getAndPreparePlayerGacha")));
  const auto has = [&] {
    return std::tuple(player->SoftCurrency(), player->HardCurrency(), tokens->GetAmountOf("gacha_academy"));
  };
  const auto before = has();
  MetagameGachaClient client({online->queue, events->GachaCache(), tokens, claimer, cards});
  for (const int32_t pulls : {1, 10}) {
    EXPECT_EQ(Wait(client.RequestDrawGachaPrizesAsync(pulls)).GachaPrizes.size(), pulls);
    const auto atOnce = has();
    EXPECT_NE(atOnce, before);
    login();
    EXPECT_EQ(has(), atOnce);
  }

  // A card that the player never had is new, even if the draw contains it twice.
  const auto& academy = *events->GachaCache()->GachaInstance();
  const auto& prizes = academy.CurrentTourConfig().Prizes;
  const auto prize = std::ranges::find(prizes, GachaPrizeType::Item, &GachaPrize::PrizeType);
  const auto& rackets = configs.ItemsConfig->GetAllItemsOfType(ItemType::RACKET);
  const auto missing = std::ranges::find_if(
      rackets, [&](const ItemConfig* item) { return !cards->GetPlayerItemInfo(item->Id); });
  const std::string racket = (*missing)->Id;
  const std::string tour = academy.PlayerGachaInformation.Tour;
  const std::string draw = R"({"mainPrize": {"prizeCode": ")" + prize->PrizeCode + R"(", "prizeId": ")" +
                           racket + R"("}, "tourId": ")" + tour + R"("})";
  Answer("metagame.gachaHandler.drawGachaPrizes",
         (R"({"playerGachaInformation": {"tour": ")" + tour + R"("}, "draws": [)" + draw + "," + draw + "]}")
             .c_str());
  EXPECT_EQ(Wait(client.RequestDrawGachaPrizesAsync(2)).GachaPrizes.size(), 2);
  EXPECT_EQ(cards->GetPlayerItemInfo(racket)->CopiesOwned, 2 * prize->Amount);
  EXPECT_TRUE(cards->GetPlayerItemInfo(racket)->IsNewCard);
}

// The player enters, reaches the final through the qualification, and wins it.
TEST_F(MetagameEventsCacheTest, ATournamentIsPlayedToItsEnd) {
  backend::Services& services = backend->GetServices();
  const auto event = backend::FindEvent(services, "tournament", 1);
  const auto moveTo = [&](int64_t hours) {
    services.clock.Move(event.start + hours * 3600 - services.clock.Now());
  };
  moveTo(1);
  services.Change([&] { return backend::Wallet(*online->account).Add("maxTrophies", 400); });
  online->account->data.Set("trophies", 400);
  const auto login = [&] {
    player->UpdateCache(Wait(online->queue->RequestAsync("metagame.playerHandler.getPlayer"))["player"]);
  };
  login();
  const auto& tournaments = *events->TournamentCache();
  const auto update = [&] {
    Wait(events->RefreshEvents());
    Wait(events->UpdateTournament());
  };
  update();
  ASSERT_TRUE(tournaments.ShouldShowTournamentRegistration());
  const std::shared_ptr<Tournament> next = tournaments.NextTournament();
  const auto prize = [&](const char* league, int32_t rank) {
    return next->GetLeague(league)->GetReward(rank, TournamentRoundType::Final);
  };
  EXPECT_EQ(prize("rookie", 1).SoftCurrency, 1000);
  EXPECT_EQ(prize("rookie", 20).SoftCurrency, 25);
  EXPECT_EQ(prize("junior", 1).SoftCurrency, 3000);
  EXPECT_EQ(next->FirstRound()->MinMatches, 3);

  const int64_t coins = player->SoftCurrency();
  EXPECT_EQ(CodeOf(online->queue->RequestOffQueueAsync("metagame.eventsHandler.tournamentSignUp",
                                                       json::Object({{"league", "master"}}))),
            "DOZ-403");
  const auto entry = LoseAnswer<TournamentSignUp>(*online, "metagame.eventsHandler.tournamentSignUp", [&] {
    return events->SignUpToTournament(*next->GetLeague("rookie"), false, {});
  });
  EXPECT_EQ(entry.Get().SoftCurrencyPaid, 100);
  EXPECT_EQ(player->SoftCurrency(), coins - 100);
  EXPECT_EQ(backend::Wallet(*online->account).Balance("softCurrency"), coins - 100);
  ASSERT_TRUE(tournaments.SignedTournament()->HasMatchesAvailable());

  int32_t matches = 0;
  const auto play = [&](int32_t points, int32_t others, bool isTryAgain = false) {
    services.Change([&] {
      backend::Tournaments(services, *online->account).BeginMatch(isTryAgain);
      return 0;
    });
    protos::MatchEndedArg match;
    match.set_matchid("match" + std::to_string(++matches));
    match.set_winnerpoints(std::max(points, others));
    match.set_loserpoints(std::min(points, others));
    protos::MatchEndedTeamPlayer &winner = *match.add_winnerteam(), &loser = *match.add_loserteam();
    (points > others ? winner : loser).set_publicid(online->id);
    (points > others ? loser : winner).set_botskill("easy");
    return backend::RecordMatch(services, match, backend::EndedMatchKind::Tournament)
        .payload()
        .players()
        .at(online->id);
  };
  play(3, 7);
  for (int i = 0; i < 4; ++i) play(7, 0);
  EXPECT_THROW(play(7, 0), backend::Refusal);
  EXPECT_EQ(play(7, 0, true).hardcurrencydelta(), -10);  // replaces the defeat
  const std::string bracket = tournaments.SignedTournament()->LastBracket().BracketId;
  ASSERT_TRUE(Wait(events->RefreshTournamentAsync(bracket)));
  const TournamentBracket& qualification = tournaments.SignedTournament()->LastBracket();
  update();  // the update doesn't contain the standings
  EXPECT_EQ(qualification.Players.size(), 20);
  EXPECT_EQ(qualification.PlayerEntry().Rank, 1);
  EXPECT_EQ(qualification.PlayerEntry().Score, 35);
  EXPECT_EQ(qualification.BurnedMatches, 1);

  // The back end announces that the round is settled. However many home screens have subscribed, only one
  // request follows.
  int32_t asked = 0;
  const core::Connection counting = online->lanes->OnRequestExecuted.Add(
      [&](const auto& request) { asked += request.Route == "metagame.eventsHandler.getVisibleEvents"; });
  for (int hub = 0; hub < 3; ++hub) events->SubscribeToPromotion();
  backend->Update();
  moveTo(41);
  services.clock.Move(1);
  backend->Update();
  ASSERT_TRUE(Until([&] { return tournaments.SignedTournament()->Brackets.size() == 2; }));
  EXPECT_EQ(asked, 1);
  EXPECT_TRUE(tournaments.ShouldShowTournamentQualificationTransition());
  moveTo(43);
  for (int i = 0; i < 5; ++i) play(7, 0);
  moveTo(68);
  update();
  EXPECT_TRUE(tournaments.ShouldShowTournamentRewardsTransition());
  const int64_t before = player->SoftCurrency();
  const MetagameBagPrize won = Wait(events->ClaimTournamentRewards()).Prize;
  EXPECT_EQ(won.SoftCurrency(), 1000);
  ASSERT_EQ(won.Titles.size(), 1);
  EXPECT_EQ(won.Titles[0].Id, prize("rookie", 1).PlayerTitle);
  const json::Value titles = online->account->data["inventory"]["titles"];
  EXPECT_EQ(std::ranges::count_if(titles.Items(),
                                  [&](const json::Value& title) { return title["id"] == won.Titles[0].Id; }),
            1);
  EXPECT_EQ(player->SoftCurrency(), before + 1000);
  const auto again = events->ClaimTournamentRewards();
  EXPECT_NE(CodeOf(again), "");

  moveTo(73);
  update();
  EXPECT_FALSE(tournaments.SignedTournament());
  EXPECT_TRUE(tournaments.HasAvailableTournamentRegistration());
}

TEST_F(MetagameEventsCacheTest, ATournamentThatHasNotBegunHasNoGroups) {
  events->UpdateEventOfType(
      MetagameEventType::Tournament,
      json::Parse(
          R"({"signedTournament": {"league": "rookie", "brackets": [], "tournament": {"id": "t1"}}})"));
  EXPECT_FALSE(events->TournamentCache()->HasPendingTransition() ||
               events->TournamentCache()->ShouldShowTournamentHighlight());
}

TEST_F(MetagameEventsCacheTest, TheBackEndFillsTheChampionBadgeAsItsPlayerSeesIt) {
  backend::Services& services = backend->GetServices();
  configuration::RemoteConfiguration remote = configuration->RemoteConfiguration();
  remote.ChampionBadge.Enabled = true;
  configuration->UpdateRemoteConfiguration(remote);
  configs.ChampionBadgeConfig->UpdateConfig(json::Object(
      {{"content", json::ParseFile(core::Folders::Content() / "metagame/champion_badge.json")}}));
  const auto badge = core::Make<MetagameChampionBadgeCache>(MetagameChampionBadgeCache::Services{
      std::shared_ptr<const foundation::IClock>(std::shared_ptr<void>(), &services.clock),
      configs.ChampionBadgeConfig, player, seen, std::make_shared<PlayerTutorialCache>()});
  MetagameChampionBadgeClient client(online->queue, badge, player);
  const auto stored = [&] {
    return Wait(online->queue->RequestAsync("metagame.gemStoreHandler.getPlayerStore"))["championBadge"];
  };
  EXPECT_TRUE(stored().IsNull());
  const backend::CalendarEvent event = backend::FindEvent(services, "champion_badge", 1);
  services.clock.Move(event.start - 86'400 - services.clock.Now());
  Wait(client.GetChampionBadgeInstances());
  for (int match = 1; match <= 7; ++match) {
    if (match == 6) services.clock.Move(2 * 86'400);  // from then on, matches bring twice as much
    protos::MatchEndedArg result;
    result.set_matchid(std::to_string(match));
    result.set_winnerpoints(5);
    result.add_winnerteam()->set_publicid(online->id);
    backend::RecordMatch(services, result);
    player->UpdateCache(Wait(online->queue->RequestAsync("metagame.playerHandler.getPlayer"))["player"]);
    badge->UpdateAfterMatch(5);
  }
  EXPECT_EQ(badge->Current().HardCurrency, 30);  // full after three wins
  PlayerChampionBadge full = PlayerChampionBadge::Read(stored());
  EXPECT_NEAR(full.ExpiresAt, badge->Current().ExpiresAt, 5);  // each side has set it by its own clock
  full.ExpiresAt = badge->Current().ExpiresAt;
  EXPECT_EQ(badge->Current().ToJson(), full.ToJson());

  const int32_t gems = player->HardCurrency();
  EXPECT_TRUE(LoseAnswer<void>(*online, "metagame.championBadgeHandler.claimFreeChampionBadge", [&] {
                return client.ClaimFreeChampionBadge();
              }).HasSucceeded());
  EXPECT_EQ(player->HardCurrency(), gems + 30);
  EXPECT_EQ(backend::Wallet(*online->account).Balance("hardCurrency"), gems + 30);
  EXPECT_EQ(badge->Current().ToJson(), stored());
  EXPECT_EQ(CodeOf(client.ClaimFreeChampionBadge()), "DOZ-403");  // only the first badge is free
}

}  // namespace metagame
