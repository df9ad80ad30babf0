#pragma once

#include "presentation/hud/expressions/player_expressions.h"
#include "presentation/hud/scores/scores_view.h"

namespace presentation {

class GameplayScoreChangeView;

enum class UIMessageType { MessageScoreChanged };

// What has the middle of the screen to itself for a while.
struct UIMessageWrapper {
  float ExposureTime;  // seconds
  UIMessageType MessageType;
  std::function<void()> OnStartAction, OnCompleteAction;
};

// The screen over a match.
class GameplayView : public ui::CanvasView {
 public:
  static GameplayView& Create();

  GameplayScoresView& ScoresView() const { return *_scoresView; }
  GameplayScoreChangeView& ScoreChangeView() const { return *_scoreChangeView; }
  PlayerExpressions Expressions;

  void Setup(const GameplayScoresView::Player& home, const GameplayScoresView::Player& visitor,
             float intermission);

  // Shows one after the other. Of each type only one waits or shows, others are dropped meanwhile.
  void EnqueueUIMessage(UIMessageWrapper message);

  // The score in the band, once the change across the screen has shown it.
  void SetupScore(const std::string& homeScore, const std::string& visitorScore);

  // The score across the screen. Also what is dropped stands in the band.
  void SetupHomeScore(const std::string& homeScore, const std::string& visitorScore,
                      bool isFootballGoal = false);
  void SetupOpponentScore(const std::string& homeScore, const std::string& visitorScore,
                          bool isFootballGoal = false);

 private:
  using SetScored = void (GameplayScoreChangeView::*)(const std::string&, const std::string&, bool);
  void ShowScoreChange(SetScored setScored, const std::string& homeScore, const std::string& visitorScore,
                       bool isFootballGoal);
  bool CanShowMessage(UIMessageType type) const;
  void ShowFirstMessage();
  void ShowScore() { _scoresView->SetupScore(_scores.first, _scores.second); }

  core::Ref<GameplayScoresView> _scoresView;
  core::Ref<GameplayScoreChangeView> _scoreChangeView;
  std::pair<std::string, std::string> _scores{"0", "0"};  // home, visitor
  std::deque<UIMessageWrapper> _messageQueue;             // the first one shows
};

}  // namespace presentation
