#pragma once

#include "presentation/hud/expressions/player_expressions.h"
#include "presentation/hud/scores/scores_view.h"

namespace presentation {

class GameplayScoreChangeView;

enum class UIMessageType { MessageScoreChanged };

// A message that has the middle of the screen to itself for a while.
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

  // Shows messages one after the other. While one of a type waits or shows, others of that type are dropped.
  void EnqueueUIMessage(UIMessageWrapper message);

  // Shows the score in the band at the top. While a new score is being announced across the screen, the band
  // waits until it has appeared there.
  void SetupScore(const std::string& homeScore, const std::string& visitorScore);

  // Shows a new score across the screen. Only SetupScore changes the band at the top.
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
  std::deque<UIMessageWrapper> _messageQueue;             // the first message is on the screen
};

}  // namespace presentation
