#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {

class Group;
class Text;

// A hand that swipes upwards, until the player does the same. After a while a tap is enough, for players who
// can't swipe.
class SwipeLessonView : public CanvasView, public DragHandler, public PressHandler {
 public:
  static SwipeLessonView& Create();

  core::Event<> Swiped;

  void Setup(const LocalizedString& title, const LocalizedString& text);

  void OnDrag(const Pointer& pointer) override;
  void OnClick(const Pointer& pointer) override;

 private:
  core::Ref<Text> _title, _text;
  core::Ref<Group> _prompt;  // shows once a tap ends the lesson, too
  bool _isTapped = false;
};

class SwipeLessonViewController final : public ViewControllerImplementation<SwipeLessonView> {
 public:
  SwipeLessonViewController(const LocalizedString& title, const LocalizedString& text);

  core::Event<> Learned;  // raised once the lesson is gone

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void Leave();

  bool _isLeaving = false;
};

}  // namespace ui
