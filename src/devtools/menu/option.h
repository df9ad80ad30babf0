#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "ui/theme/widgets.h"

namespace devtools {

// The heading above an option. Lower priorities come first; equal ones are in the order of their options.
struct Category {
  std::string name;
  int priority = 0;
};

// A row of the developers' menu. It reads its value each frame, so it needs no notice of changes.
//
//   Number("Gems", {"Currency", 1}, {.min = 0, .max = INT32_MAX, .step = 100}, get, set)
//   Action("Cancel", {"Match", 1}, [this] { Send({.CancelMatch = true}); })
struct Option {
  std::string name;
  devtools::Category category;
  std::function<void(ui::theme::Parent page)> show;  // creates the row there
};

struct Range {
  double min, max, step;
};

Option Action(std::string name, Category category, std::function<void()> run);
// Values are kept within the range. Input that isn't a number is refused.
Option Number(std::string name, Category category, Range range, std::function<double()> get,
              std::function<void(double)> set);
Option Switch(std::string name, Category category, std::function<bool()> get, std::function<void(bool)> set);
// Read-only without `set`.
Option Line(std::string name, Category category, std::function<std::string()> get,
            std::function<void(const std::string&)> set = nullptr);
Option Choice(std::string name, Category category, std::span<const core::EnumMember> members,
              std::function<int64_t()> get, std::function<void(int64_t)> set);

// Values are indexes into `names`.
Option Choice(std::string name, Category category, std::vector<std::string> names,
              std::function<int64_t()> get, std::function<void(int64_t)> set);

// For plain variables, which must outlive the option.
template <class T>
Option Number(std::string name, Category category, Range range, T* value) {
  return Number(
      std::move(name), std::move(category), range, [value] { return double(*value); },
      [value](double chosen) { *value = static_cast<T>(chosen); });
}
inline Option Switch(std::string name, Category category, bool* value) {
  return Switch(
      std::move(name), std::move(category), [value] { return *value; }, [value](bool on) { *value = on; });
}
inline Option Line(std::string name, Category category, std::string* value) {
  return Line(
      std::move(name), std::move(category), [value] { return *value; },
      [value](const std::string& text) { *value = text; });
}
template <core::NamedEnum E>
Option Choice(std::string name, Category category, E* value) {
  return Choice(
      std::move(name), std::move(category), core::Members<E>(), [value] { return int64_t(*value); },
      [value](int64_t chosen) { *value = static_cast<E>(chosen); });
}

// A page of rows in the menu, or a group of them under "Buttons". Add shows it as long as the returned
// connection is alive. Groups with the same name are shown as one.
struct Page {
  std::string name;
  std::vector<Option> options;
  int columns = 1;  // of buttons
};
enum class Place : uint8_t { Menu, Buttons };
[[nodiscard]] core::Connection Add(Page page, Place place = Place::Menu);

std::vector<Page> Pages(Place place);  // in the order of their names
inline core::Event<> PagesChanged;

}  // namespace devtools
