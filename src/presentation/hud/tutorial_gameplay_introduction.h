#pragma once

#include "engine/core/tween.h"
#include "ui/framework/view_controller.h"

namespace presentation {

class GameplayScoreChangeView;

// Who plays whom, before a guided match.
class TutorialGameplayIntroductionView : public ui::CanvasView {
 public:
  static TutorialGameplayIntroductionView& Create();
  void Setup(const std::string& playerName, const std::string& opponentName, float intermissionDuration,
             std::function<void()> animationFinished);
  void Show();
  void Stop();

 private:
  core::Ref<GameplayScoreChangeView> _scoreChangeView;
};

class TutorialGameplayIntroductionViewController final
    : public ui::ViewControllerImplementation<TutorialGameplayIntroductionView> {
 public:
  TutorialGameplayIntroductionViewController(const std::string& playerName, const std::string& opponentName,
                                             float intermissionDuration);
  void Ready(std::function<void()> callback);  // once it has been shown, or now
  void Destroy() override;

 protected:
  void Present() override { TView().Show(); }

 private:
  void CheckFinished();

  std::function<void()> _callback;
  bool _finished = false;
};

}  // namespace presentation
