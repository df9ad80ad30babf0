#include "metagame/events/metagame_events_cache.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/player.h"

namespace metagame {
namespace {

struct Premium final : IMetagamePremiumCacheReadonly {
  bool IsEnabled() const override { return true; }
  bool IsActive() const override { return false; }
};
struct Configuration final : configuration::ReleaseRuntimeConfiguration {
  Configuration() {
    _remote.FreeKickConfiguration.Enabled = _remote.PopABarrelConfiguration.PopABarrelEnabled = true;
  }
};

class MetagameEventsCacheTest : public OnlineTest {
 protected:
  MetagameEventsCacheTest() {
    StartBackend();
    online = std::make_unique<OnlinePlayer>(*backend);
    player = std::make_shared<MetagamePlayerCache>(
        std::make_shared<Player>("server", online->accessToken, online->id), seen,
        MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration);
    events = core::Make<MetagameEventsCache>(
        MetagameEventsCache::Services{
            .clock = std::shared_ptr<const foundation::IClock>(std::shared_ptr<void>(),
                                                               &backend->GetServices().clock),
            .configuration = configuration,
            .seen = seen,
            .events = configs.EventsConfig,
            .tours = configs.TourConfig,
            .player = player,
            .inventory =
                std::make_shared<PlayerInventoryCache>(configs, std::make_shared<Premium>(), configuration),
            .tokens = tokens,
            .freeKickPass = core::Make<MetagameFreeKickPassCache>(seen),
            .pay =
                [this](const BuyInfo& price, bool) {
                  player->AddCurrencyRewards(-price.HardCurrency, -price.SoftCurrency);
                  return MetagameEventsCache::Payment{price.SoftCurrency, price.HardCurrency};
                },
            .earnTitle = [](const std::string&) {}},
        std::make_shared<MetagameEventsClient>(online->queue, online->client,
                                               std::make_shared<MetagameRegionCache>()));
  }
  // What the back end answers from now on.
  void Answer(const char* route, const char* payload) {
    answers.Set(route, json::Object({{"code", "DOZ-200"}, {"payload", json::Parse(payload)}}));
    core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                      json::Write(json::Object({{"answers", answers}})));
  }

  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
      std::make_shared<Configuration>();
  const std::shared_ptr<LifetimeEvents> seen = std::make_shared<LifetimeEvents>();
  const std::shared_ptr<PlayerTokensCache> tokens = std::make_shared<PlayerTokensCache>();
  json::Value answers = json::Object();
  std::unique_ptr<OnlinePlayer> online;
  std::shared_ptr<MetagamePlayerCache> player;
  std::shared_ptr<MetagameEventsCache> events;
};

constexpr const char* kTournament = R"({
  "id": "t1", "rounds": [
    {"type": "qualification", "startDate": "2020-01-01T00:00:00Z", "endDate": "2020-01-02T00:00:00Z",
     "limitDate": "2020-01-03T00:00:00Z", "spec": {"maxMatches": 5}},
    {"type": "final", "startDate": "2020-01-04T00:00:00Z", "endDate": "2100-01-01T00:00:00Z",
     "limitDate": "2100-01-02T00:00:00Z", "spec": {"maxMatches": 5}}],
  "leagues": [{"type": "rookie", "entryCost": 100, "rewardByRound": {}}]})";

}  // namespace

TEST_F(MetagameEventsCacheTest, ARefreshFetchesEachKindThatRuns) {
  Answer("metagame.miniGameHandler.getMinigameTemplate", "[]");  // only these events are missing then
  const auto before = events->RefreshToken();
  std::set<MetagameEventType> updated;
  const auto refresh = events->RefreshEvents([&](MetagameEventType type) { updated.insert(type); });
  EXPECT_TRUE(events->Refreshing());
  Wait(refresh);
  EXPECT_FALSE(events->Refreshing());
  EXPECT_TRUE(updated.empty());  // they come later
  EXPECT_NE(events->RefreshToken(), before);
  EXPECT_EQ(events->AllOnGoing().size(), 5);  // the academy isn't unlocked
  EXPECT_EQ(events->AllUpcoming().size(), 5);
  EXPECT_TRUE(Until([&] { return updated.contains(MetagameEventType::Tournament); }));
  EXPECT_FALSE(events->FreeKickCache()->IsAvailable());
  EXPECT_FALSE(events->TournamentCache()->IsAvailable());
}

TEST_F(MetagameEventsCacheTest, PrizesArePaidOnceTheyCanBeRead) {
  Answer("metagame.miniGameHandler.claimRewards",
         R"({"rewardBagType": "king", "reward": {"softCurrency": 70, "hardCurrency": 3}})");
  const int64_t coins = player->SoftCurrency();
  EXPECT_EQ(Wait(events->MiniGameClaimReward()).RewardBagType, "king");
  EXPECT_EQ(player->SoftCurrency(), coins + 70);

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

TEST_F(MetagameEventsCacheTest, SigningUpPaysAndShowsTheTournament) {
  const auto& tournaments = *events->TournamentCache();
  const std::string tournament = kTournament;
  events->UpdateEventOfType(MetagameEventType::Tournament,
                            json::Parse(R"({"nextTournament": )" + tournament + "}"));
  const TournamentLeague league = tournaments.NextTournament()->Leagues.at(0);
  Answer("metagame.eventsHandler.tournamentSignUp",
         (R"({"signedTournament": {"league": "rookie", "tournament": )" + tournament +
          R"(, "brackets": [{"bracketId": "b1", "promoted": true}, {"bracketId": "b2"}]}})")
             .c_str());
  player->AddSoftCurrency(1000);
  const int64_t coins = player->SoftCurrency();
  const TournamentSignUp signUp = Wait(events->SignUpToTournament(league, false, {}));
  EXPECT_TRUE(signUp.HasSignedUp);
  EXPECT_EQ(signUp.SoftCurrencyPaid, 100);
  EXPECT_EQ(player->SoftCurrency(), coins - 100);
  EXPECT_FALSE(tournaments.NextTournament());

  // He has come from the qualification to the final, and is told so once.
  EXPECT_TRUE(tournaments.ShouldShowTournamentHighlight());
  EXPECT_TRUE(tournaments.HasPendingTransition());
  int transitions = 0;
  const auto counts = events->TournamentCache()->SeenTransition.Add([&] { ++transitions; });
  events->TournamentCache()->SeenTournamentQualificationTransition("t0");  // another one
  events->TournamentCache()->SeenTournamentQualificationTransition("t1");
  events->TournamentCache()->SeenTournamentQualificationTransition("t1");
  EXPECT_EQ(transitions, 1);
  EXPECT_FALSE(tournaments.HasPendingTransition());

  // Before the draw there are no groups yet.
  events->UpdateEventOfType(
      MetagameEventType::Tournament,
      json::Parse(R"({"signedTournament": {"league": "rookie", "brackets": [], "tournament": )" + tournament +
                  "}}"));
  EXPECT_FALSE(tournaments.HasPendingTransition() || tournaments.ShouldShowTournamentHighlight());
}

}  // namespace metagame
