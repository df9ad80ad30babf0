/*
 * Operates the user interface from code, as a player would. Widgets are found by paths of names;
 * touches, keys and text are reported to Input, and frames are stepped so that the program reacts
 * to them. Before a touch, `Reach` scrolls the widget into view and checks that a touch there
 * would really arrive at it. What can't be done throws InvalidOperation with the path and the
 * reason.
 */
#include "engine/ui/driver.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/error.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/input_field.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/text.h"

namespace ui {

using core::SceneObject;
using core::Vector2;
using input::Input;
using input::TouchPhase;

namespace {

// Accepts a plain name or one with an index, such as "Row[1]". In a list cell the index means the
// row of data; elsewhere it counts siblings of the same name from 0, so among Row, Icon, Row it
// means the third child. An object whose whole name is "Row[1]" matches first.
bool IsNamed(const SceneObject& object, std::string_view name) {
  if (object.name == name) return true;
  const size_t bracket = name.rfind('[');
  if (bracket == std::string_view::npos || name.back() != ']' || object.name != name.substr(0, bracket))
    return false;
  // Stays -1 if there is no number between the brackets, and then no sibling matches.
  int index = -1;
  std::from_chars(name.data() + bracket + 1, name.data() + name.size() - 1, index);
  if (const auto* cell = object.Get<ListCell>()) return cell->DataIndex() == index;
  const core::Transform* parent = object.GetTransform().Parent();
  if (!parent) return index == 0;
  for (const core::Transform& sibling : parent->Children())
    if (sibling.GetObject().name == object.name && index-- == 0) return &sibling == &object.GetTransform();
  return false;
}

// The path's last name is the object's own. The others must be found above it, in that order.
bool Matches(const SceneObject& object, std::string_view path) {
  // Names between those in the path may be left out: "Shop/Buy" finds Buy in Shop/Panel/Buy. Only
  // the first step, at the object itself, has to match at once.
  const core::Transform* above = &object.GetTransform();
  bool isOwn = true;
  while (above) {
    const size_t slash = path.rfind('/');
    const std::string_view name = slash == std::string_view::npos ? path : path.substr(slash + 1);
    if (IsNamed(above->GetObject(), name)) {
      if (slash == std::string_view::npos) return true;
      path = path.substr(0, slash);
    } else if (isOwn) {
      return false;
    }
    isOwn = false;
    above = above->Parent();
  }
  return false;
}

void Collect(core::Transform& transform, std::string_view path, bool hiddenToo,
             std::vector<SceneObject*>& found) {
  SceneObject& object = transform.GetObject();
  // A hidden object ends the search for everything below it too, unless hidden ones are wanted.
  if (object.IsLeaving() || (!hiddenToo && !object.IsActive())) return;
  if (Matches(object, path)) found.push_back(&object);
  for (core::Transform& child : transform.Children()) Collect(child, path, hiddenToo, found);
}

std::vector<SceneObject*> FindAll(std::string_view path, bool hiddenToo = false) {
  std::vector<SceneObject*> found;
  for (const auto* scene : core::Scene::All())
    for (core::Transform& root : scene->Roots())
      if (RectTransform::Of(&root)) Collect(root, path, hiddenToo, found);
  return found;
}

// The object whose behaviour would answer a press on this one: itself or the nearest one above.
// Null if there is none.
const SceneObject* PressedBy(const SceneObject& object) {
  const auto* handler = object.GetInParents<PressHandler>();
  const auto* behaviour = dynamic_cast<const core::Behaviour*>(handler);
  return behaviour ? &behaviour->GetObject() : nullptr;
}

}  // namespace

Driver::Driver() { Input::Reset(); }

std::string Driver::PathOf(const SceneObject& object) {
  const core::Transform* parent = object.GetTransform().Parent();
  return (parent ? PathOf(parent->GetObject()) + "/" : "") + object.name;
}

void Driver::Fail(std::string_view path, std::string_view why) {
  throw core::InvalidOperation(std::string(path) + " " + std::string(why));
}

RectTransform& Driver::Find(std::string_view path) const {
  const std::vector<SceneObject*> found = FindAll(path);
  // A path must mean one object. Taking the first of several would depend on their order in the
  // scene.
  if (found.size() > 1)
    Fail(path, "may be " + PathOf(*found[0]) + " or " + PathOf(*found[1]) + ": say more of the path");
  if (found.empty()) {
    // Searches again with hidden objects, only to give a better reason for the failure.
    const std::vector<SceneObject*> hidden = FindAll(path, true);
    if (hidden.empty()) Fail(path, "doesn't exist");
    // The object may be hidden by something above it, so this climbs to the nearest one that is
    // itself switched off. There must be one, or the first search would have found the object.
    const SceneObject* off = hidden.front();
    while (off->IsActiveSelf()) off = &off->GetTransform().Parent()->GetObject();
    Fail(path, "is hidden: " + PathOf(*off) + " is switched off");
  }
  if (RectTransform* rect = RectTransform::Of(&found.front()->GetTransform())) return *rect;
  Fail(path, "has no rectangle");
}

// Unlike Find, this allows several matches; one that can be seen is enough. Alphas of the groups
// around it multiply, so a single group at 0 hides it. The nearest canvas above must be running as
// well.
bool Driver::Shown(std::string_view path) const {
  for (const SceneObject* object : FindAll(path)) {
    float alpha = 1;
    const Canvas* canvas = nullptr;
    for (core::Transform* above = &object->GetTransform(); above; above = above->Parent()) {
      if (!canvas) canvas = above->GetObject().Get<Canvas>();
      if (const auto* group = above->GetObject().Get<Group>(); group && group->IsRunning())
        alpha *= group->alpha;
    }
    if (canvas && canvas->IsRunning() && alpha > 0) return true;
  }
  return false;
}

std::string Driver::Read(std::string_view path) const {
  const SceneObject& object = Find(path).GetObject();
  // Asked before any text below the object, so that a field answers with its value.
  if (const auto* field = object.Get<InputField>()) return field->Value();
  const Text* text = object.GetInChildren<Text>();
  if (!text) Fail(path, "holds no text");
  return text->GetText();
}

Vector2 Driver::Reach(std::string_view path) const {
  // The result isn't needed: if touches are still blocked, the check further down fails with that
  // reason.
  StepUntil([] { return !Pointers::IsBlocked(); }, 1);
  return Reach(path, Find(path));
}
Vector2 Driver::Reach(RectTransform& widget) const { return Reach(PathOf(widget.GetObject()), widget); }

Vector2 Driver::Reach(std::string_view path, RectTransform& rect) const {
  // With nested scroll views, the innermost scrolls first.
  for (core::Transform* above = rect.Parent(); above; above = above->Parent())
    if (auto* scroll = above->GetObject().Get<ScrollView>()) scroll->Show(rect);

  // Touches go to the middle of the part that is visible.
  const Vector2 screen = Canvas::ScreenSize();
  core::Rect room = rect.WorldRect();
  room = room.Intersection({-screen.x / 2, -screen.y / 2, screen.x, screen.y});
  if (room.width <= 0 || room.height <= 0) Fail(path, "can't be touched: it lies outside the screen");
  // Scroll views cut off what lies outside them: if only the left 200 of a widget's 300 units
  // show, the touch goes to 100.
  for (core::Transform* above = rect.Parent(); above; above = above->Parent())
    if (auto* scroll = above->GetObject().Get<ScrollView>())
      room = room.Intersection(scroll->GetRect().WorldRect());
  const Vector2 place = room.Center();
  if (Pointers::IsBlocked()) Fail(path, "can't be touched: touches are blocked");
  const Graphic* top = Pointers::At(place);
  if (!top) Fail(path, "can't be touched: nothing there takes touches");
  const SceneObject* handler = PressedBy(rect.GetObject());
  // The topmost graphic may lie outside the widget if both are pressed through the same handler,
  // as with a label and the background of one button.
  if (!top->GetTransform().IsChildOf(rect) && (!handler || PressedBy(top->GetObject()) != handler))
    Fail(path, "is covered by " + PathOf(top->GetObject()));
  return Pointers::ToPixels(place);
}

void Driver::Click(std::string_view path) {
  // Comes before the check of the control, because waiting for touches steps frames, which can
  // switch the control on or off.
  const Vector2 place = Reach(path);
  const core::Ref<const Control> control = Find(path).GetObject().GetInParents<Control>();
  if (control && !control->IsInteractable()) Fail(path, "is switched off");
  Input::ReportTouch(1, TouchPhase::Began, place);
  // Press and release get a frame each, so that the program sees the finger down before it is
  // lifted.
  Step();
  // Whatever has appeared over the button by now keeps it from being clicked: the loading screen after a lost
  // connection, for instance.
  const Graphic* top = Pointers::At(Pointers::ToWorld(place));
  std::string cover;
  // A control that the press itself has switched off doesn't count as covered. The path is stored
  // as text now, since the covering object may be gone after the next step.
  if (control && control->IsInteractable() && top && !top->GetTransform().IsChildOf(control->GetTransform()))
    cover = PathOf(top->GetObject());
  Input::ReportTouch(1, TouchPhase::Ended, place);
  Step();
  // Fails only after the release, so that the touch doesn't stay down for whatever comes next.
  if (!cover.empty()) Fail(path, "was covered by " + cover + " while it was pressed");
}

void Driver::Drag(std::string_view path, Vector2 way, double seconds) {
  // `way` is in layout units, so the movement is worked out in the world and each point is turned
  // back into pixels.
  const Vector2 from = Reach(path), place = Pointers::ToWorld(from);
  Input::ReportTouch(1, TouchPhase::Began, from);
  Step();
  // If Frame were 0.02, 0.3 seconds would make 15 steps. There is at least one, so a drag of 0
  // seconds still moves.
  const int steps = std::max(1, int(std::lround(seconds / Frame)));
  for (int i = 1; i <= steps; ++i) {
    // Measured from the start each time, so rounding doesn't add up and the last step lands on the
    // goal.
    Input::ReportTouch(1, TouchPhase::Moved, Pointers::ToPixels(place + way * (float(i) / float(steps))));
    Step();
  }
  Input::ReportTouch(1, TouchPhase::Ended, Pointers::ToPixels(place + way));
  Step();
}

void Driver::ShowRow(std::string_view path, int dataIndex) {
  Get<RecyclingList>(path).Jump(dataIndex, {.listOffset = 0.5f, .cellOffset = 0.5f});
  Step();
}

void Driver::Type(std::string_view text) {
  if (!InputField::Focused()) Fail(text, "can't be typed: no text field has the caret");
  Input::ReportText(text);
  Step();
}

void Driver::Press(input::Key key) {
  Input::ReportKey(key, true);
  // The key is down for a whole frame before it is released.
  Step();
  Input::ReportKey(key, false);
  Step();
}

void Driver::Step(double seconds) const { core::Frame::Step(seconds); }

// Animations need only game time, so this first steps without waiting. Answers from servers take real time.
bool Driver::StepUntil(const std::function<bool()>& holds, double seconds) const {
  for (double passed = 0; passed < seconds; passed += Frame) {
    // Checked before stepping, so a condition that already holds costs no frame.
    if (holds()) return true;
    Step();
  }
  // The real waiting time begins only after the game time is used up, so `patience` comes on top
  // of `seconds`.
  const auto end = std::chrono::steady_clock::now() + patience;
  while (!holds()) {
    if (std::chrono::steady_clock::now() >= end) return false;
    // Waits 10 ms at most before the next frame, so animations and timers go on while an answer is
    // awaited.
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(10));
    Step();
  }
  return true;
}

void Driver::Until(const std::function<bool()>& holds, double seconds) const {
  if (!StepUntil(holds, seconds))
    throw core::InvalidOperation("didn't happen within " + std::to_string(seconds) + " s");
}

}  // namespace ui
