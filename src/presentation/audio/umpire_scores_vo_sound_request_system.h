#pragma once

#include "match/ecs/reactive_system.h"
#include "match/model/game_entity.h"
#include "match/model/game_state_entity.h"

namespace match {
class Contexts;
}

namespace presentation {

// The umpire calls the score after each point.
class UmpireScoresVOSoundRequestSystem : public ecs::ReactiveSystem<match::GameStateEntity> {
 public:
  explicit UmpireScoresVOSoundRequestSystem(match::Contexts& contexts);

  static bool IsDeuce(int32_t scoreTeamA, int32_t scoreTeamB, int32_t pointsToWinGame);
  static bool IsAdvantage(int32_t scoreTeamA, int32_t scoreTeamB, int32_t pointsToWinGame);
  static bool IsMatchPoint(int32_t scoreTeamA, int32_t scoreTeamB, int32_t pointsToWinGame);
  static bool IsGamePoint(int32_t scoreTeamA, int32_t scoreTeamB, int32_t pointsToWinGame);

 protected:
  bool Filter(match::GameStateEntity& state) override;
  void ExecuteOn(const std::vector<match::GameStateEntity*>& states) override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _homePlayers, _umpires;
};

}  // namespace presentation
