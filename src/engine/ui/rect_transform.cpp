/*
 * Works out where rectangles lie and how large they are, either from anchors, offset and size
 * delta or from a slot that a layout hands them. Place() turns these into a local position and
 * `_room`, the rectangle in its own coordinates, and passes changes on to the children. Layouts
 * run late: ContentChanged() marks those affected on the way up and queues the highest, and
 * UpdateLayouts() arranges the queue from there downwards once somebody asks for Rect(). Code in
 * here reads `_room` directly where it must not set that off.
 */
#include "engine/ui/rect_transform.h"

#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace ui {

using core::Vector2;

namespace {

// Rectangles whose layouts have work to do. The list keeps its memory, so a settled screen allocates nothing.
std::vector<core::Ref<RectTransform>>& Queued() {
  static auto* queued = new std::vector<core::Ref<RectTransform>>;
  return *queued;
}
// While set, Rect() called from inside a layout returns the current `_room` instead of starting a
// second run.
bool isSettling = false;

// Flips across x = 0: a rectangle from 10 to 40 comes to lie from -40 to -10.
core::Rect Mirrored(const core::Rect& rect) { return {-rect.XMax(), rect.y, rect.width, rect.height}; }

bool Differ(Vector2 a, Vector2 b) { return a.x != b.x || a.y != b.y; }  // == allows for rounding

// A negative hint leaves the content's value alone. The order matters, as later hints win: content
// of least 50 and preferred 80 with hints least 100 and most 60 first becomes 100 and 100, then 60
// and 60.
LayoutSize Hinted(LayoutSize extent, const SizeHints& hints, float Vector2::*axis) {
  if (const float preferred = hints.preferred.*axis; preferred >= 0) {
    extent.preferred = preferred;
    extent.least = std::min(extent.least, preferred);
  }
  if (const float least = hints.least.*axis; least >= 0) {
    extent.least = least;
    extent.preferred = std::max(extent.preferred, least);
  }
  if (const float flexible = hints.flexible.*axis; flexible >= 0) extent.flexible = flexible;
  if (const float most = hints.most.*axis; most >= 0) {
    extent.least = std::min(extent.least, most);
    extent.preferred = std::min(extent.preferred, most);
  }
  return extent;
}

}  // namespace

RectTransform& RectTransform::Create(std::string name, core::Transform* parent) {
  auto& object = core::SceneObject::Create<RectTransform>(std::move(name), parent);
  return static_cast<RectTransform&>(object.GetTransform());
}

RectTransform* RectTransform::Of(core::Transform* transform) {
  // Compares the exact type, so a class derived from RectTransform would give null.
  return transform && typeid(*transform) == typeid(RectTransform) ? static_cast<RectTransform*>(transform)
                                                                  : nullptr;
}

// The slot, the parent entered, the queue flag and the lists of behaviours are not copied, as they
// belong to the original's surroundings. A copied queue flag would keep the copy out of the queue.
RectTransform::RectTransform(const RectTransform& other)
    : core::Transform(other),
      _anchorMin(other._anchorMin),
      _anchorMax(other._anchorMax),
      _pivot(other._pivot),
      _offset(other._offset),
      _sizeDelta(other._sizeDelta),
      _hints(other._hints),
      _fitsWidth(other._fitsWidth),
      _fitsHeight(other._fitsHeight),
      _room(other._room),
      _isMirrored(other._isMirrored),
      _choosesSide(other._choosesSide),
      _countsFromRight(other._countsFromRight) {}

// Position. Rectangles that count from the right are placed as if they stood in a mirror, whose axis runs
// through their parent's pivot.

core::Rect RectTransform::RoomForChildren() const { return _isMirrored ? Mirrored(_room) : _room; }

Vector2 RectTransform::PlaceInParent() const {
  const core::Vector3& place = LocalPosition();
  return {_countsFromRight ? -place.x : place.x, place.y};
}

void RectTransform::SetMirrored(bool mirrored) {
  // From now on a change of the parent's side no longer turns this rectangle's contents.
  _choosesSide = true;
  MirrorContents(mirrored);
}

void RectTransform::MirrorContents(bool mirrored) {
  if (std::exchange(_isMirrored, mirrored) == mirrored) return;
  // Children that have not entered yet are left out; Enter() reads the side for them.
  for (core::Transform& child : Children())
    if (RectTransform* rect = Of(&child); rect && rect->_enteredIn == this) {
      rect->_countsFromRight = mirrored;
      // A child that chose its own side still moves to the other side of this rectangle, but its
      // contents keep their direction.
      if (!rect->_choosesSide) rect->MirrorContents(mirrored);
      rect->Place();
    }
}

