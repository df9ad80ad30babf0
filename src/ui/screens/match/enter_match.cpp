/*
 * Turns a found match into the settings for the client's side. Join connects and waits for the
 * server's terms, and Describe combines these with the match's data and the configs. For a
 * session's player, two things then run side by side: the player's choice of a string, sent once
 * made and again after a reconnection, and the wait for both players' strings, which ends the
 * task. Matches marked LocalMatchOnly go through PlayOnDevice instead, which hosts the server
 * itself and has the string chosen before it joins.
 */
#include "ui/screens/match/enter_match.h"

#include "assets/factories/tour_assets.h"
#include "engine/core/date_time.h"
#include "engine/core/log.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/client/match_handler.h"
#include "match/assembly/client/reported_match_results.h"
#include "match/assembly/data/match_token.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "match/netcode/messages/equipped_messages.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/simulation/cheats/gameplay_cheats_applier.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "net/metagame/metagame_async_client.h"
#include "presentation/assembly/match_art.h"

namespace ui {

using match::GameplayClient;

namespace {

// Joins the match. Ends once the server has described it.
core::Task<match::PrepareMatchMessage> Join(GameplayClient& client, const std::string& accessToken,
                                            bool hasOffer, std::function<void()> beforeJoin = nullptr) {
  // The callbacks hold copies of this source, which share one outcome with the returned task: the
  // terms complete it, an error fails it, and a match given up by the server cancels it.
  core::CompletionSource<match::PrepareMatchMessage> prepared;
  // Registered before connecting, so that an early cancellation isn't missed.
  client.OnMatchCancelled([prepared] { prepared.Cancel(); });
  client.Connect(
      accessToken, std::move(beforeJoin),
      [prepared](const match::PrepareMatchMessage& message) { prepared.Complete(message); },
      [prepared](const match::GameplayErrorMessage& error) {
        const std::string code = std::to_string(error.Code);
        logging::Error("Error on connecting to GameServer! Code: {errorCode} Msg: {errorMessage}",
                       {code, error.Message});
        prepared.Fail(net::MetagameClientResponseException("match server", {code, error.Message, {}}));
      },
      hasOffer);
  return prepared.GetTask();
}

match::ClientMatch::Settings Describe(const metagame::FoundMatch& found,
                                      const match::PrepareMatchMessage& prepared, std::string publicId,
                                      const metagame::MetagameConfigCollection& configs) {
  match::ClientMatch::Settings settings;
  settings.Match = match::MatchDataFactory::CreateMatchData(found.Data, prepared, *configs.MatchesConfig);
  settings.PublicId = std::move(publicId);
  settings.Client = found.Client;
  settings.RemoteConfig = found.RemoteConfig;
  settings.RemoteConfig.Store();
  using Courts = metagame::ClubSlamCourtExtensions;
  const std::string& tourId = settings.Match.TourId;
  // The id of a club slam court yields the terrain by itself; for other tours, the config is
  // asked.
  settings.Terrain = Courts::IsClubSlamCourt(tourId) ? Courts::GetTerrainType(tourId)
                                                     : configs.TourConfig->GetTerrainTypeByTourId(tourId);
  return settings;
}

// Bundles what OnEquipped delivers, so that one completion source can carry it.
struct Equipped {
  GameplayClient::StringChoices Items, Packs;  // of both players
};

// Until both players' strings are known, tries a few times to join again after a lost connection.
std::array<core::Connection, 2> Hold(const std::shared_ptr<GameplayClient>& client,
                                     const core::CompletionSource<Equipped>& equipped) {
  // Ends the wait for the strings, which could no longer arrive without a connection.
  const auto fail = [equipped] {
    equipped.Fail(core::InvalidOperation("the connection to the match server is lost"));
  };
  // The handlers are stored in the client, so they refer to it with a Ref: a shared pointer would
  // make the client keep itself alive. The caller has to keep the connections for as long as it
  // waits.
  return {
      client->OnUnableToReconnectHandler.Add(fail),
      client->OnConnectErrorHandler.Add([fail, client = core::Ref<GameplayClient>(client.get())] {
        // The limit is inclusive: with a maximum of 3, say, a count of 3 still reconnects, and a
        // count of 4 gives up.
        if (client && client->JoinMatchConnectionRetries() <= match::MatchHandler::MaximumConnectionRetries)
          client->Reconnect();
        else
          fail();
      })};
}

// After a lost connection, the result is sent again. A refused result isn't, as the back end would refuse it
// again: `answered` then gets null.
core::Task<> AskForResult(Services services, std::string route, json::Value report,
                          std::function<void(const json::Value*)> answered) {
  using Strategy = net::MetagameErrorHandlingStrategy;
  net::MetagameClientQueueRequestOptions options;
  options.CustomErrorHandlingStrategy = [](const net::MetagameClientErrorResponse& error) {
    return error.IsConnectionError() ? Strategy::Recover : Strategy::None;
  };
  const core::Task<json::Value> request = services->ClientQueue->RequestAsync(route, report, options);
  // Waits for the end rather than for the value, so that a refusal doesn't throw here and
  // `answered` is called in both cases.
  co_await request.Ended();
  answered(request.HasSucceeded() ? &request.Get() : nullptr);
}

// The report shares `match` with the services of the match's settings, so the event is raised on
// the very object that listeners find there.
match::LocalMatchReport ReportToBackEnd(const Services& services, std::shared_ptr<LocalMatchEvents> match) {
  return match::ReportedMatchResults(
      [services, match = std::move(match)](const std::string& route, const json::Value& report,
                                           std::function<void(const json::Value*)> answered) {
        match->AsksForResult();
        if (services) AskForResult(services, route, report, std::move(answered)).Forget();
      },
      services->Configs);
}

// Runs the match on the player's own device, for as long as its client exists.
core::Task<match::ClientMatch::Settings> PlayOnDevice(Services services, metagame::FoundMatch found,
                                                      StringChooser choose) {
  const std::string publicId = services->Caches->PlayerCache->PublicId();
  match::MatchData& announced = found.Data.Match;
  // The local player has to be P1, as the game ids and the change of string below count on it. If
  // they were announced as P2, the players trade places.
  if (announced.P2.PlayerId == publicId) std::swap(announced.P1, announced.P2);
  announced.ServeType.Server = publicId;

  match::PrepareMatchMessage terms;
  // The cast keeps the low bits of the clock, which change fastest, so matches rarely share a
  // seed.
  terms.Seed = static_cast<int32_t>(core::DateTime::Now().ticks);
  terms.GameIds = {{announced.P1.PlayerId, 1}, {announced.P2.PlayerId, 2}};
  terms.StartDelay = 5;  // seconds to choose a string: short, as there is no opponent to wait for
  match::ClientMatch::Settings settings = Describe(found, terms, publicId, *services->Configs);
  // The player chooses before the match is hosted, so that the host starts with the final string.
  if (choose) {
    const std::string string = co_await choose(settings);
    // The key 1 is the game id that P1 got above. If the string stays the same, there is nothing
    // to update.
    if (string != match::StringOf(settings.Match.P1))
      match::UpdateMatchdata(settings.Match, {{1, string}}, {{1, ""}}, *services->Configs->ItemsConfig);
  }
  // Has to come before the match data is moved into the host, or the changes wouldn't reach it.
  if (found.Prepare) found.Prepare(settings.Match);

  const auto device = std::make_shared<LocalMatchEvents>();
  // A report that came with the found match takes precedence over the one to the back end.
  // `settings.Match` is moved from here on, and isn't used again until `settings` is assigned
  // anew.
  const auto hosted = match::HostMatch(*services->MatchFactory->Local(), std::move(settings.Match),
                                       found.Report ? found.Report : ReportToBackEnd(services, device));
  // The server must be running before the join, which waits for its terms.
  hosted->Run();
  co_await Join(*hosted->Client(), publicId, /*hasOffer=*/false);
  settings = hosted->ClientSettings(hosted->Server()->Match());
  // This pointer leads to the client but owns the whole host, so the server lives for as long as
  // someone holds the client.
  settings.Client = std::shared_ptr<GameplayClient>(hosted, hosted->Client().get());
  settings.Services = std::move(found.Services);
  // Added after the assignment above, which would otherwise replace it.
  settings.Services.Provide(device);
  co_return settings;
}

}  // namespace

// Ends with the server's terms. Unlike the overload below, it doesn't wait for the players'
// strings.
core::Task<match::ClientMatch::Settings> EnterMatch(
    metagame::FoundMatch found, std::string publicId, std::string accessToken,
    std::shared_ptr<const metagame::MetagameConfigCollection> configs, std::function<void()> beforeJoin) {
  const auto joining = Join(*found.Client, accessToken, /*hasOffer=*/false, std::move(beforeJoin));
  const match::PrepareMatchMessage prepared = co_await joining;
  co_return Describe(found, prepared, std::move(publicId), *configs);
}

core::Task<match::ClientMatch::Settings> EnterMatch(Services services, metagame::FoundMatch found,
                                                    StringChooser choose, bool hasOffer) {
  // `hasOffer` isn't passed on, as the time to choose is fixed for matches on the device.
  if (found.Data.Match.LocalMatchOnly) {
    const auto playing = PlayOnDevice(services, std::move(found), std::move(choose));
    match::ClientMatch::Settings settings = co_await playing;
    co_return settings;
  }
  const auto client = found.Client;
  const auto configs = services->Configs;
  if (services->MatchArt)
    services->MatchArt->Tours->GetCrowdSoundsById(found.Data.Match.TourId);  // preloads the sounds
  // One token, made from the player's access token and the match's id, serves for joining, for the
  // cheats and for the choice.
  match::EquippingMessage choice;
  choice.AccessToken =
      match::MatchToken(services->Caches->PlayerCache->GetPlayer().AccessToken(), found.Data.Match.MatchId);

  // Listens before joining: if the opponent is faster, the server may decide while this player is still
  // joining or choosing.
  const core::CompletionSource<Equipped> source;
  const core::Task<Equipped> equipped = source.GetTask();
  client->OnEquipped([source](const auto& items, const auto& packs) { source.Complete({items, packs}); });

  const match::PrepareMatchMessage prepared = co_await Join(*client, choice.AccessToken, hasOffer);
  match::ClientMatch::Settings settings =
      Describe(found, prepared, services->Caches->PlayerCache->PublicId(), *configs);
  match::GameplayCheatsApplier(services->Configuration)
      .ApplyCheats(choice.AccessToken, settings.Match.MatchId, settings.PublicId,
                   [&](const auto& cheats) { client->SendGameplayFeaturesCheatMessage(cheats); });
  // Join's own source is settled by now, so from here on a cancellation has to reach the wait for
  // the strings.
  client->OnMatchCancelled([source] { source.Cancel(); });
  const auto held = Hold(client, source);

  // After a lost connection, the choice is sent again: the server answers each time.
  const match::PlayerGameplayProfile& player = *settings.Match.FindProfile(settings.PublicId);
  choice.MatchId = settings.Match.MatchId;
  choice.PlayerId = player.Id;
  const auto before = prepared.ConsumableIds.find(player.Id);
  // What is sent if there is no chooser: the string that the server's terms already hold for this
  // player, or else the one in their profile.
  choice.ItemId = before == prepared.ConsumableIds.end() ? match::StringOf(player) : before->second;
  // Empty until the player has chosen, so a reconnection before that sends nothing. The handler
  // and the continuation below share it.
  const auto chosen = std::make_shared<std::optional<match::EquippingMessage>>();
  const auto tell = [chosen, client = core::Ref<GameplayClient>(client.get())] {
    if (*chosen && client) client->Equipped(**chosen);
  };
  const core::Connection back = client->OnReconnectedHandler.Add(tell);
  const core::Task<std::string> choosing =
      choose ? choose(settings) : core::Task<std::string>::Completed(choice.ItemId);
  // Not awaited, as the strings may arrive before the player has chosen. The continuation can then
  // outlast this coroutine, so it works on copies of the locals.
  choosing.Then([=](const core::Task<std::string>& string) mutable {
    // If choosing fails, no string would be sent, so the wait below is ended with the same error.
    if (!string.HasSucceeded()) return void(source.Fail(string.Error()));
    choice.ItemId = string.Get();
    *chosen = choice;
    // The choice is stored first because `tell` reads it from there, as does a later reconnection.
    tell();
  });

  // What the server sent replaces the strings in the match data, even if it differs from this
  // player's own choice.
  const auto [items, packs] = co_await equipped;
  match::UpdateMatchdata(settings.Match, items, packs, *configs->ItemsConfig);
  co_return settings;
}

}  // namespace ui
