#include "engine/ui/slider.h"

namespace ui {

void Slider::SetValue(float value) {
  if (_wholeNumbers) value = std::round(value);
  value = core::Clamp(value, _least, _most);
  if (value == _value) return;
  _value = value;
  Show();
  Changed(value);
}

void Slider::SetRange(float least, float most, bool wholeNumbers) {
  _least = least;
  _most = most;
  _wholeNumbers = wholeNumbers;
  SetValue(_value);
  Show();
}

void Slider::Follow(const Pointer& pointer) {
  if (!IsInteractable()) return;
  const RectTransform& self = *RectTransform::Of(&GetTransform());
  const core::Rect rect = self.Rect();
  const float x = GetTransform().ToLocal({pointer.place.x, pointer.place.y, 0}).x;
  const float way = self.IsMirrored() ? rect.XMax() - x : x - rect.x;
  SetValue(core::Lerp(_least, _most, way / std::max(1.f, rect.width)));
}

void Slider::Show() {
  const float share = core::InverseLerp(_least, _most, _value);
  if (filling) filling->SetAnchors({0, 0}, {share, 1});
  if (handle) handle->SetAnchors({share, 0.5f}, {share, 0.5f});
}

void Slider::OnCloned(const core::Copies& copies) {
  copies.Follow(filling);
  copies.Follow(handle);
}

}  // namespace ui
