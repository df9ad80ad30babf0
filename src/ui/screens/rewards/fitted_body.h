#pragma once

#include "ui/cards/card_widgets.h"

namespace ui {

// Scales its content to the room available. The content is laid out for a fixed size, usually 1125 x 2436.
class FittedBody : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1125, 2436};

  static RectTransform& Create(theme::Parent parent, core::Vector2 size = Size) {
    RectTransform& room = RectTransform::Create("Room", &parent.transform);
    room.Fill();
    RectTransform& body = RectTransform::Create("Body", &room);
    body.SetSize(size);
    auto& fitted = room.GetObject().Add<FittedBody>();
    fitted._body = &body;
    fitted._size = size;
    fitted.Fit();
    return body;
  }

 protected:
  void Awake() override { theme::RectOf(*this).Resized.Add<&FittedBody::Fit>(this); }

 private:
  void Fit() {
    if (_body) FitBody(*_body, _size, *this);
  }
  core::Ref<RectTransform> _body;
  core::Vector2 _size;
};

// An invisible button that covers its parent.
inline Button& CreateTouchButton(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Background", &parent.transform);
  rect.Fill();
  rect.GetObject().Add<TouchArea>();
  return rect.GetObject().Add<Button>();
}

}  // namespace ui
