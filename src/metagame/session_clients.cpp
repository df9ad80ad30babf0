/*
 * Builds the clients of a login around one shared set of caches, then starts loads that players
 * needn't wait for. Clients are made in the order in which they need each other: the sync client
 * before the friends client, the club slam client before the club client, and the club client
 * before chat. Caches that send requests themselves already exist by then, so they get their
 * clients at the end of CreateSessionClients. RefreshInBackground needs both the finished clients
 * and the caches, and returns without waiting for the answers.
 */
#include "metagame/session_clients.h"

#include "metagame/chat/chat_client.h"
#include "metagame/clubs/metagame_cheer_up_bag_client.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/clubs/metagame_club_league_client.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/events/blitz.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/featured_strings.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/achievements.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/progress/metagame_quests_client.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/shop/metagame_token_client.h"
#include "metagame/shop/vip_status.h"
#include "metagame/social/metagame_battle_requests_client.h"
#include "metagame/social/metagame_friends_client.h"
#include "platform/identity/google_sdks.h"
#include "platform/orvane_platform.h"

namespace metagame {

// Call before creating the login providers, as these announce players who are already signed in.
static void ReportToGooglePlay(SessionClients& made, const ClientSources& sources) {
  // The platform and its Play Games part can each be null. In both cases the two managers stay
  // null and no handler is registered.
  const auto playGames = sources.Platform ? sources.Platform->PlayGames : nullptr;
  if (!playGames) return;
  made.Achievements = core::Make<AchievementsManager>(playGames, sources.Analytics, sources.ClientConfig);
  made.GameStats = core::Make<GameStatsManager>(playGames, sources.Analytics, sources.ClientConfig);
  // The statistics get their caches before the handler below is registered, so Initialize can't
  // run on them without caches.
  made.GameStats->SetCaches(sources.Caches.PlayerCache, sources.Caches.PlayerInventoryCache);
  // Captures the shared pointers by value, so the handler doesn't refer to the SessionClients that
  // is still being filled. It can run several times, after a sign-in and after each change of the
  // config, so both Initialize calls have to cope with repeats.
  const auto begin = [playGames, achievements = made.Achievements, stats = made.GameStats] {
    // The config can change before the player has signed in. Nothing starts then, and the sign-in
    // event runs the handler again.
    if (!playGames->IsAuthenticated()) return;
    achievements->Initialize().Forget();
    stats->Initialize();
  };
  made.SignedIn = MetagameSyncGooglePlayProvider::LoginSucceeded.Add(begin);
  made.ConfigChanged = sources.ClientConfig->Changed.Add(begin);  // both features can be enabled later
}

// The order matters: the club client takes made.ClubSlam and chat takes made.Club. If either were
// moved ahead of the client it takes, it would be given a null pointer.
static void CreateClubClients(SessionClients& made, const ClientSources& sources) {
  const MetagameCacheCollection& caches = sources.Caches;
  const MetagameConfigCollection& documents = sources.Documents;
  made.ClubSlam = std::make_shared<MetagameClubSlamClient>(
      sources.Queue, caches.ClubSlamCache, caches.ClubSlamLineupCache, caches.ClubCache, sources.Analytics);
  made.ClubLeague = std::make_shared<MetagameClubLeagueClient>(
      sources.Queue, caches.ClubLeagueCache, caches.BagCache, documents.TourConfig, documents.ClubSlamConfig);
  made.Club = std::make_shared<MetagameClubClient>(
      MetagameClubClient::Services{.Queue = sources.Queue,
                                   .Client = sources.Client,
                                   .ClubCache = caches.ClubCache,
                                   .ClubLeagueCache = caches.ClubLeagueCache,
                                   .PlayerCache = caches.PlayerCache,
                                   .FriendsCache = caches.FriendsCache,
                                   .ClubSlamCache = caches.ClubSlamCache,
                                   .ClubSlamClient = made.ClubSlam,
                                   .ClubsConfig = documents.ClubsConfig,
                                   .Clock = sources.Clock,
                                   .Configuration = sources.Configuration});
  made.CheerUps = std::make_shared<MetagameCheerUpBagClient>(
      sources.Client, sources.Queue, caches.CheerUpBagCache, caches.BagCache, caches.PlayerCache);
  made.Chat = core::Make<ChatClient>(made.Club, caches.ClubCache, caches.PlayerCache, documents.ChatConfig,
                                     sources.Clock);
  made.Chat->Subscribe();
}

// The result is const, so callers can't replace a client, but they can still call non-const
// methods on the clients it points to.
std::shared_ptr<const SessionClients> CreateSessionClients(const ClientSources& sources) {
  const MetagameCacheCollection& caches = sources.Caches;
  const auto made = std::make_shared<SessionClients>();
  // Has to stay ahead of the sync client. A sign-in that is announced before the handler is added
  // would be missed, and the managers would start only at a later sign-in or config change.
  ReportToGooglePlay(*made, sources);
  made->Sync =
      core::Make<MetagameSyncClient>(IMetagameSyncProvider::Services{.Client = sources.Client,
                                                                     .Queue = sources.Queue,
                                                                     .Platform = sources.Platform,
                                                                     .PlayerCache = caches.PlayerCache,
                                                                     .Configuration = sources.Configuration},
                                     sources.Player, sources.Analytics);
  made->Friends = std::make_shared<MetagameFriendsClient>(
      MetagameFriendsClient::Services{.Client = sources.Client,
                                      .Queue = sources.Queue,
                                      .Friends = caches.FriendsCache,
                                      .Player = caches.PlayerCache,
                                      .Sync = made->Sync,
                                      .Configuration = sources.Configuration});
  // Filled before the battle requests client, which is built from it.
  made->Matchmaking = {caches.RegionCache, sources.Client, sources.Queue, sources.MatchFactory,
                       sources.ClientConfig};
  made->BattleRequests =
      core::Make<MetagameBattleRequestsClient>(made->Matchmaking, caches.BattleRequestsCache);
  CreateClubClients(*made, sources);
  // These initialisers are positional, unlike the designated ones above, so their order must
  // follow the fields of Services.
  made->Quests = std::make_shared<MetagameQuestsClient>(MetagameQuestsClient::Services{
      sources.Client, sources.Queue, caches.QuestsCache, caches.PlayerCache, caches.BagCache,
      caches.SeasonCache, caches.PlayerTokensCache, sources.Rewards, sources.Analytics});

  caches.EventsCache->SetClient(
      std::make_shared<MetagameEventsClient>(sources.Queue, sources.Client, caches.RegionCache),
      sources.Rewards);
  caches.TrophyRoadCache->SetRewards(sources.Rewards);
  caches.PlayerTokensCache->SetClient(std::make_shared<MetagameTokenClient>(sources.Queue));
  // The blitz cache is reached through the events cache and has a client of its own, so setting
  // the events client above doesn't cover it.
  caches.EventsCache->BlitzCache()->UpdateClient(std::make_shared<MetagameBlitzClient>(sources.Queue));
  return made;
}

// Takes both arguments by value because the coroutine outlives the call that starts it; references
// to the caller's variables would dangle. If awaiting the answer throws, UpdateCache isn't reached
// and the cache keeps its content.
template <class Cache>
static core::Task<> Refresh(std::shared_ptr<Cache> cache, core::Task<json::Value> answer) {
  cache->UpdateCache(co_await answer);
}

void RefreshInBackground(const SessionClients& clients, const MetagameCacheCollection& caches,
                         std::shared_ptr<net::IMetagameClientQueue> queue,
                         const configuration::RemoteConfiguration& remote) {
  // The client is a temporary that is gone at the end of this statement, perhaps before the answer
  // arrives, so the task it returns mustn't depend on it.
  Refresh(caches.FeaturedStringsCache, MetagameFeaturedStringsClient(queue).GetFeaturedStrings()).Forget();
  Refresh(caches.VipStatusCache, MetagameVipStatusClient(queue).GetVisualsEnabled()).Forget();
  const bool isNewPlayer = !caches.EventsCache->EventsList();  // a new player's login didn't wait for events
  // Either feature is reason enough to load events: with no enabled event types but blitz switched
  // on, the request is still sent. With both off, or with a list already present, it isn't.
  if (isNewPlayer && (!remote.GetEnabledEventTypes().empty() || remote.BlitzConfiguration.Enabled))
    caches.EventsCache->RefreshEvents().Forget();
  // Relies on the club cache being up to date, which is why this belongs after a load of the
  // session.
  if (caches.ClubCache->IsInAClub()) clients.CheerUps->GetCheerUpRequests().Forget();
  if (remote.PlayerTitlesConfiguration.Enabled) caches.PlayerTitlesCache->LoadTitles().Forget();
  // For a new player this runs alongside RefreshEvents above. Neither waits for the other, so
  // their answers can come in either order.
  if (remote.BlitzConfiguration.Enabled) caches.EventsCache->BlitzCache()->UpdateData().Forget();
}

}  // namespace metagame
