/*
 * Builds the caches and clients that one logged-in player's game would have, and connects them to
 * that player's request queue. The caches share one configuration, and those that depend on time
 * share the caller's clock, so a test can change either for them together. Load fills them in
 * dependency order. After that the clients change them when something is claimed, and analytics
 * events end up in a recorder that tests can read.
 */
#pragma once

#include "analytics/player_collection.h"
#include "analytics/player_facts.h"
#include "analytics/rudara_analytics.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/player.h"
#include "metagame/progress/metagame_quests_client.h"
#include "metagame/progress/metagame_season_client.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/real_claimer.h"
#include "platform/api/recording_analytics.h"

namespace metagame {

// A client's caches of its player's progress. Load fetches everything from the back end, as a login does.
struct ProgressCaches {
  // Fields are built in the order of their declaration, not in the order of this list. Those with
  // a default value, such as configs, seen and inventory, are declared between queue and player,
  // so they are ready when the caches here take them. Moving one of them below player would hand
  // over a pointer that isn't built yet.
  explicit ProgressCaches(const OnlinePlayer& online, std::shared_ptr<const foundation::IClock> clock)
      : queue(online.queue),
        player(std::make_shared<MetagamePlayerCache>(
            std::make_shared<Player>("server", online.accessToken, online.id), seen,
            MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration)),
        bags(std::make_shared<MetagameBagCache>(configs.BagsConfig, configuration, clock)),
        seasons(std::make_shared<MetagameSeasonCache>(MetagameSeasonCache::Services{
            clock, seen, player, premium, configs.RewardTrackConfig, configuration})),
        quests(std::make_shared<MetagameQuestsCache>(MetagameQuestsCache::Services{
            clock, seen, player, premium, bags, seasons, configs.QuestsConfig, configs.RewardTrackConfig,
            configuration, [](const Quest& quest) { return quest.TemplateId; }})),
        road(core::Make<TrophyRoadCache>(
            TrophyRoadCache::Services{player, characters, configs.TourConfig, seen, configuration, clock},
            std::make_shared<MetagameTrophyRoadClient>(queue))),
        rewards(MakeClaimer({.PlayerCache = player,
                             .PlayerInventoryCache = inventory,
                             .PlayerBoosterInventoryCache = boosters,
                             .BagCache = bags,
                             .PlayerTokensCache = tokens},
                            configs, configuration)),
        questsClient(MetagameQuestsClient::Services{online.client, queue, quests, player, bags, seasons,
                                                    tokens, rewards, analytics}),
        seasonClient({queue, player, seasons, tokens, configs.TokensConfig, rewards}) {
    // The claimer is declared after the road, so it doesn't exist yet when the road is built and
    // has to be handed over here.
    road->SetRewards(rewards);
  }

  // The coroutine goes on using this object after it has waited, so the object must live until the
  // task is done.
  core::Task<> Load() {
    const json::Value answer = co_await queue->RequestAsync("metagame.playerHandler.getPlayer");
    player->UpdateCache(answer["player"]);
    // Three caches read the same part of the answer. The inventory comes before the characters,
    // whose cache was built on top of it.
    inventory->UpdateCache(answer["player"]["inventory"]);
    boosters->UpdateCache(answer["player"]["inventory"]);
    characters->UpdateCache(answer["player"]["inventory"]);
    // These run one after another once the player's own caches are filled, because the road, the
    // quests and the seasons were all given the player cache to work with.
    co_await road->UpdateData();
    co_await questsClient.GetQuests();
    co_await seasonClient.UpdateSeasons();
  }

  // Returns the names of the events sent since the last call.
  std::string ReportedEvents() const {
    std::string names;
    // The exchange empties the list, which a const method may do as just the pointer is const. An
    // event is cut after its first space, so "BattlePassProgress 17" would give
    // "BattlePassProgress ". Without a space, find returns npos, adding 1 wraps it to 0, and the
    // event adds nothing.
    for (const std::string& event : std::exchange(reports->Events, {}))
      names += event.substr(0, event.find(' ') + 1);
    return names;
  }

  // The pointers in this struct are const but most objects behind them aren't: tests may change a
  // cache, but can't replace it with one that the others don't know.
  const std::shared_ptr<net::IMetagameClientQueue> queue;
  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
      std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  const std::shared_ptr<platform::RecordingAnalytics> reports =
      std::make_shared<platform::RecordingAnalytics>();
  // The player and the season are described by default facts, so events don't carry this player's
  // real state.
  const std::shared_ptr<analytics::RudaraAnalytics> analytics = std::make_shared<analytics::RudaraAnalytics>(
      analytics::AnalyticsServices{.Module = reports,
                                   .Configuration = configuration,
                                   .Player = [] { return analytics::PlayerFacts(); },
                                   .Season = [] { return analytics::SeasonFacts(); }});
  const std::shared_ptr<LifetimeEvents> seen = std::make_shared<LifetimeEvents>();
  // Tests switch this by hand. It is separate from the subscription in the back end's account
  // data, so a test that needs both sides to agree must set both.
  const std::shared_ptr<FakePremium> premium = std::make_shared<FakePremium>();
  const std::shared_ptr<PlayerTokensCache> tokens = std::make_shared<PlayerTokensCache>();
  const std::shared_ptr<PlayerInventoryCache> inventory =
      std::make_shared<PlayerInventoryCache>(configs, premium, configuration);
  const std::shared_ptr<PlayerBoosterInventoryCache> boosters =
      std::make_shared<PlayerBoosterInventoryCache>(configs.BoostersConfig, configs.ItemsConfig);
  const std::shared_ptr<CharacterTrophyCache> characters =
      std::make_shared<CharacterTrophyCache>(inventory, configs.ItemsConfig);
  const std::shared_ptr<MetagamePlayerCache> player;
  const std::shared_ptr<MetagameBagCache> bags;
  const std::shared_ptr<MetagameSeasonCache> seasons;
  const std::shared_ptr<MetagameQuestsCache> quests;
  const std::shared_ptr<TrophyRoadCache> road;
  const std::shared_ptr<const RewardClaimer> rewards;
  // The clients are declared last because their constructors take the caches and the claimer
  // above.
  MetagameQuestsClient questsClient;
  MetagameSeasonClient seasonClient;
};

}  // namespace metagame
