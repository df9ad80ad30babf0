/*
 * Sends the requests about events and minigames and hands back either the raw JSON or a type read
 * from it; storing the answers is left to the callers. Most methods make a single request.
 * FindMatch is the exception: it sends a request and then waits for a separate push that says
 * where the match is played. The only state that changes here is whether the bullseye subscription
 * exists, which SubscribeToBullseye sets and the destructor reads.
 */
#include "metagame/events/events_client.h"

#include "engine/core/fields.h"
#include "metagame/events/bullseye_cache.h"
#include "net/metagame/next_push.h"
#include "net/metagame/request_options.h"

namespace metagame {

constexpr const char *kBullseyeUpdate = "bullseye.dataupdate",
                     *kMatchFound = "metagame.eventsHandler.bullseyeMatchFound";

// The handler would otherwise stay with _client, which is shared and may outlive this object.
MetagameEventsClient::~MetagameEventsClient() {
  if (_isSubscribed) _client->Unsubscribe(kBullseyeUpdate);
}

// Without a token the key is left out altogether, rather than sent with an empty value.
static json::Value Asker(const std::string& accessToken) {
  return accessToken.empty() ? json::Object() : json::Object({{"accessToken", accessToken}});
}

core::Task<json::Value> MetagameEventsClient::GetVisibleEvents(const std::string& accessToken) const {
  return Ask("metagame.eventsHandler.getVisibleEvents", Asker(accessToken));
}

// Tells whether GetEventOfType is worth calling. Tournament and Gacha are always asked for, the
// next three only while the list has an active event of their kind. The kinds that give false here
// whatever the list says are those for which GetEventOfType throws, so a new kind has to be placed
// in both switches.
bool MetagameEventsClient::ShouldUpdateEventOfType(MetagameEventType type, const EventsList& events) {
  switch (type) {
    case MetagameEventType::Tournament:
    case MetagameEventType::Gacha: return true;
    case MetagameEventType::Bullseye: return events.ActiveBullseyeEvent() != nullptr;
    case MetagameEventType::PopABarrel: return events.ActivePopABarrelEvent() != nullptr;
    case MetagameEventType::FreeKick: return events.ActiveFreeKickEvent() != nullptr;
    case MetagameEventType::Undefined:
    case MetagameEventType::Blitz:
    case MetagameEventType::Football:
    case MetagameEventType::BossMode: break;
  }
  return false;
}

core::Task<json::Value> MetagameEventsClient::GetEventOfType(MetagameEventType type,
                                                             const std::string& accessToken) const {
  json::Value asker = Asker(accessToken);
  // Both minigames share one route and differ only in gameType, which is added to the token, if
  // there is one. The lambda changes asker, so it is called at most once, in the return.
  const auto getMinigame = [&](const char* gameType) {
    asker.Set("gameType", gameType);
    return Ask("metagame.miniGameHandler.getMinigameTemplate", asker);
  };
  switch (type) {
    case MetagameEventType::Tournament: return Ask("metagame.eventsHandler.getPlayerTournament", asker);
    case MetagameEventType::Gacha: return Ask("metagame.gachaHandler.getAndPreparePlayerGacha", asker);
    case MetagameEventType::Bullseye: return Ask("metagame.bullseyeHandler.getPlayerBullseye", asker);
    case MetagameEventType::PopABarrel: return getMinigame("pop_a_barrel");
    case MetagameEventType::FreeKick: return getMinigame("free_kick");
    case MetagameEventType::Undefined:
    case MetagameEventType::Blitz:
    case MetagameEventType::Football:
    case MetagameEventType::BossMode: break;
  }
  // This isn't a coroutine, so the exception leaves the call itself and not the task.
  throw core::Argument("the back end has nothing to say of this kind of event");
}

// There is one handler at a time: a second call removes the first handler before it adds its own.
// _client holds `updated` until then or until the destructor runs, so whatever it captures has to
// stay valid that long.
void MetagameEventsClient::SubscribeToBullseye(std::function<void(const json::Value&)> updated) {
  if (_isSubscribed) _client->Unsubscribe(kBullseyeUpdate);
  _isSubscribed = true;
  _client->Subscribe(kBullseyeUpdate, std::move(updated));
}

core::Task<json::Value> MetagameEventsClient::ClaimTournamentRewards(const std::string& tournamentId,
                                                                     TournamentRoundType round) const {
  // The round travels as the number of its enum value, so renumbering TournamentRoundType would
  // change what is claimed.
  return _queue->RequestAsync(
      "metagame.eventsHandler.claimTournamentReward",
      json::Object({{"tournamentId", tournamentId}, {"round", static_cast<int32_t>(round)}}),
      net::kRetryOrRestart);
}

core::Task<TournamentScoreCard> MetagameEventsClient::GetTournamentScoreCard(
    const std::string& playerPublicId, const std::string& tournamentId) const {
  // The keys here end in a capital "ID", unlike the "tournamentId" of the claim above. They are
  // part of the request, so don't make them alike.
  const auto request =
      Ask("metagame.eventsHandler.getTournamentScoreCard",
          json::Object({{"tournamentID", tournamentId}, {"playerPublicID", playerPublicId}}));
  return net::ReadAnswer(request, [](const json::Value& answer) {
    TournamentScoreCard card;
    for (const json::Value& round : answer.At("scoresByRound").Items())
      card.Rounds.push_back(TournamentRoundScoreCard::Read(round));
    return card;
  });
}

core::Task<json::Value> MetagameEventsClient::BullseyeClaimReward(int32_t gameMode,
                                                                  int32_t rewardIndex) const {
  return _queue->RequestAsync("metagame.eventsHandler.bullseyeClaimReward",
                              json::Object({{"gameMode", gameMode}, {"rewardIndex", rewardIndex}}),
                              net::kClaim);
}

// Minigames

core::Task<BullseyeMatchInfo> MetagameEventsClient::FindMatch(
    const char* route, json::Value parameters, std::function<void(const json::Value&)> answered) const {
  const auto client = _client;  // this object may be gone when the match is found
  const json::Value regions = _regions->SearchParameters();
  // Set comes after the caller's parameters, so a search parameter with the same key takes the
  // place of the caller's.
  for (const auto& [key, value] : regions.Members()) parameters.Set(key, value);

  net::MetagameClientQueueRequestOptions options;
  // Listening begins before the request is sent, since the push could arrive before the answer and
  // would then be missed.
  const auto found = net::NextPushAfter(options, parameters, client, kMatchFound);
  const auto request = _queue->RequestOffQueueAsync(route, parameters, options);
  // Waits only for the end, so that a failure gets to the cleanup below before Get is asked for
  // the answer. After this wait only locals and parameters are used, as the members may be gone.
  co_await request.Ended();
  // No match will be announced after a failed request, so the listener has to be removed, or it
  // would take the push of a later search.
  if (!request.HasSucceeded()) client->Unsubscribe(kMatchFound);
  const json::Value answer = request.Get();
  // Runs before the match is found, so the caller can enter what the answer says without waiting
  // for the push. It has then run even if the push brings an error.
  if (answered) answered(answer);

  const json::Value push = co_await *found;
  // The push has a result code of its own: the request can succeed and the search still fail. The
  // exception names the push, not the route, as its source.
  const std::string code = json::ToText(push["code"]);
  if (code != foundation::TarrowCodes::OK)
    throw net::MetagameClientResponseException(kMatchFound, {code, json::ToText(push["msg"]), push});
  co_return json::Read<BullseyeMatchInfo>(push, json::Lenient, "match found");
}

core::Task<BullseyeMatchInfo> MetagameEventsClient::MiniGamePlay(std::string minigameType) const {
  return FindMatch("metagame.miniGameHandler.playMatch", json::Object({{"gameType", minigameType}}), {});
}
// `continued` gets the answer to the request itself, ahead of the match that the task returns. The
// game type is fixed, as super bullseye is the only one continued this way.
core::Task<BullseyeMatchInfo> MetagameEventsClient::MiniGameContinue(
    int32_t extraRounds, std::function<void(const json::Value&)> continued) const {
  return FindMatch("metagame.miniGameHandler.continueMatch",
                   json::Object({{"gameType", "super_bullseye"}, {"extraRounds", extraRounds}}),
                   std::move(continued));
}

// Unlike MiniGamePlay, this doesn't wait for a push; the task ends with the answer to the request.
core::Task<json::Value> MetagameEventsClient::MiniGameStart(const std::string& minigameType, bool isContinue,
                                                            int32_t extraRounds) const {
  return Ask(
      "metagame.miniGameHandler.startMatch",
      json::Object({{"gameType", minigameType}, {"isContinue", isContinue}, {"extraRounds", extraRounds}}));
}
core::Task<json::Value> MetagameEventsClient::MiniGameRejoin(const std::string& minigameType) const {
  return Ask("metagame.miniGameHandler.rejoinMatch", json::Object({{"gameType", minigameType}}));
}
core::Task<> MetagameEventsClient::MiniGameTrackProgress(const json::Value& report) const {
  return Ask("metagame.miniGameHandler.trackProgress", report).WithoutValue();
}
// Only the "finishedMatch" part of the answer is read, and the rest of it doesn't reach the
// caller.
core::Task<MinigameFinishedMatch> MetagameEventsClient::MiniGameFinish(const json::Value& report) const {
  return net::ReadAnswer(Ask("metagame.miniGameHandler.finishMatch", report), [](const json::Value& answer) {
    return json::Read<MinigameFinishedMatch>(answer.At("finishedMatch"), json::Lenient, "finished match");
  });
}
// Returns the answer as it came and credits nothing, so the caller has to give the player the
// prizes.
core::Task<json::Value> MetagameEventsClient::MiniGameClaimReward() const {
  return _queue->RequestAsync("metagame.miniGameHandler.claimRewards", json::Object(), net::kClaim);
}
core::Task<RewardList> MetagameEventsClient::MiniGameClaimMilestoneRewards(const std::string& minigameType,
                                                                           int32_t milestoneXP) const {
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.miniGameHandler.claimMilestoneRewards",
                           json::Object({{"gameType", minigameType}, {"milestoneXP", milestoneXP}}),
                           net::kClaim),
      [](const json::Value& answer) { return RewardBase::GetRewardContentFromJson(answer, "rewards"); });
}

}  // namespace metagame
