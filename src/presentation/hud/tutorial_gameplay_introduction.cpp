#include "presentation/hud/tutorial_gameplay_introduction.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "presentation/hud/score_change_view.h"

namespace presentation {

TutorialGameplayIntroductionView& TutorialGameplayIntroductionView::Create() {
  auto& view = ui::Canvas::Create("TutorialGameplayIntroductionView")
                   .GetObject()
                   .Add<TutorialGameplayIntroductionView>();
  view._scoreChangeView = &GameplayScoreChangeView::Create(view.GetTransform());
  return view;
}

void TutorialGameplayIntroductionView::Setup(const std::string& playerName, const std::string& opponentName,
                                             float intermissionDuration,
                                             std::function<void()> animationFinished) {
  _scoreChangeView->Setup(playerName, opponentName, intermissionDuration);
  Own(_scoreChangeView->ScoreChangeEnded.Add(std::move(animationFinished)));
}

void TutorialGameplayIntroductionView::Show() {
  constexpr float exposureSeconds = 2.6f;
  core::Tween::Run(*this, exposureSeconds, [](float) {}).OnEnd([this] { Stop(); });
  _scoreChangeView->SetPlayerScored("0", "0");
}

void TutorialGameplayIntroductionView::Stop() { _scoreChangeView->Hide(); }

TutorialGameplayIntroductionViewController::TutorialGameplayIntroductionViewController(
    const std::string& playerName, const std::string& opponentName, float intermissionDuration)
    : ViewControllerImplementation(TutorialGameplayIntroductionView::Create()) {
  TView().Setup(playerName, opponentName, intermissionDuration, [this] {
    _finished = true;
    CheckFinished();
  });
}

void TutorialGameplayIntroductionViewController::Ready(std::function<void()> callback) {
  _callback = std::move(callback);
  CheckFinished();
}

void TutorialGameplayIntroductionViewController::CheckFinished() {
  if (_finished && _callback) _callback();
}

void TutorialGameplayIntroductionViewController::Destroy() {
  if (View()) TView().Stop();
  ViewControllerImplementation::Destroy();
}

}  // namespace presentation
