#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

struct GameplayAudioObjects;
namespace DialogEvent {
enum class ArenaState : int32_t;
enum class DeuceState : int32_t;
enum class GameState : int32_t;
enum class NetState : int32_t;
enum class RallyState : int32_t;
enum class ScoreboardState : int32_t;
enum class ServiceState : int32_t;
enum class StrokerState : int32_t;
enum class TrajectoryState : int32_t;
enum class WinState : int32_t;
}  // namespace DialogEvent

// Plays what the match asked for since the last frame.
class SoundOutputSystem : public ecs::IExecuteSystem {
 public:
  SoundOutputSystem(match::Contexts& contexts, std::shared_ptr<const GameplayAudioObjects> sounds);
  void Execute() override;

 private:
  void Play(const match::GameEntity& request) const;
  void PlayStroke(const match::GameEntity& request) const;
  // The crowd's excitement ends by itself.
  void StartResetTimer(const match::GameEntity& request, float seconds) const;
  float GetMatchProgression() const;
  float GetMatchStage() const;  // how near the leader is to winning, from 0 to 1

  // Asks the audience what it has to say.
  void TriggerDialogEvent(DialogEvent::GameState state) const;
  DialogEvent::ScoreboardState GetScoreboardState() const;
  DialogEvent::ServiceState GetServiceState() const;
  DialogEvent::NetState GetNetState() const;
  DialogEvent::TrajectoryState GetTrajectoryState() const;
  DialogEvent::WinState GetWinState() const;
  DialogEvent::StrokerState GetServer() const;
  DialogEvent::StrokerState GetStroker() const;
  DialogEvent::ArenaState GetArenaState() const;
  DialogEvent::DeuceState GetDeuceState() const;

  match::Contexts& _contexts;
  const std::shared_ptr<const GameplayAudioObjects> _sounds;
  const ecs::Group<match::GameEntity> _requests, _servers, _balls, _homePlayers, _strokers, _arenas, _rallies,
      _previousRallies, _strokes, _deuces, _audiences;
  const ecs::Group<match::GameStateEntity> _states, _points;
};

}  // namespace presentation
