#include "ui/screens/match/enter_match.h"

#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/matchmaking/match_info_client.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/session_clients.h"

namespace ui {

// Ends once the server has told what the match is like.
static core::Task<match::PrepareMatchMessage> Join(match::GameplayClient& client,
                                                   const std::string& accessToken, bool choosesString) {
  core::CompletionSource<match::PrepareMatchMessage> prepared;
  client.OnMatchCancelled([prepared] { prepared.Cancel(); });
  client.Connect(
      accessToken, nullptr,
      [prepared](const match::PrepareMatchMessage& message) { prepared.Complete(message); },
      [prepared](const match::GameplayErrorMessage& error) {
        prepared.Fail(core::InvalidOperation("the match server refused: " + error.Message));
      },
      choosesString);
  return prepared.GetTask();
}

core::Task<match::ClientMatch::Settings> EnterMatch(
    metagame::FoundMatch found, std::string publicId, std::string accessToken,
    std::shared_ptr<const metagame::MetagameConfigCollection> configs, bool choosesString) {
  const match::PrepareMatchMessage prepared = co_await Join(*found.Client, accessToken, choosesString);
  match::ClientMatch::Settings settings;
  settings.Match = match::MatchDataFactory::CreateMatchData(found.Data, prepared, *configs->MatchesConfig);
  settings.PublicId = publicId;
  settings.Client = found.Client;
  settings.RemoteConfig = found.RemoteConfig;
  settings.RemoteConfig.Store();
  using Courts = metagame::ClubSlamCourtExtensions;
  const std::string& tourId = settings.Match.TourId;
  settings.Terrain = Courts::IsClubSlamCourt(tourId) ? Courts::GetTerrainType(tourId)
                                                     : configs->TourConfig->GetTerrainTypeByTourId(tourId);
  co_return settings;
}

core::Task<match::ClientMatch::Settings> EnterMatch(const Services& services, metagame::FoundMatch found,
                                                    bool choosesString) {
  const metagame::Player& player = services->Caches->PlayerCache->GetPlayer();
  return EnterMatch(std::move(found), player.PublicId(), player.AccessToken(), services->Configs,
                    choosesString);
}

core::Task<match::ClientMatch::Settings> RejoinMatch(Services services, json::Value match) {
  const auto running = metagame::RejoinMatchInfo::Read(match, services->Caches->PlayerCache->PublicId());
  return EnterMatch(
      services, metagame::FoundMatch::Read(match, running.TourId, *services->Clients->Matchmaking.Factory));
}

}  // namespace ui
