/*
 * Turns each frame's touches and wheel turns into calls on the handlers of the widgets they reach.
 * Update() runs as a frame step and takes every touch through Begin(), Move() and End(), which
 * share a list of presses keyed by touch id; a press either stays one and may click, or becomes a
 * drag and then cannot. FindAt() decides which graphic lies in front, and Nearest() climbs from
 * there to the object that handles the touch. Handlers may change the list while they run, so the
 * code copies what it needs before a call and looks the press up again afterwards.
 */
#include "engine/ui/pointers.h"

#include "engine/core/frame.h"
#include "engine/core/guard.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"

namespace ui {

using core::SceneObject;
using core::Vector2;

namespace {

struct Press {
  Pointer pointer;
  core::Ref<SceneObject> pressed;  // receives the press, until it becomes a drag
  core::Ref<SceneObject> touched;  // the widget under the pointer when the press began
  core::Ref<SceneObject> dragged;
  bool isOver = true;  // the pointer is still over `pressed`
};

// Never freed, so the list outlives other static objects when the program exits.
std::vector<Press>& Presses() {
  static auto* presses = new std::vector<Press>;
  return *presses;
}
// A count rather than a flag, because blocks may overlap: with two of them, touches return only
// when both have finished.
int blocks = 0;

// Finds graphics at a place, from front to back. Without `all`, stops at the first one.
bool FindAt(core::Transform& transform, Vector2 place, std::vector<Graphic*>* all, Graphic*& first,
            bool isTop) {
  const SceneObject& object = transform.GetObject();
  // An inactive or leaving object hides everything below it too.
  if (!object.IsActive() || object.IsLeaving()) return false;
  const RectTransform* rect = RectTransform::Of(&transform);
  if (rect) {
    // A canvas inside another is skipped here, as the callers start a search of their own at each
    // canvas in their list.
    if (rect->HasCanvas() && !isTop) return false;
    // An enclosure that refuses the place cuts off this rectangle's own graphics and all its
    // children.
    for (const Enclosure* enclosure : rect->Enclosures())
      if (enclosure->IsRunning() && !enclosure->AdmitsTouch(place)) return false;
  }
  // Children lie in front of their parent's graphics and later siblings in front of earlier ones,
  // hence children first and both loops backwards.
  const core::Siblings& children = transform.Children();
  for (size_t i = children.Count(); i-- > 0;)
    if (FindAt(children[i], place, all, first, false)) return true;
  if (!rect) return false;
  for (size_t i = rect->Graphics().size(); i-- > 0;) {
    Graphic* graphic = rect->Graphics()[i];
    if (!graphic->takesTouches || !graphic->IsRunning()) continue;
    // Such a matrix has no inverse, so no local point could be worked out.
    if (transform.LocalToWorld().Determinant() == 0) continue;  // scaled to nothing
    const core::Vector3 local = transform.ToLocal({place.x, place.y, 0});
    if (!graphic->Covers({local.x, local.y})) continue;
    if (!first) first = graphic;
    // True ends the whole recursion. With `all` the result stays false, which keeps the search
    // going through everything.
    if (!all) return true;
    all->push_back(graphic);
  }
  return false;
}

// Calls all handlers of one kind on an object. The first one may already destroy the object.
template <class Handler, class F>
bool Tell(const core::Ref<SceneObject>& ref, F&& call) {
  bool found = false;
  const SceneObject* object = ref.Get();
  for (size_t i = 0; object && i < object->Behaviours().size(); ++i) {
    core::Behaviour& behaviour = *object->Behaviours()[i];
    if (!behaviour.IsRunning()) continue;
    if (auto* handler = dynamic_cast<Handler*>(&behaviour)) {
      found = true;
      core::Guarded("touch", [&] { call(*handler); });
    }
  }
  return found;
}

// Climbs from `from` itself to the root and returns the first object with a running handler that
// passes `isMeant`. The test may act as well as ask: TurnWheel() passes OnWheel() itself.
template <class Handler, class F>
SceneObject* Nearest(const SceneObject* from, F&& isMeant) {
  for (core::Transform* above = from ? &from->GetTransform() : nullptr; above; above = above->Parent())
    for (const auto& behaviour : above->GetObject().Behaviours())
      if (behaviour->IsRunning())
        if (auto* handler = dynamic_cast<Handler*>(behaviour.get()); handler && isMeant(*handler))
          return &above->GetObject();
  return nullptr;
}

// Searches for the front graphic anew, so a widget that has appeared in front of the pressed one
// also counts as having left it.
bool IsOver(const Press& press) {
  const Graphic* graphic = Pointers::At(press.pointer.place);
  const SceneObject* pressed = press.pressed.Get();
  return graphic && pressed && graphic->GetTransform().IsChildOf(pressed->GetTransform());
}

// Handlers may block the pointers or unload scenes, which changes the list: copy a press before calling them.
Press* Find(int id) {
  // The pointer holds only until the list next grows or shrinks. Null means that the press was
  // never recorded, has ended or was cancelled by Block().
  const auto found = std::ranges::find(Presses(), id, [](const Press& press) { return press.pointer.id; });
  return found == Presses().end() ? nullptr : &*found;
}

void Begin(const input::Touch& touch) {
  // The end of an earlier touch may never have been reported.
  std::erase_if(Presses(), [&](const Press& old) { return old.pointer.id == touch.id; });
  Press press;
  press.pointer.id = touch.id;
  press.pointer.place = press.pointer.pressedAt = Pointers::ToWorld(touch.position);
  press.pointer.pressedTime = core::Time::UnscaledNow();
  const Pointer pointer = press.pointer;
  // Listeners hear of the press even while touches are blocked. The test comes after them because
  // a listener may itself call Block().
  Pointers::Pressed(pointer);
  if (Pointers::IsBlocked()) return;
  const Graphic* graphic = Pointers::At(pointer.place);
  SceneObject* const touched = graphic ? &graphic->GetObject() : nullptr;
  press.touched = touched;
  press.pressed = Nearest<PressHandler>(touched, [](const PressHandler&) { return true; });
  // Recorded even if nothing was hit, and before any handler runs, so that a handler calling
  // Block() finds this press in the list and cancels it.
  Presses().push_back(press);
  // Every drag handler on the way up is told, though at most one of them will get the drag.
  for (core::Transform* above = touched ? &touched->GetTransform() : nullptr; above; above = above->Parent())
    Tell<DragHandler>(&above->GetObject(), [&](DragHandler& handler) { handler.OnTouched(pointer); });
  Tell<PressHandler>(press.pressed, [&](PressHandler& handler) { handler.OnPress(pointer); });
}

float DragThreshold() {
  const float pixels = Pointers::DragThresholdInPixels;
  // Subtracting two converted points cancels the shift of the origin. With 1000 pixels across 500
  // units, 10 pixels give -245 - (-250) = 5 units.
  return pixels > 0 ? (Pointers::ToWorld({pixels, 0}) - Pointers::ToWorld({})).x : Pointers::DragThreshold;
}

// Needs a recorded press, since the result of Find() is used untested.
void BeginDrag(int id) {
  Press* press = Find(id);
  const Vector2 way = press->pointer.place - press->pointer.pressedAt;
  // Measured from where the press began, not from the last move: three steps of 10 units to the
  // right pass a threshold of 24 at the third.
  if (press->pointer.isDragging || way.Magnitude() < DragThreshold()) return;
  SceneObject* target = Nearest<DragHandler>(
      press->touched.Get(), [&](const DragHandler& handler) { return handler.AcceptsDrag(way); });
  if (!target) target = Nearest<DragHandler>(press->touched.Get(), [](const DragHandler&) { return true; });
  // Without a drag handler it stays a press however far it moves, and can still click.
  if (!target) return;
  press->pointer.isDragging = true;
  press->dragged = target;
  const Pointer pointer = press->pointer;
  // Emptying `pressed` keeps End() from sending a second release or a click after the drag.
  const auto pressed = std::exchange(press->pressed, nullptr), dragged = press->dragged;
  Tell<PressHandler>(pressed, [&](PressHandler& handler) { handler.OnRelease(pointer); });
  Tell<DragHandler>(dragged, [&](DragHandler& handler) { handler.OnDragBegin(pointer); });
}

void Move(const input::Touch& touch) {
  Press* press = Find(touch.id);
  const Vector2 place = Pointers::ToWorld(touch.position);
  press->pointer.delta = place - press->pointer.place;
  press->pointer.place = place;
  BeginDrag(touch.id);
  // BeginDrag() calls handlers, which may have removed this press or moved the list's memory, so
  // the old pointer must not be used.
  press = Find(touch.id);
  if (!press) return;
  const Pointer pointer = press->pointer;
  if (pointer.isDragging) {
    const auto dragged = press->dragged;
    Tell<DragHandler>(dragged, [&](DragHandler& handler) { handler.OnDrag(pointer); });
  } else if (press->pressed) {
    const bool isOver = IsOver(*press);
    // Only changes are reported. `isOver` starts as true, so the first report can only be that the
    // pointer left.
    if (std::exchange(press->isOver, isOver) == isOver) return;
    const auto pressed = press->pressed;
    Tell<PressHandler>(pressed, [&](PressHandler& handler) {
      isOver ? handler.OnReturn(pointer) : handler.OnLeave(pointer);
    });
  }
}

void End(int id, bool isCancelled) {
  const Press press = *Find(id);
  // Decided before any handler runs, as a handler may alter what lies under the pointer. After a
  // drag `pressed` is null, so this is false.
  const bool clicks = !isCancelled && IsOver(press);
  // Removed before the handlers are told, so that one calling Block() does not end the same press
  // again.
  std::erase_if(Presses(), [&](const Press& other) { return other.pointer.id == id; });
  Tell<DragHandler>(press.dragged, [&](DragHandler& handler) { handler.OnDragEnd(press.pointer); });
  Tell<PressHandler>(press.pressed, [&](PressHandler& handler) { handler.OnRelease(press.pointer); });
  if (clicks)
    Tell<PressHandler>(press.pressed, [&](PressHandler& handler) { handler.OnClick(press.pointer); });
}

// In a wide window, much of the width lies beside the page. There the wheel scrolls what is at the same height
// in the window's middle.
void TurnWheel() {
  const Vector2 notches = input::Input::Wheel();
  if (notches.SqrMagnitude() == 0 || Pointers::IsBlocked()) return;
  const Vector2 pointer = Pointers::ToWorld(input::Input::WheelPosition());
  // The world's origin is the middle of the screen, so x = 0 is the window's middle.
  for (const Vector2 place : {pointer, Vector2{0, pointer.y}}) {
    const Graphic* graphic = Pointers::At(place);
    // OnWheel() serves as the test: handlers are asked from the inside out until one returns true.
    if (Nearest<DragHandler>(graphic ? &graphic->GetObject() : nullptr,
                             [&](DragHandler& handler) { return handler.OnWheel(notches); }))
      return;
  }
}

void Update() {
  for (size_t i = 0; i < input::Input::Touches().size(); ++i) {
    const input::Touch touch = input::Input::Touches()[i];
    if (touch.phase == input::TouchPhase::Began) Begin(touch);
    if (!Find(touch.id)) continue;  // the touch began while touches were blocked
    // The move comes before the end, so that a lift is judged at its last place. Its handlers may
    // cancel the press, hence the second Find().
    if (touch.delta.SqrMagnitude() > 0) Move(touch);
    if (touch.IsOver() && Find(touch.id)) End(touch.id, touch.phase == input::TouchPhase::Cancelled);
  }
  TurnWheel();
}

}  // namespace

Graphic* Pointers::At(Vector2 place) {
  Graphic* first = nullptr;
  for (const Canvas* canvas : Canvas::FrontToBack())
    if (FindAt(canvas->GetTransform(), canvas->FromWorld(place), nullptr, first, true)) break;
  return first;
}

void Pointers::AllAt(Vector2 place, std::vector<Graphic*>& found) {
  found.clear();
  Graphic* first = nullptr;
  for (const Canvas* canvas : Canvas::FrontToBack())
    FindAt(canvas->GetTransform(), canvas->FromWorld(place), &found, first, true);
}

core::Completion Pointers::Block() {
  // Raised before the presses are cancelled, so handlers already see the pointers as blocked. Each
  // End() removes the front press, and the loop reads the list afresh because handlers can shorten
  // it too.
  ++blocks;
  while (!Presses().empty()) End(Presses().front().pointer.id, true);
  return core::Completion([] { --blocks; });
}

bool Pointers::IsBlocked() { return blocks > 0; }

// With a screen of 1000 x 500 pixels and 500 x 250 units, pixel {750, 125} becomes {125, -62.5};
// ToPixels() turns that back.
Vector2 Pointers::ToWorld(Vector2 pixels) {
  const Vector2 all = input::Input::ScreenSize(), size = Canvas::ScreenSize();
  return {(pixels.x / all.x - 0.5f) * size.x, (pixels.y / all.y - 0.5f) * size.y};
}

Vector2 Pointers::ToPixels(Vector2 place) {
  const Vector2 all = input::Input::ScreenSize(), size = Canvas::ScreenSize();
  return {(place.x / size.x + 0.5f) * all.x, (place.y / size.y + 0.5f) * all.y};
}

void Pointers::Start() {
  input::Input::Start();
  // Static, so the step is added once however many canvases call this.
  static const core::Connection step = core::Frame::Add(core::Phase::Input, "widgets' touches", Update);
}

}  // namespace ui
