#pragma once

#include "engine/core/rect.h"
#include "engine/core/scene_object.h"

namespace ui {

// A rectangle on a canvas, in layout units, y up. Its anchors are points of its parent's rectangle, from (0,
// 0) at the lower left to (1, 1); between two different ones it stretches. What is read is always settled.
class RectTransform : public core::Transform {
 public:
  static RectTransform& Create(std::string name, core::Transform* parent);

  core::Vector2 AnchorMin() const { return _anchorMin; }
  core::Vector2 AnchorMax() const { return _anchorMax; }
  core::Vector2 Pivot() const { return _pivot; }
  core::Vector2 Offset() const { return _offset; }        // of the pivot from its place among the anchors
  core::Vector2 SizeDelta() const { return _sizeDelta; }  // added to what lies between the anchors

  void SetAnchors(core::Vector2 min, core::Vector2 max);
  void SetPivot(core::Vector2 pivot);
  void SetOffset(core::Vector2 offset);
  void SetSizeDelta(core::Vector2 size);
  void SetSize(core::Vector2 size);                                             // whatever the anchors are
  void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0);  // its parent, but for margins

  core::Vector2 Size() const { return _size; }
  core::Rect Rect() const { return {-_size.x * _pivot.x, -_size.y * _pivot.y, _size.x, _size.y}; }  // local

 protected:
  friend class core::SceneObject;
  RectTransform(const RectTransform&) = default;
  std::unique_ptr<core::Transform> Clone() const override {
    return std::unique_ptr<core::Transform>(new RectTransform(*this));
  }
  void OnPlaceChanged() override;
  void OnChildrenChanged() override;

 public:
  RectTransform() = default;

 private:
  core::Vector2 Anchor() const;  // where the pivot stands without an offset, in the parent's space
  const RectTransform* Above() const;
  void Settle();

  core::Vector2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
  core::Vector2 _offset, _sizeDelta{100, 100}, _size{100, 100};
  bool _settling = false;
};

}  // namespace ui
