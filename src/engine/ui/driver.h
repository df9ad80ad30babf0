#pragma once

#include "engine/input/input.h"
#include "engine/ui/rect_transform.h"

namespace ui {

class RecyclingList;

// Uses the screens as a player does: for tests and tools. Time is stepped, nothing waits.
//
//   Driver t;
//   t.Click("PiggyBankPopupView/_buyButton");
//   t.Until([&] { return !t.Shown("PiggyBankPopupView"); });
//
// A path names a widget, and as many of those above it as it takes to make it unique. "Row[12]" is row 12 of
// a list, or the thirteenth widget of that name. What can't be done throws an error that says why.
class Driver {
 public:
  Driver();  // forgets earlier input

  RectTransform& Find(std::string_view path) const;  // throws unless exactly one shown widget matches
  template <class T>
  T& Get(std::string_view path) const {
    if (T* found = Find(path).GetObject().Get<T>()) return *found;
    Fail(path, "is of another kind");
  }
  bool Shown(std::string_view path) const;
  std::string Read(std::string_view path) const;  // an input field's value, or the first text inside

  // These first scroll lists to the widget, and wait up to a second while screens come or go.
  void Click(std::string_view path);
  void Drag(std::string_view path, core::Vector2 way, double seconds = 0.1);
  void ShowRow(std::string_view list, int dataIndex);
  void Type(std::string_view text);  // where the caret is
  void Press(input::Key key);

  core::Vector2 Reach(RectTransform& widget) const;  // scrolls to the widget; where to touch it, in pixels

  void Step(double seconds = Frame) const;
  void Until(const std::function<bool()>& holds, double seconds = 2) const;

  static std::string PathOf(const core::SceneObject& object);

  // How long Until waits, in real time, for other threads and programs. Long, because a machine may be slow.
  std::chrono::seconds patience = std::chrono::minutes(5);

 private:
  static constexpr double Frame = 1.0 / 60;
  [[noreturn]] static void Fail(std::string_view path, std::string_view why);
  bool StepUntil(const std::function<bool()>& holds, double seconds) const;
  core::Vector2 Reach(std::string_view path) const;
  core::Vector2 Reach(std::string_view path, RectTransform& rect) const;
};

}  // namespace ui
