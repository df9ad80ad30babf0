/*
 * Lets the match's systems use the general short message through their own small interface, which
 * offers its duration and an early end.
 */
#pragma once

#include "presentation/hud/messages/message_views.h"
#include "ui/kit/short_lived_message_view_controller.h"

namespace presentation {

// The hint of a match, which the match's systems may end early.
class GameplayShortLivedMessageViewController final : public ui::ShortLivedMessageViewController,
                                                      public IGameplayShortLivedMessageViewController {
 public:
  explicit GameplayShortLivedMessageViewController(ui::ShortLivedMessageView& view)
      : ui::ShortLivedMessageViewController(view), _timeToLive(view.GetFadeAnimationTime()) {}

  float AnimationTime() const override { return _timeToLive; }
  void DestroyView() override {
    // The view may already have gone by itself.
    if (_view) _view->DestroyView();
  }

 private:
  // Read once from the view, so AnimationTime still answers after the view is gone.
  const float _timeToLive;
};

}  // namespace presentation
