#pragma once

#include "ui/theme/widgets.h"

namespace ui {

class DateCountdown;
struct LocalizedString;

// An event in the list: its name, the time left, a button, and the event's own picture on the right.
class EventCardView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1013, 380};
  static EventCardView& Create(theme::Parent parent, std::string_view nameKey,
                               std::string_view descriptionKey, const theme::Tone& tone);

  core::Event<> Clicked;

  RectTransform& Picture() const { return *_picture; }  // 440 x 364, at the card's lower edge
  void SetCountdown(bool hasBegun, int64_t seconds);    // to the start (no button yet) or to the end
  void SetMessage(const LocalizedString& text);         // in place of the countdown
  void SetLook(const LocalizedString& name, const Fill& ground);  // specific to this event

 private:
  core::Ref<RectTransform> _picture, _chip;
  core::Ref<core::SceneObject> _shade, _button;
  core::Ref<DateCountdown> _countdown;
  core::Ref<Text> _staticLabel, _name;
  core::Ref<Image> _ground;
};

}  // namespace ui
