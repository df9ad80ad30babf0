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
// A path names a widget and as many of the ones above it as make it the only one; "Row[12]" is a list's row
// 12, or the thirteenth of that name. What can't be done is an error that says why.
class Driver {
 public:
  Driver();  // forgets earlier input

  RectTransform& Find(std::string_view path) const;  // shown, and the only one
  template <class T>
  T& Get(std::string_view path) const {
    if (T* found = Find(path).GetObject().Get<T>()) return *found;
    Fail(path, "is of another kind");
  }
  bool Shown(std::string_view path) const;
  std::string Read(std::string_view path) const;  // its text, or the first one in it

  // Lists scroll to it first, and screens that come or go have a second to do so.
  void Click(std::string_view path);
  void Drag(std::string_view path, core::Vector2 way, double seconds = 0.1);
  void ShowRow(std::string_view list, int dataIndex);
  void Type(std::string_view text);  // where the caret is
  void Press(input::Key key);

  core::Vector2 Reach(RectTransform& widget) const;  // where a finger has to go

  void Step(double seconds = Frame) const;
  void Until(const std::function<bool()>& holds, double seconds = 2) const;

  static std::string PathOf(const core::SceneObject& object);

  // How long answers from elsewhere may take, in real time: a machine may be slow, but what hangs must end.
  std::chrono::seconds patience = std::chrono::minutes(5);

 private:
  static constexpr double Frame = 1.0 / 60;
  [[noreturn]] static void Fail(std::string_view path, std::string_view why);
  bool StepUntil(const std::function<bool()>& holds, double seconds) const;
  core::Vector2 Reach(std::string_view path) const;
  core::Vector2 Reach(std::string_view path, RectTransform& rect) const;
};

}  // namespace ui
