#pragma once

#include "engine/core/tween.h"
#include "presentation/hud/scores/scores_view.h"
#include "ui/framework/view_controller.h"

namespace render {
class Camera;
}

namespace presentation {

class GameplayScoreChangeView;

// Shows who plays whom before a guided match.
class TutorialGameplayIntroductionView : public ui::CanvasView {
 public:
  static TutorialGameplayIntroductionView& Create();
  using Player = GameplayScoresView::Player;
  void Setup(const Player& player, const Player& opponent, float intermissionDuration,
             std::function<void()> animationFinished);
  // This camera's picture is blurred meanwhile.
  void SetGameplayCamera(render::Camera& camera);
  void Show();
  void Stop();

 private:
  core::Ref<GameplayScoreChangeView> _scoreChangeView;
};

class TutorialGameplayIntroductionViewController final
    : public ui::ViewControllerImplementation<TutorialGameplayIntroductionView> {
 public:
  using Player = GameplayScoresView::Player;
  TutorialGameplayIntroductionViewController(const Player& player, const Player& opponent,
                                             float intermissionDuration);
  void Ready(std::function<void()> callback);  // called after the introduction, or now if it is over
  void Destroy() override;

 protected:
  void Present() override { TView().Show(); }

 private:
  void CheckFinished();

  std::function<void()> _callback;
  bool _finished = false;
};

}  // namespace presentation
