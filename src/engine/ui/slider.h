#pragma once

#include "engine/ui/control.h"

namespace ui {

// A value on a line, from left to right.
class Slider : public Control, public DragHandler {
 public:
  CLONEABLE(Slider)

  core::Ref<RectTransform> filling, handle;  // children: the bar up to the value, the knob on it
  core::Event<float> Changed;

  float Value() const { return _value; }
  void SetValue(float value);
  void SetRange(float least, float most, bool wholeNumbers = false);

  // Vertical drags belong to the list around the slider.
  bool AcceptsDrag(core::Vector2 way) const override { return std::abs(way.x) > std::abs(way.y); }
  void OnClick(const Pointer& pointer) override { Follow(pointer); }
  void OnDragBegin(const Pointer& pointer) override { Follow(pointer); }
  void OnDrag(const Pointer& pointer) override { Follow(pointer); }

 protected:
  void OnEnable() override { Show(); }
  void OnCloned(const core::Copies& copies) override;

 private:
  void Follow(const Pointer& pointer);
  void Show();
  float _least = 0, _most = 1, _value = 0;
  bool _wholeNumbers = false;
};

}  // namespace ui
