#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "engine/core/task.h"
#include "match/netcode/messages/bullseye_messages.h"
#include "match/simulation/config/bullseye_match_setup.h"

namespace configuration {
class IClientConfigProvider;
}
namespace core {
class SceneObject;
}
namespace match {
class ClientMatch;
class GameEntity;
class GameplayClient;
class GameStateEntity;
class IConnectionAnalytics;
struct GameplayRemoteConfig;
}  // namespace match
namespace metagame {
struct BullseyeMatchInfo;
}

namespace ui {

class MatchFrame;

// Why the client joins a match. The reason decides which values on the court's display are reset.
ENUM(BullseyeJoinType, int32_t, Normal, TryAgain, Reconnect, Rejoin)

// Connects a bullseye court to its matches on servers, one after the other, and reconnects when the
// connection is lost. Applies the server's messages to the court.
class BullseyeConnection final : public core::Object {
 public:
  struct Settings {
    std::shared_ptr<MatchFrame> Frame;
    std::shared_ptr<match::ClientMatch> Match;
    std::shared_ptr<match::GameplayRemoteConfig> Timing;     // shared with Match; servers overwrite it
    match::BullseyeMatchSetup Rules;                         // of a run without extra rounds
    std::shared_ptr<match::IConnectionAnalytics> Analytics;  // null: lost connections aren't reported
    std::shared_ptr<const configuration::IClientConfigProvider> Logging;  // null: nothing is logged
  };
  explicit BullseyeConnection(Settings settings) : _settings(std::move(settings)) {}
  ~BullseyeConnection() override { Leave(); }

  core::Event<const match::BullseyeEndMatchMessage&> Ended;
  core::Event<> Cancelled, UnableToConnect;
  core::Event<> Left;  // raised whenever a match is left, for any reason
  BullseyeJoinType JoinType = BullseyeJoinType::Normal;

  core::Task<> Join(const metagame::BullseyeMatchInfo& match, const std::string& accessToken);
  void Leave();

  const std::shared_ptr<match::GameplayClient>& Client() const { return _client; }  // null outside a match
  bool IsContinue() const { return _isContinue; }  // true if the last match continued an earlier run

 private:
  void Listen();
  void Monitor();
  void OnJoinedMatch(const match::BullseyeJoinedMessage& message);
  void OnStateChangeGameState(const match::BullseyeGameStateMessage& message);
  void OnEndMatch(const match::BullseyeEndMatchMessage& message);
  void OnMatchCancelled();
  void OnDisconnected();
  void OnReconnected();
  void OnConnectError();
  void OnUnableToReconnect();

  match::GameEntity* ClientEntity() const;  // null outside a match
  match::GameStateEntity& State() const;

  const Settings _settings;
  std::shared_ptr<match::GameplayClient> _client;
  core::Ref<core::SceneObject> _monitor;
  std::vector<core::Connection> _events;
  bool _isContinue = false;
};

}  // namespace ui
