#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "match/netcode/messages/bullseye_messages.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "ui/framework/client_services.h"

namespace core {
class SceneObject;
}
namespace match {
class ClientMatch;
class GameEntity;
class GameStateEntity;
class GameplayClient;
struct GameplayRemoteConfig;
}  // namespace match
namespace metagame {
struct BullseyeMatchInfo;
}
namespace modes {
class BullseyeHUDView;
}

namespace ui {

class MatchFrame;

// How a match joins what the client shows already.
ENUM(BullseyeJoinType, int32_t, Normal, TryAgain, Reconnect, Rejoin)

// Leads one bullseye match of a client through all matches on servers that are played in it, one after the other.
class BullseyeMatchHandler final : public core::Object {
 public:
  BullseyeMatchHandler(const Services& services, std::shared_ptr<MatchFrame> frame,
                       std::shared_ptr<match::ClientMatch> match,
                       std::shared_ptr<match::GameplayRemoteConfig> timing, match::BullseyeMatchSetup rules);
  ~BullseyeMatchHandler() override { Destroy(); }

  core::Event<const match::BullseyeEndMatchMessage&> Ended;
  core::Event<> Cancelled, UnableToConnect;
  BullseyeJoinType JoinType = BullseyeJoinType::Normal;

  // Each ends once the player has joined. One at a time: meanwhile the others fail.
  core::Task<> StartNewMatch();
  core::Task<> ContinueMatch(int32_t extraRounds);
  core::Task<> RejoinMatch(metagame::BullseyeMatchInfo info);

  void OnApplicationPause(bool pause);
  void Destroy();

 private:
  using Found = core::Task<metagame::BullseyeMatchInfo>;
  core::Task<> Enter(const char* flow, std::function<Found()> find);
  core::Task<> ConnectToMatch(const metagame::BullseyeMatchInfo& info);
  void Listen();
  void Monitor();
  void Report(const metagame::BullseyeMatchInfo& info);

  void OnJoinedMatch(const match::BullseyeJoinedMessage& message);
  void OnStateChangeGameState(const match::BullseyeGameStateMessage& message);
  void OnEndMatch(const match::BullseyeEndMatchMessage& message);
  void OnMatchCancelled();
  void OnDisconnected();
  void OnReconnected();
  void OnConnectError();
  void OnUnableToReconnect();
  void DisconnectAndCleanup();
  void StopReports();

  match::GameEntity* ClientEntity() const;  // null: he is in no match
  match::GameStateEntity& State() const;

  const Services _services;
  const std::shared_ptr<MatchFrame> _frame;
  const std::shared_ptr<match::ClientMatch> _match;
  const std::shared_ptr<match::GameplayRemoteConfig> _timing;  // the match's, which each server sets
  const match::BullseyeMatchSetup _rules;                      // the usual ones
  std::shared_ptr<match::GameplayClient> _gameplayClient;
  core::Ref<core::SceneObject> _connectionMonitor;
  std::vector<core::Connection> _connectionEvents;
  bool _isStartingOrContinuingMatch = false, _isContinue = false;
};

}  // namespace ui
