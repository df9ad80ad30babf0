#include "match/assembly/client/match_handler.h"

#include "engine/core/delay.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/match_type.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"
#include "match/netcode/messages/bullseye_messages.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/simulation/config/rules.h"

namespace match {

namespace {

// Requesters of loading views: whoever built the match, and the match itself.
constexpr std::string_view kBuilder = "loading", kMatch = "match_client";

}  // namespace

MatchHandler::MatchHandler(std::shared_ptr<ClientMatch> match, Dependencies surroundings)
    : _match(std::move(match)), _surroundings(std::move(surroundings)) {
  if (_surroundings.PerformanceMarker.empty()) _surroundings.PerformanceMarker = _match->PerformanceMarker();
  const core::Ref<MatchHandler> self(this);
  GameplayClient& client = _match->Client();
  client.OnMatchStarted([self](const StartGameMessage& message) {
    if (self) self->OnStartMatch(message);
  });
  client.OnMatchEnded([self](const MatchEndedMessage& message) {
    if (self) self->OnMatchEnded(message);
  });
  client.OnMatchCancelled([self] {
    if (self) self->OnCancelled();
  });
  client.OnJoinedMatch([self](const BullseyeJoinedMessage&) {
    if (self) self->StartMarker();
  });
  client.OnUnableToReconnectHandler.Add<&MatchHandler::OnUnableToReconnect>(this);
  client.OnReconnectedHandler.Add<&MatchHandler::OnReconnected>(this);
  client.OnConnectErrorHandler.Add<&MatchHandler::OnConnectError>(this);
  client.OnDisconnectedHandler.Add<&MatchHandler::OnDisconnect>(this);
  client.OnErrorHandler.Add<&MatchHandler::OnError>(this);

  _surroundings.EndMatch->SetupActions(
      [self] {
        if (self) self->Destroy();
      },
      [navigation = _surroundings.Navigation] { navigation->ExitMatch(); });
  _surroundings.Analytics->StartRecording();
}

void MatchHandler::CleanupClientCallbacks() {
  GameplayClient& client = _match->Client();
  client.OnUnableToReconnectHandler.Remove<&MatchHandler::OnUnableToReconnect>(this);
  client.OnReconnectedHandler.Remove<&MatchHandler::OnReconnected>(this);
  client.OnConnectErrorHandler.Remove<&MatchHandler::OnConnectError>(this);
  client.OnDisconnectedHandler.Remove<&MatchHandler::OnDisconnect>(this);
  client.OnErrorHandler.Remove<&MatchHandler::OnError>(this);
}

void MatchHandler::OnStartMatch(const StartGameMessage& message) {
  // Posted, so that the loading view still covers the match's first picture.
  core::DispatchQueue::Post([screen = _surroundings.Screen] { screen->DismissLoading(kBuilder); });
  _match->Loop().Start();
  _surroundings.Analytics->StartFrameRate("gamePlay");
  _match->OverrideStats(message.StatsOverrides);
  _surroundings.Analytics->LogGameplayStartDeviceMemory();
  StartMarker();
}

// The connection

void MatchHandler::OnDisconnect() {
  _surroundings.Analytics->UserDisconnectedFromMatch();
  ReportWaitTimes();
  _surroundings.Screen->PresentLoading(kMatch);
  StopMarker();
}

void MatchHandler::OnReconnected() {
  _surroundings.Analytics->UserReconnectedToMatch();
  _surroundings.Screen->DismissLoading(kMatch);
  StartMarker();
  // The server may not have heard yet that the player is ready. If the match has begun meanwhile, the server
  // answers with the start message.
  if (!_match->Loop().IsRunning()) _match->Client().SendReadyForMatch();
}

void MatchHandler::OnConnectError() {
  if (_match->Client().JoinMatchConnectionRetries() > MaximumConnectionRetries)
    return _surroundings.Screen->PresentDisconnectedError(
        kMatch, [navigation = _surroundings.Navigation] { navigation->Leave(); });
  _surroundings.Screen->PresentConnectionError(kMatch, [self = core::Ref<MatchHandler>(this)] {
    if (self) self->ReconnectLater();
  });
}

void MatchHandler::ReconnectLater() {
  core::Delay(ReconnectDelayTimeInSeconds).Then(this, [this](const core::Task<>& pause) {
    if (!pause.IsCancelled() && !_matchEnded && !_destroyed) _match->Client().ForceDisconnect();
  });
}

// Whether somebody has won. The score shows this before EndGame does, and on a slow device the server's last
// states may still wait to be processed.
static bool IsDecided(Contexts& contexts) {
  using S = GameStateMatcher;
  if (!contexts.gameState.GetGroup(S::EndGame).IsEmpty()) return true;
  for (const GameStateEntity& state : contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules))) {
    const int32_t points = state.rules().Rules->PointsToWinGame();
    if (state.score().IsGame(points)) return true;
    for (const RemoteStateEntity& waiting :
         contexts.remoteState.GetGroup(RemoteStateMatcher::GameStateRemoteState)) {
      const GameStateRemoteStateComponent& record = waiting.gameStateRemoteState();
      const ScoreComponent score{.ScoreTeamA = record.ScoreTeamA, .ScoreTeamB = record.ScoreTeamB};
      if (record.GameEnded || score.IsGame(points)) return true;
    }
  }
  return false;
}

