#pragma once

#include "engine/core/event.h"
#include "engine/core/rect.h"
#include "engine/core/scene_object.h"
#include "engine/ui/layout_size.h"

namespace ui {

class Enclosure;
class Graphic;
class Layout;

// A rectangle on a canvas, in layout units, y up. Its anchors are points of its parent's rectangle, from (0,
// 0) at the lower left to (1, 1); between two different ones it stretches. A layout gives it a slot instead.
//
// Its position is given by its anchors or its slot, plus an offset of its own. Moving it changes only the
// offset, so a new layout never undoes a movement. Layouts work once a frame, before drawing; reading a size
// brings them up to date first.
class RectTransform final : public core::Transform {
 public:
  static RectTransform& Create(std::string name, core::Transform* parent);
  static RectTransform* Of(core::Transform* transform);  // null for other kinds
  RectTransform() = default;

  core::Vector2 AnchorMin() const { return _anchorMin; }
  core::Vector2 AnchorMax() const { return _anchorMax; }
  core::Vector2 Pivot() const { return _pivot; }
  core::Vector2 Offset() const { return _offset; }
  core::Vector2 OffsetMin() const { return _offset - core::Scale(_pivot, _sizeDelta); }
  core::Vector2 OffsetMax() const { return OffsetMin() + _sizeDelta; }

  void SetAnchors(core::Vector2 min, core::Vector2 max);
  void SetPivot(core::Vector2 pivot);
  void MovePivot(core::Vector2 pivot);  // the rectangle stays where it is
  void SetOffset(core::Vector2 offset);
  void SetSizeDelta(core::Vector2 size);  // added to what lies between the anchors
  void SetSize(core::Vector2 size);       // whatever the anchors are; in a layout, the size that it wants
  void SetOffsets(core::Vector2 min, core::Vector2 max);  // of its corners from the anchors
  void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0);  // its parent, minus margins

  const SizeHints& Hints() const { return _hints; }
  void SetHints(const SizeHints& hints);
  // Makes the rectangle as large as its contents ask for, unless a layout decides its size.
  void FitContent(bool width, bool height);

  // For languages written from the right: everything below it counts from there, such as anchors, offsets,
  // pivots, rows and lists. Texts change sides, bars and sliders run from the right. Pictures stay as they
  // are. By default, a rectangle does as its parent.
  void SetMirrored(bool mirrored);
  bool IsMirrored() const { return _isMirrored; }

  core::Vector2 Size() const;
  core::Rect Rect() const;       // local
  core::Rect WorldRect() const;  // its bounding box in the canvases' world

  // For layouts and lists.
  LayoutSize WidthWanted() const;
  LayoutSize HeightWanted(float width) const;
  void SetSlot(const core::Rect& inParent);
  core::Rect RoomForChildren() const;  // Rect() in the coordinates of the children's slots
  // The children that a layout places, in order.
  template <class F>
  void ForEachLaidOut(F&& call) const {
    for (core::Transform& child : Children())
      if (RectTransform* rect = Of(&child); rect && rect->TakesSpace()) call(*rect);
  }
  // Call this when the wanted size may have changed. Moving, scaling, tinting and fading never change it.
  void ContentChanged();

  static void UpdateLayouts();  // called in each frame

  core::Event<> Resized;

  // What draws on its object, and what encloses it and everything below.
  std::span<Graphic* const> Graphics() const { return _graphics; }
  std::span<Enclosure* const> Enclosures() const { return _enclosures; }
  bool HasCanvas() const { return _hasCanvas; }

 private:
  friend class core::SceneObject;
  friend class Layout;
  RectTransform(const RectTransform& other);
  std::unique_ptr<core::Transform> Clone() const override {
    return std::unique_ptr<core::Transform>(new RectTransform(*this));
  }
  void OnPlaceChanged() override;
  void OnChildrenChanged() override;
  void OnBehavioursChanged() override;

  const RectTransform* Above() const { return Of(Parent()); }
  RectTransform* Above() { return Of(Parent()); }
  bool TakesSpace() const {
    return !_hints.ignored && GetObject().IsActiveSelf() && !GetObject().IsLeaving();
  }
  bool IsLaidOut() const;  // by its parent
  const Layout* RunningLayout() const;
  core::Vector2 AnchorPoint() const;  // where the pivot is without an offset, in the parent's space
  void Enter(bool keepsPlace);        // called when it has another parent
  void MirrorContents(bool mirrored);
  core::Vector2 PlaceInParent() const;  // in the coordinates that offsets use
  void Place();
  void PlaceChildren();
  void LayoutSwitched();
  void Queue();
  void Arrange();

  core::Vector2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
  core::Vector2 _offset, _sizeDelta{100, 100};
  SizeHints _hints;
  bool _fitsWidth = false, _fitsHeight = false;

  core::Rect _room{-50, -50, 100, 100};
  core::Vector2 _base;  // its place without the offset
  std::optional<core::Rect> _slot;
  const core::Transform* _enteredIn = nullptr;  // never dereferenced
  bool _isMirrored = false, _choosesSide = false;
  bool _countsFromRight = false;  // because its parent is mirrored
  bool _isPlacing = false;
  bool _isStale = false, _isQueued = false;  // its layout has work to do

  mutable LayoutSize _widthWanted, _heightWanted;
  mutable float _heightWantedFor = -1;
  mutable bool _knowsWidthWanted = false;

  bool _hasCanvas = false;
  Layout* _layout = nullptr;
  std::vector<Graphic*> _graphics;
  std::vector<Enclosure*> _enclosures;
};

}  // namespace ui