Vector2 RectTransform::AnchorPoint() const {
  const RectTransform* above = Above();
  if (!above) return {};
  // The pivot picks the point between the anchors: anchors at 0.25 and 0.75 with pivot 0 give
  // 0.25, which is x = -50 in a room from -100 to 100. Mirrored parents are unmirrored first, so
  // anchors keep their meaning and Place() flips the result.
  const Vector2 between = _anchorMin + Scale(_anchorMax - _anchorMin, _pivot);
  return above->RoomForChildren().Min() + Scale(between, above->_room.Size());
}

void RectTransform::Place() {
  Vector2 size = _sizeDelta;
  if (_slot) {
    size = _slot->Size();
    _base = _slot->Min() + Scale(_pivot, size);
  } else {
    // The delta is added to the span of the anchors: -20 between anchors 0 and 1 of a parent 200
    // wide gives 180.
    if (const RectTransform* above = Above()) size += Scale(_anchorMax - _anchorMin, above->_room.Size());
    _base = AnchorPoint();
  }
  Vector2 place = _base + _offset;
  if (_countsFromRight) place.x = -place.x;
  // The pivot is the origin of the room: a width of 100 with pivot 0.25 runs from -25 to 75, or
  // from -75 to 25 when mirrored.
  const Vector2 least = -Scale(_pivot, size);
  core::Rect room{least.x, least.y, size.x, size.y};
  if (_countsFromRight) room = Mirrored(room);
  // A new pivot shifts the room without resizing it, and children must follow since their anchors
  // count from its corner.
  const bool resized = Differ(size, _room.Size()), shifted = resized || Differ(room.Min(), _room.Min());
  _room = room;
  if (Differ({LocalPosition().x, LocalPosition().y}, place)) {
    // Without the flag, OnPlaceChanged() would take this for a position set from outside.
    _isPlacing = true;
    SetLocalPosition({place.x, place.y, LocalPosition().z});
    _isPlacing = false;
  }
  // A mere move ends here, because children are placed relative to this rectangle.
  if (!shifted) return;
  // The height wanted depends on the width, so a new size may call for another fit.
  if (_layout || _fitsHeight) Queue();
  PlaceChildren();
  if (resized) Resized();
}

void RectTransform::PlaceChildren() {
  for (core::Transform& child : Children())
    if (RectTransform* rect = Of(&child); rect && !rect->_slot) rect->Place();
}

void RectTransform::Enter(bool keepsPlace) {
  _enteredIn = Parent();
  // A slot given under the former parent means nothing here.
  _slot.reset();
  const bool mirrored = Above() && Above()->_isMirrored;
  const bool changesSide = std::exchange(_countsFromRight, mirrored) != mirrored;
  if (!_choosesSide) MirrorContents(mirrored);
  if (IsLaidOut()) {  // the layout's slot will place it
    _offset = {};
    // In a layout the size delta is the size asked for when neither layout nor graphic names one.
    _sizeDelta = _room.Size();
  } else if (keepsPlace) {
    const RectTransform* above = Above();
    // Solves Place() backwards so that nothing moves: a width of 100 between anchors spanning 300
    // needs a delta of -200.
    _sizeDelta = _room.Size();
    if (above) _sizeDelta -= Scale(_anchorMax - _anchorMin, above->_room.Size());
    _base = AnchorPoint();
    _offset = PlaceInParent() - _base;
    if (changesSide) Place();
  } else {
    Place();
  }
}

// Keeps the offset in step with a position that was set. In a layout, only once the rectangle has a slot.
void RectTransform::OnPlaceChanged() {
  if (_isPlacing) return;
  if (_enteredIn != Parent()) return Enter(true);
  // The offset also outlasts new slots: an item moved 10 units off its slot stays 10 units off
  // wherever the slot goes.
  if (_slot || !IsLaidOut()) _offset = PlaceInParent() - _base;
}

void RectTransform::OnChildrenChanged() {
  for (core::Transform& child : Children())
    if (RectTransform* rect = Of(&child); rect && rect->_enteredIn != this) rect->Enter(false);
  if (RunningLayout()) ContentChanged();
}

