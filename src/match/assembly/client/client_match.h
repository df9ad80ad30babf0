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

// A player's side of a match: a world that predicts the server's, the loop that steps it, and everything that
// shows it. Nothing runs until the loop is started. A match against a ball machine has no server; whoever
// creates it adds the targets to its entities.
class ClientMatch final : public core::Object {
 public:
  struct Settings {
    MatchData Match;
    std::string PublicId;  // the player on this device, or the one from whose side a replay is shown
    std::shared_ptr<GameplayClient> Client;  // null: a match without a server
    GameplayRemoteConfig RemoteConfig;
    TerrainType Terrain = TerrainType::Hard;
    ClientMatchKind Kind = ClientMatchKind::Tour;
    // The position of the machine that P1 plays against. nullopt: P1 plays against P2.
    std::optional<core::Vector3> BallMachine;
    // The coach stands at the machine's end, hidden until a lesson needs them. The profile sets their looks.
    std::optional<PlayerGameplayProfile> Coach;
    bool IsLocal = false;                   // its server runs in this process: no connection to watch
    std::optional<float> SwipeSensitivity;  // the player's setting
    std::shared_ptr<IMatchPresentation> Presentation;  // null: nobody watches
    core::Services Services;                           // analytics, and whatever else the systems need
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
  std::string PerformanceMarker() const;  // the name under which the device's performance is reported

  void OverrideStats(const core::OrderedMap<int16_t, std::string>& byGameId);
  void StopMonitoring();  // stops watching connection and time; call once the result is known
  void Destroy();         // stops the loop, removes everything shown, and disconnects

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
