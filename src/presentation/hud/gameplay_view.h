#pragma once

#include "engine/core/tween.h"
#include "presentation/hud/player_expressions.h"
#include "presentation/hud/scores_view.h"

namespace presentation {

class GameplayScoreChangeView;

// The screen over a match.
class GameplayView : public ui::CanvasView {
 public:
  static GameplayView& Create();

  GameplayScoresView& ScoresView() const { return *_scoresView; }
  GameplayScoreChangeView& ScoreChangeView() const { return *_scoreChangeView; }
  PlayerExpressions Expressions;

  void Setup(const GameplayScoresView::Player& home, const GameplayScoresView::Player& visitor,
             float intermission);

  // The score across the screen. While one shows others are dropped: the band keeps the record.
  void SetupHomeScore(const std::string& homeScore, const std::string& visitorScore,
                      bool isFootballGoal = false);
  void SetupOpponentScore(const std::string& homeScore, const std::string& visitorScore,
                          bool isFootballGoal = false);

 private:
  void ShowScoreChange(std::function<void()> show);

  core::Ref<GameplayScoresView> _scoresView;
  core::Ref<GameplayScoreChangeView> _scoreChangeView;
  core::Ref<core::Tween> _exposure;
};

}  // namespace presentation
