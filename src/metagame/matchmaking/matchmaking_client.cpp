/*
 * Finds matches through the back end: a request starts a search, and the match arrives separately
 * as a push message on the mode's own route. MatchmakingMode holds the routes, so one Search
 * serves the different kinds of match as well as rematches. RequestMatch and RequestRematch send a
 * request and wait for the push, whereas WaitForMatch only waits. The route is unsubscribed once
 * the push is there, and Read then turns it into a FoundMatch or throws. In modes without
 * rematches, the rematch methods send and subscribe to nothing.
 */
#include "metagame/matchmaking/matchmaking_client.h"

#include "net/metagame/failure.h"
#include "net/metagame/next_push.h"
#include "net/metagame/request_options.h"
#include "platform/modules/logger.h"

namespace metagame {

// The only mode that is given the last value, which turns on the rematch methods below.
constinit const MatchmakingMode MatchmakingMode::Default{"Default", "metagame.matchmakingHandler.findMatch",
                                                         "metagame.matchmakingHandler.matchFound", true};
constinit const MatchmakingMode MatchmakingMode::Tournament{"Tournament",
                                                            "metagame.eventsHandler.findTournamentMatch",
                                                            "metagame.eventsHandler.tournamentMatchFound"};
constinit const MatchmakingMode MatchmakingMode::Blitz{"Blitz", "metagame.blitzHandler.findBlitzMatch",
                                                       "metagame.blitzHandler.blitzMatchFound"};
constinit const MatchmakingMode MatchmakingMode::ClubSlam{
    "Club Slam", "metagame.clubSlamHandler.findClubSlamMatch", "metagame.clubSlamHandler.clubSlamMatchFound"};
constinit const MatchmakingMode MatchmakingMode::PartyMatch{
    "Party Match", "metagame.partyMatchHandler.findPartyMatch", "metagame.partyMatchHandler.partyMatchFound"};

namespace {

constexpr const char *kRematchAccepted = "metagame.matchmakingHandler.rematchAccepted",
                     *kRematchCancelled = "metagame.matchmakingHandler.rematchCancelled";

// A message whose code is missing or is not text counts as a failure.
bool Succeeded(const json::Value& message) {
  const json::Value& code = message["code"];
  return code.IsText() && net::IsSuccess(code.Text());
}

std::string TextOf(const json::Value& value) { return value.IsText() ? value.Text() : ""; }

// Goes by the first player of team A and falls back to "Tour1" if that player's tourId is missing
// or not text.
std::string TourOf(const json::Value& message) {
  const json::Value& tour = message.At("teamA")[0]["tourId"];
  return tour.IsText() ? tour.Text() : "Tour1";
}

// An empty `tourId` means the tour that the message names.
FoundMatch Read(const MatchmakingMode& mode, const json::Value& message, const std::string& tourId,
                const MatchmakingClient::Services& services) {
  // These describe the failure for the log and the exception at the end. If a push reports success
  // but cannot be read, Internal and the error's text replace them, so both kinds of failure end
  // in the same way.
  std::string code = TextOf(message["code"]), reason = TextOf(message["msg"]);
  if (Succeeded(message)) {
    try {
      return FoundMatch::Read(message, tourId.empty() ? TourOf(message) : tourId, *services.Factory,
                              services.ClientConfig);
    } catch (const core::Error& error) {
      code = foundation::TarrowCodes::Internal;
      reason = error.what();
    }
  }
  platform::Logger::LogError("Failed to request {mode} match {code} {reason}", {mode.LogName, code, reason});
  throw net::MetagameClientResponseException(mode.FoundMatchRoute, {code, reason, message});
}

// Uses only its parameters, as the client that started the search may be gone when the match comes.
core::Task<FoundMatch> Search(const MatchmakingMode& mode, MatchmakingClient::Services services,
                              const char* route, json::Value parameters,
                              net::MetagameClientQueueRequestOptions options, std::string tourId,
                              std::function<void(double)> afterRequest) {
  // Set up before the request is sent, because the match may be announced before the request has
  // its answer.
  const auto found = net::NextPushAfter(options, parameters, services.Client, mode.FoundMatchRoute);
  const core::Task<json::Value> request = services.Queue->RequestAsync(route, parameters, options);
  // Waits for the end without throwing, as a failed request does not yet settle the search.
  co_await request.Ended();
  // A match that is already announced outweighs a failed request. Without one there is nothing
  // left to wait for, so the subscription is dropped and the request's error passed on.
  if (!request.HasSucceeded() && !found->IsEnded()) {
    services.Client->Unsubscribe(mode.FoundMatchRoute);
    request.Get();  // throws
  }
  if (afterRequest && request.HasSucceeded()) {
    // An estimate that is missing or not a number is reported as 0.
    const json::Value& seconds = request.Get()["estimatedTime"];
    afterRequest(seconds.IsNumber() ? seconds.Real() : 0);
  }
  const json::Value message = co_await *found;
  // One push ends the search, so the route is given up before Read, which may throw.
  services.Client->Unsubscribe(mode.FoundMatchRoute);
  co_return Read(mode, message, tourId, services);
}

}  // namespace

// Sends no request of its own, so the tour is taken from the message.
core::Task<FoundMatch> MatchmakingClient::WaitForMatch(const MatchmakingMode& mode, Services services) {
  const json::Value message = co_await net::NextPush(*services.Client, mode.FoundMatchRoute);
  services.Client->Unsubscribe(mode.FoundMatchRoute);
  co_return Read(mode, message, "", services);
}

core::Task<FoundMatch> MatchmakingClient::RequestMatch(std::string tourId, json::Value modeKeys,
                                                       std::function<void(double)> afterRequest) {
  json::Value parameters = _services.Regions->SearchParameters();
  parameters.Set("tour", tourId);
  for (const auto& [key, value] : modeKeys.Members()) parameters.Set(key, value);
  return Search(_mode, _services, _mode.FindMatchRoute, std::move(parameters),
                // The back end may refuse the player.
                {.ErrorHandlingStrategy = net::MetagameErrorHandlingStrategy::StrictAbortOrNone},
                std::move(tourId), std::move(afterRequest));
}

core::Task<FoundMatch> MatchmakingClient::RequestRematch(std::string tourId, int32_t levelCap) {
  if (!_mode.HasRematches) return core::CompletionSource<FoundMatch>().GetTask();  // cancelled
  json::Value parameters = _services.Regions->SearchParameters();
  // The tour is not sent for a rematch; `tourId` only tells Read which tour to use for the match.
  parameters.Set("levelCap", levelCap);
  return Search(_mode, _services, "metagame.matchmakingHandler.rematch", std::move(parameters), net::kMayFail,
                std::move(tourId), nullptr);
}

static core::Task<> Cancel(const MatchmakingMode& mode, MatchmakingClient::Services services,
                           const char* route) {
  // The route stays subscribed until the back end has answered, so a match found in the meantime
  // can still arrive.
  co_await services.Queue->RequestAsync(route, json::Object(), net::kMayFail);
  services.Client->Unsubscribe(mode.FoundMatchRoute);
}

core::Task<> MatchmakingClient::CancelMatch() {
  return Cancel(_mode, _services, "metagame.matchmakingHandler.cancelMatchmaking");
}

core::Task<> MatchmakingClient::CancelRematch() {
  if (!_mode.HasRematches) return core::Task<>::Completed();
  return Cancel(_mode, _services, "metagame.matchmakingHandler.cancelRematch");
}

void MatchmakingClient::UnsubscribeFromMatchFoundRoute() {
  _services.Client->Unsubscribe(_mode.FoundMatchRoute);
}

void MatchmakingClient::SubscribeToOpponentRematch(std::function<void()> callback) {
  // The callback runs at a push on this route whatever its code is, unlike the one for
  // cancellations below.
  if (_mode.HasRematches)
    _services.Client->Subscribe(kRematchAccepted,
                                [callback = std::move(callback)](const json::Value&) { callback(); });
}

void MatchmakingClient::SubscribeToOpponentRematchCancel(std::function<void(const std::string&)> callback) {
  if (!_mode.HasRematches) return;
  _services.Client->Subscribe(kRematchCancelled,
                              [callback = std::move(callback)](const json::Value& message) {
                                // A message that reports a failure is dropped. If only the
                                // player's id is missing or not text, the callback still runs.
                                if (Succeeded(message))
                                  callback(TextOf(message["payload"]["cancellerPublicId"]));
                              });
}

void MatchmakingClient::UnsubscribeFromOpponentRematch() {
  if (_mode.HasRematches) _services.Client->Unsubscribe(kRematchAccepted);
}
void MatchmakingClient::UnsubscribeFromOpponentRematchCancel() {
  if (_mode.HasRematches) _services.Client->Unsubscribe(kRematchCancelled);
}

}  // namespace metagame
