#pragma once

#include "ui/theme/widgets.h"

namespace ui {

class DateCountdown;
struct LocalizedString;

// An event in the list: its name, how long it goes on, one button, and on the right whatever picture it brings.
class EventCardView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1013, 380};
  static EventCardView& Create(theme::Parent parent, std::string_view nameKey,
                               std::string_view descriptionKey, const theme::Tone& tone);

  core::Event<> Clicked;

  RectTransform& Picture() const { return *_picture; }  // 440 x 364, its lower edge that of the card
  void SetCountdown(bool hasBegun, int64_t seconds);    // to its end, or its beginning: then it has no button
  void SetMessage(const LocalizedString& text);         // in place of the countdown
  void SetLook(const LocalizedString& name, const Fill& ground);  // of this very event

 private:
  core::Ref<RectTransform> _picture, _chip;
  core::Ref<core::SceneObject> _shade, _button;
  core::Ref<DateCountdown> _countdown;
  core::Ref<Text> _staticLabel, _name;
  core::Ref<Image> _ground;
};

}  // namespace ui
