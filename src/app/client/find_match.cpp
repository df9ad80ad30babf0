/*
 * Takes a player from the wish to play to the settings that a client match is built from.
 * FindMatch waits for the connection and for a match server, asks for an opponent, and searches
 * again if the connection drops meanwhile. RejoinMatch reads the found match from the back end's
 * description instead. Both go through Enter to EnterMatch, which waits for the server's prepare
 * message and combines it with the configs.
 */
#include "app/client/find_match.h"

#include "engine/core/delay.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/matchmaking/match_info_client.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/session_clients.h"
#include "net/metagame/metagame_async_client.h"

namespace app {

namespace {

// Ends once the server has told what the match is like.
core::Task<match::PrepareMatchMessage> Join(match::GameplayClient& client, const std::string& accessToken) {
  // The callbacks keep copies of the source, since they are called after this function has
  // returned. Cancellation and refusal both make the task fail, so EnterMatch doesn't get as far
  // as building settings.
  core::CompletionSource<match::PrepareMatchMessage> prepared;
  client.OnMatchCancelled([prepared] { prepared.Fail(core::InvalidOperation("the match was cancelled")); });
  client.Connect(
      accessToken, nullptr,
      [prepared](const match::PrepareMatchMessage& message) { prepared.Complete(message); },
      [prepared](const match::GameplayErrorMessage& error) {
        prepared.Fail(core::InvalidOperation("the match server refused: " + error.Message));
      },
      false);
  return prepared.GetTask();
}

// A server that has just been started takes a moment until the back end sends it matches.
core::Task<> WaitForServers(std::shared_ptr<net::IMetagameClientQueue> queue) {
  // An empty list of addresses counts as a failed try. The pauses add up to 100 * 0.1 = 10, on top
  // of the time that the requests take.
  constexpr int32_t tries = 100;
  for (int32_t i = 0; i < tries; ++i) {
    const json::Value rooms = co_await queue->RequestAsync("metagame.matchmakingHandler.getRoomsForPing");
    if (rooms["ips"].Size() > 0) co_return;
    co_await core::Delay(0.1);
  }
  throw core::InvalidOperation("no match server is running");
}

// The arguments are values because the coroutine is suspended between its steps, when a reference
// to a caller's temporary, such as the token, could dangle.
core::Task<metagame::FoundMatch> Search(std::shared_ptr<net::IMetagameClientQueue> queue,
                                        std::shared_ptr<metagame::MatchmakingClient> matchmaking,
                                        std::string accessToken, std::string tourId) {
  co_await WaitForServers(queue);
  const json::Value login = json::Object({{"accessToken", accessToken}});
  co_return co_await matchmaking->RequestMatch(tourId, login);
}

core::Task<match::ClientMatch::Settings> Enter(const ui::Services& services, metagame::FoundMatch found) {
  const metagame::Player& player = services->Caches->PlayerCache->GetPlayer();
  return EnterMatch(std::move(found), player.PublicId(), player.AccessToken(), services->Configs);
}

}  // namespace

core::Task<match::ClientMatch::Settings> EnterMatch(
    metagame::FoundMatch found, std::string publicId, std::string accessToken,
    std::shared_ptr<const metagame::MetagameConfigCollection> configs) {
  const match::PrepareMatchMessage prepared = co_await Join(*found.Client, accessToken);
  match::ClientMatch::Settings settings;
  settings.Match = match::MatchDataFactory::CreateMatchData(found.Data, prepared, *configs->MatchesConfig);
  settings.PublicId = publicId;
  settings.Client = found.Client;
  settings.RemoteConfig = found.RemoteConfig;
  settings.RemoteConfig.Store();
  using Courts = metagame::ClubSlamCourtExtensions;
  // Refers into settings.Match, so it has to come after CreateMatchData. Club slam courts derive
  // their terrain from the id alone, other ids are looked up in the tour configs.
  const std::string& tourId = settings.Match.TourId;
  settings.Terrain = Courts::IsClubSlamCourt(tourId) ? Courts::GetTerrainType(tourId)
                                                     : configs->TourConfig->GetTerrainTypeByTourId(tourId);
  co_return settings;
}

core::Task<match::ClientMatch::Settings> FindMatch(ui::Services services, std::string tourId) {
  const auto caches = services->Caches;
  const metagame::Player& player = caches->PlayerCache->GetPlayer();
  const std::shared_ptr<net::IMetagameClientQueue> queue = services->ClientQueue;
  const auto matchmaking = std::make_shared<metagame::MatchmakingClient>(metagame::MatchmakingMode::Default,
                                                                         services->Clients->Matchmaking);
  // The back end forgets who looks for a match when their connection is lost.
  const auto losses = std::make_shared<int32_t>(0);
  const core::Connection lost =
      services->MetagameClient->Handler()->Disconnected.Add([matchmaking, losses](auto&, auto*) {
        ++*losses;
        matchmaking->UnsubscribeFromMatchFoundRoute();
      });
  const std::shared_ptr<net::IMetagameClient> client = services->MetagameClient;
  core::Task<metagame::FoundMatch> search;
  int32_t before;
  do {
    while (!client->IsConnected()) co_await core::Delay(0.1);
    // IsConnected() alone would miss a connection that was lost and restored during the search.
    // The count then has gone from 0 to 1, for example, and the search is repeated.
    before = *losses;
    search = Search(queue, matchmaking, player.AccessToken(), tourId);
    // Waits for the end whatever the outcome, so that the condition can tell why the search
    // failed. A failure while the connection held ends the loop and isn't tried again.
    co_await search.Ended();
  } while ((search.HasFailed() || search.IsCancelled()) && (before != *losses || !client->IsConnected()));
  co_return co_await Enter(services, std::move(search).Take());
}

// Not a coroutine: the description is read during the call, so an exception from reading it
// reaches the caller directly and not through the task.
core::Task<match::ClientMatch::Settings> RejoinMatch(ui::Services services, json::Value match) {
  const auto running = metagame::RejoinMatchInfo::Read(match, services->Caches->PlayerCache->PublicId());
  return Enter(services,
               metagame::FoundMatch::Read(match, running.TourId, *services->Clients->Matchmaking.Factory));
}

}  // namespace app
