/*
 * Introduces two players by playing the score change view at 0 to 0. The controller hands its view
 * a completion handler at construction, and Ready supplies the callback to run afterwards. The two
 * can come in either order; CheckFinished acts once both are there.
 */
#include "presentation/hud/tutorial_gameplay_introduction.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "presentation/hud/scores/score_change_view.h"

namespace presentation {

namespace {
constexpr float kExposure = 2.6f;  // seconds
}

TutorialGameplayIntroductionView& TutorialGameplayIntroductionView::Create() {
  auto& view = ui::Canvas::Create("TutorialGameplayIntroductionView")
                   .GetObject()
                   .Add<TutorialGameplayIntroductionView>();
  view._scoreChangeView = &GameplayScoreChangeView::Create(view.GetTransform());
  return view;
}

void TutorialGameplayIntroductionView::Setup(const Player& player, const Player& opponent,
                                             float intermissionDuration,
                                             std::function<void()> animationFinished) {
  // Half of 2.6 s is 1.3 s: an intermission of 2 s is cut to that, one of 1 s stays.
  constexpr float longest = kExposure / 2;  // the animation lasts two intermissions, and must end in time
  _scoreChangeView->Setup(player.Name, opponent.Name, std::min(intermissionDuration, longest));
  _scoreChangeView->SetupCharacters(player.Champion, opponent.Champion);
  Own(_scoreChangeView->ScoreChangeEnded.Add(std::move(animationFinished)));
}

void TutorialGameplayIntroductionView::SetGameplayCamera(render::Camera& camera) {
  _scoreChangeView->SetGameplayCamera(camera);
}

void TutorialGameplayIntroductionView::Show() {
  // An empty tween as a timer: it hides the view after the exposure, whatever the animation has
  // reached.
  core::Tween::Run(*this, kExposure, [](float) {}).OnEnd([this] { Stop(); });
  _scoreChangeView->SetPlayerScored("0", "0");
}

void TutorialGameplayIntroductionView::Stop() { _scoreChangeView->Hide(); }

TutorialGameplayIntroductionViewController::TutorialGameplayIntroductionViewController(
    const Player& player, const Player& opponent, float intermissionDuration)
    : ViewControllerImplementation(TutorialGameplayIntroductionView::Create()) {
  TView().Setup(player, opponent, intermissionDuration, [this] {
    _finished = true;
    CheckFinished();
  });
}

// A later call replaces a callback that is still waiting.
void TutorialGameplayIntroductionViewController::Ready(std::function<void()> callback) {
  _callback = std::move(callback);
  CheckFinished();
}

void TutorialGameplayIntroductionViewController::CheckFinished() {
  // The member is emptied before the call, so the callback runs once, even if it leads back here
  // or sets a new one.
  if (_finished && _callback) std::exchange(_callback, nullptr)();
}

void TutorialGameplayIntroductionViewController::Destroy() {
  _callback = nullptr;  // Stop() ends the animation, which would call it
  // The view may already be gone when the controller is destroyed.
  if (View()) TView().Stop();
  ViewControllerImplementation::Destroy();
}

}  // namespace presentation
