#include "engine/ui/rect_transform.h"

namespace ui {

using core::Vector2;

RectTransform& RectTransform::Create(std::string name, core::Transform* parent) {
  auto& object = core::SceneObject::Create<RectTransform>(std::move(name), parent);
  return static_cast<RectTransform&>(object.GetTransform());
}

const RectTransform* RectTransform::Above() const { return dynamic_cast<const RectTransform*>(Parent()); }

Vector2 RectTransform::Anchor() const {
  const RectTransform* above = Above();
  if (!above) return {};
  const core::Rect room = above->Rect();
  const Vector2 between = _anchorMin + Scale(_anchorMax - _anchorMin, _pivot);
  return room.Min() + Scale(between, room.Size());
}

void RectTransform::Settle() {
  const RectTransform* above = Above();
  const Vector2 size = (above ? Scale(_anchorMax - _anchorMin, above->Size()) : Vector2::Zero) + _sizeDelta;
  const Vector2 place = Anchor() + _offset;
  const bool resized = size.x != _size.x || size.y != _size.y;
  _size = size;
  if (LocalPosition().x != place.x || LocalPosition().y != place.y) {
    _settling = true;
    SetLocalPosition({place.x, place.y, LocalPosition().z});
    _settling = false;
  }
  if (resized) OnChildrenChanged();
}

void RectTransform::OnChildrenChanged() {
  for (core::Transform& child : Children())
    if (auto* rect = dynamic_cast<RectTransform*>(&child)) rect->Settle();
}

// Somebody moved it by its position: that is an offset too.
void RectTransform::OnPlaceChanged() {
  if (_settling) return;
  _offset = Vector2{LocalPosition().x, LocalPosition().y} - Anchor();
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
  _anchorMin = min;
  _anchorMax = max;
  Settle();
}
void RectTransform::SetPivot(Vector2 pivot) {
  _pivot = pivot;
  Settle();
  OnChildrenChanged();
}
void RectTransform::SetOffset(Vector2 offset) {
  _offset = offset;
  Settle();
}
void RectTransform::SetSizeDelta(Vector2 size) {
  _sizeDelta = size;
  Settle();
}
void RectTransform::SetSize(Vector2 size) { SetSizeDelta(_sizeDelta + size - _size); }

void RectTransform::Fill(float left, float bottom, float right, float top) {
  _anchorMin = {0, 0};
  _anchorMax = {1, 1};
  _sizeDelta = {-left - right, -bottom - top};
  _offset = {left * (1 - _pivot.x) - right * _pivot.x, bottom * (1 - _pivot.y) - top * _pivot.y};
  Settle();
}

}  // namespace ui
