#pragma once

#include "engine/core/ref.h"
#include "match/assembly/data/match_data.h"
#include "match/assembly/factory/client_systems.h"
#include "match/assembly/loops/game_loop.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/client/receive_position_wait_timer.h"
#include "match/simulation/config/court_sides.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/systems/match_build.h"

namespace core {
class SceneObject;
}

namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

class GameStateEntity;
class IMatchPresentation;
class Rules;
struct GameplayContent;
struct MatchBuildContext;
struct ServerMatchContent;

// What all matches of a client share.
struct ClientMatchContent {
  explicit ClientMatchContent(const ServerMatchContent& shared);

  std::shared_ptr<const GameplayContent> Gameplay;
  std::shared_ptr<const metagame::MetagameConfigCollection> Configs;
  std::shared_ptr<SystemRegistry> Systems;  // the presentation adds its own before the first match
};

// The screen that swipes are made on.
struct SwipeScreen {
  float Dpi = 0;  // 0: not known
  core::Vector2 Size;
  std::optional<float> Sensitivity;  // the player's own
};

// A player's side of a match: a world that predicts the server's, the loop that steps it and everything that
// shows it. It rests until its loop is started. Against a ball machine the world is all there is, and who made
// the match adds to its entities what is to be hit.
class ClientMatch final : public core::Object {
 public:
  struct Settings {
    MatchData Match;
    std::string PublicId;                    // whose device this is, or whose side of a replay
    std::shared_ptr<GameplayClient> Client;  // null: a match without a server
    GameplayRemoteConfig RemoteConfig;
    TerrainType Terrain = TerrainType::Hard;
    ClientMatchKind Kind = ClientMatchKind::Tour;
    std::optional<core::Vector3> BallMachine;  // where one stands that P1 plays against; none: P2 plays
    // Who stands at the machine's end, in what he wears, hidden until a lesson wants him.
    std::optional<PlayerGameplayProfile> Coach;
    bool IsLocal = false;  // its server runs in this process: no connection to watch
    SwipeScreen Screen;
    std::shared_ptr<IMatchPresentation> Presentation;  // null: nobody watches
    core::Services Services;                           // analytics, and what the systems want besides
  };
  ClientMatch(const ClientMatchContent& content, Settings settings);
  ~ClientMatch() override { Destroy(); }

  const MatchData& Match() const { return _match; }
  // In a replay nobody plays here: the local player is the one from whose side it is shown.
  const PlayerGameplayProfile& LocalPlayer() const { return _localIsFirst ? _match.P1 : _match.P2; }
  const PlayerGameplayProfile& Opponent() const { return _localIsFirst ? _match.P2 : _match.P1; }
  RudaraContexts& Contexts() const { return *_contexts; }
  GameLoop& Loop() const { return *_loop; }
  GameplayClient& Client() const { return *_client; }
  ReceivePositionWaitTimer& WaitTimer() const { return *_waitTimer; }
  std::string PerformanceMarker() const;  // under which the device's performance is reported

  void OverrideStats(const core::OrderedMap<int16_t, std::string>& byGameId);
  void StopMonitoring();  // of connection and time, once the result stands
  void Destroy();         // the loop, all that was shown, the connection

 private:
  GameEntity& CreatePlayer(MatchBuildContext& build, const PlayerGameplayProfile& profile);
  GameEntity& CreateOpponent(MatchBuildContext& build, const std::optional<core::Vector3>& ballMachine);
  void CreateCoach(MatchBuildContext& build, PlayerGameplayProfile profile);
  GameStateEntity& CreateGameState(MatchBuildContext& build, std::shared_ptr<Rules> rules);
  void CreateSystems(const ClientMatchContent& content, ClientMatchKind kind, MatchBuild& build);
  void StartMonitoring(const MatchBuild& build, bool isLocal);

  MatchData _match;
  const bool _localIsFirst, _isReplay;
  const std::shared_ptr<const GameplayContent> _content;
  const std::shared_ptr<const metagame::MetagameConfigCollection> _configs;
  const std::shared_ptr<GameplayClient> _client;
  const std::shared_ptr<IMatchPresentation> _presentation;
  const std::shared_ptr<ReceivePositionWaitTimer> _waitTimer = std::make_shared<ReceivePositionWaitTimer>();
  const std::shared_ptr<RudaraContexts> _contexts;
  std::shared_ptr<GameLoop> _loop;
  std::vector<core::Ref<core::SceneObject>> _monitors;
  bool _destroyed = false;
};

}  // namespace match
