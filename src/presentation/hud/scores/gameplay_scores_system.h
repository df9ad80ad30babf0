#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Keeps the score on the screen and the one in the arena in step with the match.
class GameplayScoresSystem : public ecs::IExecuteSystem {
 public:
  explicit GameplayScoresSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  struct Points {
    int32_t home = 0, visitor = 0;
  };
  Points CurrentPoints() const;
  void ShowScores() const;  // on the screen
  void UpdateCourtVisualScoreBoard() const;
  void CorrectScores();
  void StartRally();
  void CelebratePoint();

  const ecs::Group<match::GameEntity> _huds, _homePlayers, _boards;
  const ecs::Group<match::GameStateEntity> _rules, _rallyStarts, _points, _endGames, _corrections;
  const std::string _advantage;
  bool _hasShown = false;
};

}  // namespace presentation
