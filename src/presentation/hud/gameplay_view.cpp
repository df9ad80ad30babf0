#include "presentation/hud/gameplay_view.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "presentation/hud/score_change_view.h"

namespace presentation {

namespace {
constexpr float kDepth = 3, kExposureSeconds = 2.6f;
}

GameplayView& GameplayView::Create() {
  auto& view = ui::Canvas::Create("GameplayView", kDepth).GetObject().Add<GameplayView>();
  view._scoresView = &GameplayScoresView::Create(view.GetTransform());
  view._scoreChangeView = &GameplayScoreChangeView::Create(view.GetTransform());
  view._scoreChangeView->ScoreChangeEnded.Add<&GameplayScoresView::OnScoreChangeEnd>(view._scoresView.Get());
  return view;
}

void GameplayView::Setup(const GameplayScoresView::Player& home, const GameplayScoresView::Player& visitor,
                         float intermission) {
  _scoresView->Setup(home, visitor);
  _scoreChangeView->Setup(home.Name, visitor.Name, intermission);
  _scoreChangeView->SetupCharacters(home.Look, visitor.Look);
  _scoreChangeView->SetupClubInfo(home.Club, visitor.Club);
}

void GameplayView::ShowScoreChange(std::function<void()> show) {
  if (_exposure) return;
  _exposure = &core::Tween::Run(*this, kExposureSeconds, [](float) {}).OnEnd([this] {
    Expressions.OnScoreChange(false);
  });
  show();
  Expressions.OnScoreChange(true);
}

void GameplayView::SetupHomeScore(const std::string& homeScore, const std::string& visitorScore,
                                  bool isFootballGoal) {
  ShowScoreChange([&] { _scoreChangeView->SetPlayerScored(homeScore, visitorScore, isFootballGoal); });
}
void GameplayView::SetupOpponentScore(const std::string& homeScore, const std::string& visitorScore,
                                      bool isFootballGoal) {
  ShowScoreChange([&] { _scoreChangeView->SetOpponentScored(homeScore, visitorScore, isFootballGoal); });
}

}  // namespace presentation