void RectTransform::OnBehavioursChanged() {
  // These lists hold plain pointers and must be rebuilt whenever behaviours come or go.
  _graphics.clear();
  _enclosures.clear();
  _hasCanvas = false;
  Layout* layout = nullptr;
  for (const auto& behaviour : GetObject().Behaviours()) {
    if (auto* graphic = dynamic_cast<Graphic*>(behaviour.get())) _graphics.push_back(graphic);
    if (auto* enclosure = dynamic_cast<Enclosure*>(behaviour.get())) _enclosures.push_back(enclosure);
    if (dynamic_cast<Canvas*>(behaviour.get())) _hasCanvas = true;
    // The first layout counts, even if it is disabled.
    if (!layout) layout = dynamic_cast<Layout*>(behaviour.get());
  }
  if (std::exchange(_layout, layout) != layout)
    LayoutSwitched();
  else
    ContentChanged();
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
  _anchorMin = min;
  _anchorMax = max;
  Place();
}
void RectTransform::SetPivot(Vector2 pivot) {
  _pivot = pivot;
  Place();
}
void RectTransform::MovePivot(Vector2 pivot) {
  Vector2 way = core::Scale(pivot - _pivot, Size());
  if (_countsFromRight) way.x = -way.x;
  // Kept from before SetPivot(), which may move the rectangle as the anchor point depends on the
  // pivot. Going from pivot 0 to 1 at a width of 100 then moves the position by 100 along the
  // turned and scaled x axis, and the rectangle stays where it was.
  const core::Vector3 place = LocalPosition();
  SetPivot(pivot);
  SetLocalPosition(place + LocalRotation() * core::Scale(LocalScale(), {way.x, way.y, 0}));
}
void RectTransform::SetOffset(Vector2 offset) {
  _offset = offset;
  Place();
}
void RectTransform::SetSizeDelta(Vector2 size) {
  if (!Differ(size, _sizeDelta)) return;
  _sizeDelta = size;
  Place();
  if (IsLaidOut()) ContentChanged();
}
void RectTransform::SetSize(Vector2 size) {
  // Outside a layout only the difference goes into the delta: from 180 to 150 turns -20 into -50.
  SetSizeDelta(IsLaidOut() ? size : _sizeDelta + size - _room.Size());
}
void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
  // Corners are measured from the anchors' corners. Filling with 10 left and 20 right gives min
  // 10, max -20, delta -30 and, at pivot 0.5, offset -5.
  _offset = min + Scale(_pivot, max - min);
  SetSizeDelta(max - min);
  // SetSizeDelta() returns early if the size is the same, and the new offset would then not be
  // applied.
  Place();
}
void RectTransform::Fill(float left, float bottom, float right, float top) {
  _anchorMin = {0, 0};
  _anchorMax = {1, 1};
  SetOffsets({left, bottom}, {-right, -top});
}
void RectTransform::SetSlot(const core::Rect& inParent) {
  _slot = inParent;
  Place();
  // ContentChanged() queued only the highest layout, so the stale ones below get their turn here,
  // even if their slot is unchanged.
  if (_isStale) Queue();
}

// Size

Vector2 RectTransform::Size() const { return Rect().Size(); }

core::Rect RectTransform::Rect() const {
  if (!Queued().empty()) UpdateLayouts();
  return _room;
}

core::Rect RectTransform::WorldRect() const {
  const core::Rect rect = Rect();
  const core::Matrix4x4& place = LocalToWorld();
  const core::Vector3 middle = place.MultiplyPoint3x4({rect.Center().x, rect.Center().y, 0});
  const core::Vector3 right = place.MultiplyVector({rect.width / 2, 0, 0});
  const core::Vector3 up = place.MultiplyVector({0, rect.height / 2, 0});
  // The upright box around a turned rectangle: 100 x 40 turned by 90 degrees has half extents 20
  // and 50, so it becomes 40 x 100.
  const Vector2 half{std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)};
  return {middle.x - half.x, middle.y - half.y, 2 * half.x, 2 * half.y};
}

LayoutSize RectTransform::WidthWanted() const {
  if (!_knowsWidthWanted) {
    std::optional<LayoutSize> content;
    // A running layout answers first, then the first enabled graphic with an answer, and at last
    // the size delta. The result is kept until ContentChanged().
    if (const Layout* layout = RunningLayout()) content = layout->WidthWanted(*this);
    for (const Graphic* graphic : _graphics)
      if (!content && graphic->IsEnabled()) content = graphic->WidthWanted();
    _widthWanted = Hinted(content.value_or(LayoutSize{_sizeDelta.x, _sizeDelta.x}), _hints, &Vector2::x);
    _knowsWidthWanted = true;
  }
  return _widthWanted;
}