void MatchHandler::OnCancelled() {
  if (_matchEnded) return;
  // The result of a decided match still counts, as soon as the server can reach the back end.
  _surroundings.Navigation->RequestPresentMatchWarning(_match->Match().LocalMatchOnly ? "match_result_lost"
                                                       : IsDecided(_match->Contexts())
                                                           ? "match_result_delayed"
                                                           : "match_server_canceled");
  Cancel();
}

void MatchHandler::Cancel() {
  if (_matchEnded) return;
  CleanupClientCallbacks();
  ReportWaitTimes();
  _surroundings.Analytics->MatchCancelled();  // analytics forget the match here: report earlier
  StopMarker();
  SendRecordedEvents();
  _surroundings.Screen->DismissLoading(kMatch);
  _surroundings.Screen->DismissLoading(kBuilder);
  _surroundings.Navigation->Cancel();
}

void MatchHandler::OnApplicationPause(bool pause) {
  if (_destroyed) return;
  GameplayClient& client = _match->Client();
  if (_matchEnded) {
    client.StopLatencyMonitor();
    _surroundings.Analytics->CompleteFrameRate();
  } else if (pause) {
    client.Disconnect();
    _surroundings.Analytics->UserMinimizedMatch();
  } else {
    client.ForceDisconnect();  // the client then joins again
  }
}

// The end

void MatchHandler::OnMatchEnded(const MatchEndedMessage& message) {
  CleanupClientCallbacks();
  _matchEnded = true;
  _surroundings.Analytics->CompleteFrameRate();
  _match->StopMonitoring();
  SendRecordedEvents();

  // Servers without a back end send no results.
  const std::string& myId = _match->LocalPlayer().PlayerId;
  const auto mine = message.Result.find(myId);
  const bool hasResult = mine != message.Result.end();
  if (hasResult) {
    const auto opponent =
        std::ranges::find_if(message.Result, [&](const auto& result) { return result.first != myId; });
    if (opponent != message.Result.end())
      core::Guarded("the report of what a match changed", [&] {
        _surroundings.Analytics->CurrencyReSyncEvent(mine->second, mine->second.WonAgainst(opponent->second));
      });
    _surroundings.Rewards->HandleReward(message);
  } else {
    logging::Error("The match {matchId} ended without a result for player {playerId}",
                   {_match->Match().MatchId, myId});
  }

  _surroundings.EndMatch->SetupResults(message.Result);
  _surroundings.Screen->OnMatchEnded();
  _surroundings.Screen->PresentEndMatch();
  _surroundings.Navigation->EndPlay();
  const auto showTapToContinue = [endMatch = _surroundings.EndMatch] { endMatch->ShowTapToContinue(); };
  if (hasResult)
    _surroundings.Refresh->Refresh(mine->second, showTapToContinue);
  else
    showTapToContinue();

  ReportWaitTimes();
  StopMarker();
  _surroundings.Analytics->SendTechnicalPerformanceTrackingData();
}

void MatchHandler::ReportWaitTimes() {
  _surroundings.Analytics->ReceivePositionWaitTime(_match->WaitTimer().Samples());
  _match->WaitTimer().Clear();
}

// Called however the match ends. Otherwise later events would be held back until the next match.
void MatchHandler::SendRecordedEvents() {
  if (!std::exchange(_isRecording, false)) return;
  _surroundings.Analytics->StopRecording();
  _surroundings.Analytics->SendRecordedEvents();
}

void MatchHandler::Destroy() {
  if (std::exchange(_destroyed, true)) return;
  CleanupClientCallbacks();
  SendRecordedEvents();
  _match->Destroy();
  _surroundings.Analytics->ResetMatchMemory();
}

}  // namespace match
