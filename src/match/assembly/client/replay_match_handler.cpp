/*
 * Follows the messages of a replay's client. The start runs the match's loop, begins a performance
 * measurement and tells the screen; the end stops the monitoring and the measurement before the
 * screen gets the result. The screen is tested before each call, so a replay also runs without
 * one.
 */
#include "match/assembly/client/replay_match_handler.h"

#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/netcode/messages/replay_match_ended_message.h"

namespace match {

ReplayMatchHandler::ReplayMatchHandler(std::shared_ptr<ClientMatch> match, core::Ref<IReplayScreen> screen,
                                       std::shared_ptr<IReplayAnalytics> analytics)
    : _match(std::move(match)), _screen(std::move(screen)), _analytics(std::move(analytics)) {
  const core::Ref<ReplayMatchHandler> self(this);
  _match->Client().OnMatchStarted([self](const StartGameMessage&) {
    if (self) self->OnStartMatch();
  });
  _match->Client().OnReplayMatchEnded([self](const ReplayMatchEndedMessage& message) {
    if (self) self->OnMatchEnded(message);
  });
}

void ReplayMatchHandler::OnStartMatch() {
  _match->Loop().Start();
  _isMeasured = true;
  _analytics->StartMarker(_match->PerformanceMarker());
  if (_screen) _screen->OnStarted();
}

void ReplayMatchHandler::OnMatchEnded(const ReplayMatchEndedMessage& message) {
  _matchEnded = true;
  _match->StopMonitoring();
  StopMarker();
  if (_screen) _screen->OnEnded(message);
}

// Called at the end of the match and again by Destroy. The flag lets one stop through for each
// start, so a replay destroyed before it started stops nothing.
void ReplayMatchHandler::StopMarker() {
  if (std::exchange(_isMeasured, false)) _analytics->StopMarker(_match->PerformanceMarker());
}

void ReplayMatchHandler::Destroy() {
  StopMarker();
  _match->Destroy();
}

}  // namespace match