LayoutSize RectTransform::HeightWanted(float width) const {
  // Only the answer for the last width is kept; -1 marks it as outdated.
  if (width != _heightWantedFor) {
    std::optional<LayoutSize> content;
    if (const Layout* layout = RunningLayout()) content = layout->HeightWanted(*this, width);
    for (const Graphic* graphic : _graphics)
      if (!content && graphic->IsEnabled()) content = graphic->HeightWanted(width);
    _heightWanted = Hinted(content.value_or(LayoutSize{_sizeDelta.y, _sizeDelta.y}), _hints, &Vector2::y);
    _heightWantedFor = width;
  }
  return _heightWanted;
}

void RectTransform::SetHints(const SizeHints& hints) {
  const bool wasIgnored = std::exchange(_hints, hints).ignored;
  if (wasIgnored != hints.ignored) {
    _slot.reset();
    Place();
    // The parent is told directly, because the climb in ContentChanged() stops at a rectangle that
    // is now ignored.
    if (RectTransform* above = Above()) above->ContentChanged();
  }
  ContentChanged();
}

void RectTransform::FitContent(bool width, bool height) {
  _fitsWidth = width;
  _fitsHeight = height;
  ContentChanged();
}

// Layout

const Layout* RectTransform::RunningLayout() const {
  return _layout && _layout->IsEnabled() ? _layout : nullptr;
}

bool RectTransform::IsLaidOut() const {
  const RectTransform* above = Above();
  return above && !_hints.ignored && above->RunningLayout();
}

void RectTransform::LayoutSwitched() {
  // When no layout runs any more, children give up their slots and return to their anchors.
  if (!RunningLayout())
    for (core::Transform& child : Children())
      if (RectTransform* rect = Of(&child); rect && rect->_slot) {
        rect->_slot.reset();
        rect->Place();
      }
  ContentChanged();
}

// Marks every layout that depends on this rectangle's size, and queues the highest one.
void RectTransform::ContentChanged() {
  RectTransform* highest = nullptr;
  for (RectTransform* rect = this; rect; rect = rect->Above()) {
    rect->_knowsWidthWanted = false;
    rect->_heightWantedFor = -1;
    if (rect->_layout || rect->_fitsWidth || rect->_fitsHeight) {
      rect->_isStale = true;
      highest = rect;
    }
    // A rectangle outside a layout does not affect its parent's size, so the climb ends.
    if (!rect->IsLaidOut()) break;
  }
  if (highest) highest->Queue();
}

void RectTransform::Queue() {
  _isStale = true;
  if (!std::exchange(_isQueued, true)) Queued().push_back(this);
}

void RectTransform::UpdateLayouts() {
  if (isSettling) return;
  isSettling = true;
  struct Done {
    // Runs on every way out. Rectangles left over after a break must lose their flag, or they
    // could never be queued again.
    ~Done() {
      for (const auto& rect : Queued())
        if (rect) rect->_isQueued = false;
      Queued().clear();
      isSettling = false;
    }
  } done;
  auto& queued = Queued();
  // Counts by index because the list grows, and may move in memory, during the loop.
  for (size_t i = 0; i < queued.size(); ++i) {  // arranging a layout queues those below it
    RectTransform* rect = queued[i].Get();
    if (!rect) continue;
    // Cleared before arranging, so that the rectangle can queue itself again.
    rect->_isQueued = false;
    if (i > 100'000) {
      logging::Error("The layout of {widget} never settles: something changes its size whenever it is placed",
                     {rect->GetObject().name});
      break;
    }
    if (rect->_isStale) rect->Arrange();
  }
}

void RectTransform::Arrange() {
  _isStale = false;
  // A slot overrides fitting, since the layout above then decides the size.
  if (!_slot && (_fitsWidth || _fitsHeight)) {
    Vector2 size = _room.Size();
    if (_fitsWidth) size.x = WidthWanted().preferred;
    // Asks with the new width, on which the height may depend.
    if (_fitsHeight) size.y = HeightWanted(size.x).preferred;
    if (Differ(size, _room.Size())) {
      _sizeDelta += size - _room.Size();
      // This may queue the rectangle once more; the next pass finds the size already right and
      // stops there.
      Place();
    }
  }
  if (const Layout* layout = RunningLayout()) layout->Arrange(*this);
}

}  // namespace ui
