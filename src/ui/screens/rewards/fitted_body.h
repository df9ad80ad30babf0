#pragma once

#include "ui/cards/card_widgets.h"

namespace ui {

// What lies in it is laid out for a room of one size, usually a screen of 1125 x 2436, and as large as the real one
// allows.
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

// A button all over its parent, which nobody sees.
inline Button& CreateTouchButton(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Background", &parent.transform);
  rect.Fill();
  rect.GetObject().Add<TouchArea>();
  return rect.GetObject().Add<Button>();
}

}  // namespace ui
