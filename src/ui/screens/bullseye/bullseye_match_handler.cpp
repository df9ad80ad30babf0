/*
 * Takes new, continued and rejoined runs through one sequence: find the match, join it through the
 * connection, then start the reports. Enter holds this sequence and admits one attempt at a time.
 * After that the connection's events take over: Ended settles the ticket, the prize and the
 * reserved currency, Cancelled clears the reservation, and Left closes the recording. When a match
 * ends, Ended comes before Left, so the finishing event is reported while the recording still
 * runs.
 */
#include "ui/screens/bullseye/bullseye_match_handler.h"

#include "analytics/analytics_adapters.h"
#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "foundation/client/game_monitor.h"
#include "match/assembly/data/match_token.h"
#include "match/netcode/client/gameplay_client.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/online_match.h"

namespace ui {

// `frame` is copied into _frame first and moved into the connection's settings afterwards.
// _reports has to be declared before _connection, which receives it.
BullseyeMatchHandler::BullseyeMatchHandler(const Services& services, std::shared_ptr<MatchFrame> frame,
                                           std::shared_ptr<match::ClientMatch> match,
                                           std::shared_ptr<match::GameplayRemoteConfig> timing,
                                           match::BullseyeMatchSetup rules)
    : _services(services),
      _frame(frame),
      _reports(std::make_shared<analytics::MatchReports>(services->Analytics)),
      _connection(
          core::Make<BullseyeConnection>(BullseyeConnection::Settings{.Frame = std::move(frame),
                                                                      .Match = std::move(match),
                                                                      .Timing = std::move(timing),
                                                                      .Rules = std::move(rules),
                                                                      .Analytics = _reports,
                                                                      .Logging = services->ClientConfig})) {
  _connection->Ended.Add<&BullseyeMatchHandler::OnEnded>(this);
  _connection->Cancelled.Add<&BullseyeMatchHandler::OnCancelled>(this);
  _connection->UnableToConnect.Add<&BullseyeMatchHandler::OnUnableToConnect>(this);
  _connection->Left.Add<&BullseyeMatchHandler::StopReports>(this);
}

// Starting and joining a match

core::Task<> BullseyeMatchHandler::StartNewMatch() {
  // Requires a current bullseye event, since the result isn't tested here as it is in Report and
  // OnEnded.
  const metagame::Bullseye& bullseye = *_services->Caches->EventsCache->BullseyeCache()->CurrentBullseye();
  _services->Analytics->ClickedBullseyeButtonEvent(bullseye.Id, bullseye.MatchCount);
  return Enter("StartNewMatch", BullseyeJoinType::Normal, [services = _services] {
    const metagame::MetagameEventsClient client(services->ClientQueue, services->MetagameClient,
                                                services->Caches->RegionCache);
    return client.MiniGamePlay("super_bullseye");
  });
}
core::Task<> BullseyeMatchHandler::ContinueMatch(int32_t extraRounds) {
  return Enter("ContinueMatch", BullseyeJoinType::TryAgain,
               [events = _services->Caches->EventsCache, extraRounds] {
                 return events->MiniGameContinue(extraRounds);
               });
}
// The match is already known, so an already completed task stands in for the search and the rest
// of Enter runs as usual.
core::Task<> BullseyeMatchHandler::RejoinMatch(metagame::BullseyeMatchInfo info) {
  return Enter("RejoinMatch", BullseyeJoinType::Rejoin,
               [info = std::move(info)] { return Found::Completed(info); });
}

// Runs `find`, joins the match it yields and starts the reports. Each failure ends in an
// exception, so the caller's task fails; apart from a refused second call, it also clears the flag
// and leaves the match if the handler still exists.
core::Task<> BullseyeMatchHandler::Enter(const char* flow, BullseyeJoinType type,
                                         std::function<Found()> find) {
  constexpr const char* refusal = "Already finding/starting/rejoing match";
  if (_isStartingOrContinuingMatch) {
    _services->Analytics->BullseyeFindMatchBeingCalledMoreThanOnce(flow);
    platform::ObservabilityToolsWrapper::LogError(refusal, {{"Flow", flow}});
    throw core::InvalidOperation(refusal);
  }
  _isStartingOrContinuingMatch = true;
  // The player may leave during either wait below, which can destroy this object, so the Ref is
  // tested before members are used again.
  const core::Ref<BullseyeMatchHandler> self(this);
  const char* const message =
      type == BullseyeJoinType::Rejoin ? "match_connection_error" : "bullseye_match_unavailable";
  // Throws on each path, so the checks below need no return after it. Without the handler it does
  // nothing but throw.
  const auto fail = [self, message](const std::string& reason, bool isTold = true) {
    if (self) {
      self->_isStartingOrContinuingMatch = false;
      self->_connection->Leave();
      if (isTold) self->_frame->ShowMessage(message);
    }
    throw core::InvalidOperation(reason);
  };
  const Found finding = find();
  // Waits for the end without taking the result, so that cancellation, failure and success can be
  // told apart below.
  co_await finding.Ended();
  // No message if the request was cancelled: the player may just have been away from the app.
  if (finding.IsCancelled()) fail("the connection was lost", /*isTold=*/false);
  if (!finding.HasSucceeded()) fail("no match was found");
  if (!self) fail("the player has left");
  // Refers into `finding`, which this coroutine keeps until it ends.
  const metagame::BullseyeMatchInfo& match = finding.Get();
  // Set just before joining, because OnJoinedMatch reads it and a lost connection in the previous
  // match may have left it at Reconnect.
  _connection->JoinType = type;
  const core::Task<> joining = _connection->Join(
      match, match::MatchToken(_services->Caches->PlayerCache->GetPlayer().AccessToken(), match.MatchId));
  co_await joining.Ended();
  if (!joining.HasSucceeded() || !self) fail("the match can't be joined");
  _isStartingOrContinuingMatch = false;
  // The match may have been left again before this coroutine resumed; then there is no client and
  // nothing to report.
  if (_connection->Client()) Report(match);
}

// Opens what StopReports closes: the recording and the frame rate measurement. The stored match ID
// is also what OnCancelled reports later. Without a current event the start isn't reported, but
// the rest still runs.
void BullseyeMatchHandler::Report(const metagame::BullseyeMatchInfo& info) {
  metagame::MetagameBullseyeCache& cache = *_services->Caches->EventsCache->BullseyeCache();
  const metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  cache.CurrentMatchId = info.MatchId;
  analytics::RudaraAnalytics& analytics = *_services->Analytics;
  analytics.StartRecording();
  analytics.SetBullseyeMatchMemory(info.MatchId, info.Region, player.GetPlayer().PublicId());
  if (const auto& bullseye = cache.CurrentBullseye())
    analytics.StartBullseyeMatchEvent(bullseye->Id, info.MatchId, bullseye->MatchCount, player.Trophies());
  ReportLatency(_services, *_connection->Client(), info.MatchId, info.Region);
  _services->FpsMonitor->Complete();  // a menu's measurement
  _reports->StartFrameRate("gamePlay");
}

// Called through Left for each client that is dropped, including one that failed to join, so
// Report may not have run before it.
void BullseyeMatchHandler::StopReports() {
  if (!_services) return;  // the session has ended
  _reports->CompleteFrameRate();
  _services->Analytics->StopRecording();
  _services->Analytics->SendRecordedEvents();
}

// The end of a match

void BullseyeMatchHandler::OnEnded(const match::BullseyeEndMatchMessage& message) {
  metagame::MetagameBullseyeCache& cache = *_services->Caches->EventsCache->BullseyeCache();
  const metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  // A continued run belongs to one whose ticket has already been spent, so two matches of the same
  // run cost one ticket.
  if (!_connection->IsContinue()) cache.SpendTicket();
  cache.RewardIndex = message.Reward;
  if (const auto& bullseye = cache.CurrentBullseye())
    _services->Analytics->FinishBullseyeMatchEvent(bullseye->Id, message.MatchID, bullseye->MatchCount,
                                                   message.Score, message.Reward, player.Trophies());
  Ended(message);
  // A finished match charges the reserved currency, whereas OnCancelled clears the reservation
  // without charging it.
  _services->Caches->PlayerCache->ChargeReservedHardCurrency();
}

// The connection has already left the match by now, so StopReports has run and this event comes
// after the recorded ones were sent. The event's details are read just while the event is active.
void BullseyeMatchHandler::OnCancelled() {
  const metagame::MetagameBullseyeCache& cache = *_services->Caches->EventsCache->BullseyeCache();
  if (cache.IsActive())
    _services->Analytics->BullseyeChallengeCancelled({.MatchId = cache.CurrentMatchId,
                                                      .EventId = cache.CurrentBullseye()->Id,
                                                      .MatchCount = cache.CurrentBullseye()->MatchCount});
  _services->Caches->PlayerCache->ClearReservedHardCurrency();
  Cancelled();
}

// Pausing disconnects the client but doesn't leave the match: the client and its subscriptions
// stay, so the same client is found when the app returns. Outside a match this does nothing.
void BullseyeMatchHandler::OnApplicationPause(bool pause) {
  if (const auto& client = _connection->Client()) pause ? client->Disconnect() : client->ForceDisconnect();
}

// May be called before the destructor calls it again. Leaving comes first, so that the recorded
// events are sent before the match's details are reset.
void BullseyeMatchHandler::Destroy() {
  _isStartingOrContinuingMatch = false;
  _connection->Leave();
  if (_services) _services->Analytics->ResetMatchMemory();  // or the menus' reports name this match
}

}  // namespace ui
