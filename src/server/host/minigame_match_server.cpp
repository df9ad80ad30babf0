#include "server/host/minigame_match_server.h"

#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "foundation/metrics/metrics_reporters.h"
#include "match/netcode/messages/bullseye_messages.h"
#include "match/netcode/messages/null_message.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "protos/bullseye_match_ended_result.pb.h"
#include "server/host/gameplay_server.h"
#include "server/host/i_gameplay_match_remote.h"

namespace server {

using match::GameplayMsg;

// In seconds. People need two or three minutes, but idle ones could keep the room for ever.
static constexpr double kLongestMatch = 30 * 60;

MinigameMatchServer::MinigameMatchServer(MatchEnvironment environment, match::MinigameCreateMatchArg arg,
                                         float disconnectedTimeout)
    : _environment(std::move(environment)), _arg(std::move(arg)), _secondsLeft(disconnectedTimeout) {}

void MinigameMatchServer::SetGame(std::shared_ptr<match::ServerGameLoop> game) {
  _game = std::move(game);
  _game->OnFailure = [this](const std::exception& failure) {
    CancelMatch();
    logging::Error("Bullseye match cancelled on exception: {matchId}", {MatchId()});
    logging::Error(failure, "[ECS Crash]");
    foundation::MetricsReporters::ReportCount("game_server_room_crash_count", {}, 1);
  };
}

const std::string& MinigameMatchServer::GetMatchType() const {
  static const std::string type = "minigame";
  return type;
}

void MinigameMatchServer::Update(double seconds) {
  if (_ended) return;
  _age += seconds;
  bool isGivenUp = _age >= kLongestMatch;
  if (_connectionIds.empty() && _secondsLeft > 0) {
    _secondsLeft -= seconds;
    isGivenUp |= _secondsLeft <= 0;
  }
  if (isGivenUp) _hasBeenJoined ? OnDisconnectionTimeout() : CancelMatch();
}

void MinigameMatchServer::AddConnection(const std::string&, int32_t connectionId) {
  RemoveConnection(connectionId);
  _connectionIds.push_back(connectionId);
  _hasBeenJoined = true;
}

void MinigameMatchServer::ReceivedJoinMatch(int32_t connectionId, bool) {
  _isReady = false;
  match::PrepareMatchMessage prepare;
  prepare.Seed = 0;
  _environment.Server->Send({GameplayMsg::PrepareMatch, prepare}, {&connectionId, 1});
  OnJoinMatch();
}

void MinigameMatchServer::ReceivedReadyForMatch(int32_t) {
  if (_ended) return;
  _isReady = true;
  OnReadyForMatch();
  _game->Start();
}

void MinigameMatchServer::SendToAll(const match::Packet& packet) {
  _environment.Server->Send(packet, _connectionIds);
}

void MinigameMatchServer::SendJoined() {
  match::BullseyeJoinedMessage joined;
  joined.PremiumMultiplier = _arg.PremiumMultiplier;
  joined.ExtraRounds = _arg.ExtraRounds;
  joined.IsContinue = _arg.IsContinue;
  joined.Score = _arg.Score;
  joined.RoundStart = _arg.RoundStart;
  SendToAll({GameplayMsg::JoinedMatch, joined});
}

void MinigameMatchServer::SendStateChangeGameState(int32_t turn, int32_t score, int32_t ballsLeft) {
  match::BullseyeGameStateMessage state;
  state.Turn = turn;
  state.Score = score;
  state.BallsLeft = ballsLeft;
  SendToAll({GameplayMsg::StateChangeGameState, state});
}

void MinigameMatchServer::SendGameEnd(int32_t score, bool forceEndMatch) {
  if (std::exchange(_ended, true)) return;
  const core::Ref<MinigameMatchServer> self(this);
  const auto answered = [self, forceEndMatch](const protos::BullseyeMatchEndedResult& result) {
    if (!self) return;
    match::BullseyeEndMatchMessage end;
    end.Score = static_cast<int32_t>(result.score());
    end.Reward = result.rewardindex();
    end.MatchID = self->MatchId();
    end.ForceEndMatch = forceEndMatch || !self->_isReady;
    end.Extra1RoundCost = result.extra1roundcost();
    end.Extra2RoundsCost = result.extra2roundscost();
    self->SendToAll({GameplayMsg::EndMatch, end});
    self->_destroyable = true;
  };
  const auto failed = [self](const std::exception& error) {
    if (!self) return;
    logging::Error(error, "Bullseye match {matchId} cancelled on match end rpc failure", {self->MatchId()});
    self->CancelMatch();
  };
  _environment.Remote->MinigameMatchEnded(_arg.PlayerId, _arg.MatchId, score, answered, failed);
}

void MinigameMatchServer::CancelMatch() {
  if (std::exchange(_destroyable, true)) return;
  _ended = true;
  SendToAll({GameplayMsg::CancelMatch, match::NullMessage()});
  _environment.ReportCancelled(_arg.MatchId);
}

}  // namespace server
