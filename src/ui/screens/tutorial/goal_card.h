#pragma once

#include "engine/core/event.h"
#include "engine/ui/rect_transform.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {

class Text;

// Shows the goal of a drill. A tap anywhere begins the drill.
class GoalCardView : public CanvasView {
 public:
  static GoalCardView& Create();

  core::Event<> Clicked;

  void Setup(const LocalizedString& goal);
  void Appear();

 private:
  core::Ref<RectTransform> _card;
  core::Ref<Text> _goal;
};

class GoalCardViewController final : public ViewControllerImplementation<GoalCardView> {
 public:
  explicit GoalCardViewController(const LocalizedString& goal);

  core::Event<> Understood;  // raised once the card is gone

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void Leave();

  bool _isLeaving = false;
};

}  // namespace ui
