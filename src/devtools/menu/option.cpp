/*
 * Makes the options that pages consist of and keeps the register of pages. Each factory returns a
 * function that builds its control whenever a page is shown, and that function holds copies of the
 * getter and setter, as it may run many times. Most controls that show a value poll the getter
 * every frame through a Follower. Add and Disconnect change the register and raise PagesChanged,
 * after which Pages gives the merged result.
 */
#include "devtools/menu/option.h"

#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/option_row.h"

namespace devtools {

namespace {

namespace theme = ui::theme;

constexpr float kValueWidth = 500;  // of the controls at the right of a row

struct Follower : core::Behaviour {
  explicit Follower(std::function<void()> show) : show(std::move(show)) {}
  const std::function<void()> show;
  void Update() override { show(); }
};

// Shows the value once immediately, so the widget isn't blank until the first Update. The Follower
// sits on the widget's own object, which is why the callbacks may hold a reference to the widget.
void Follow(core::Behaviour& widget, std::function<void()> show) {
  show();
  widget.GetObject().Add<Follower>(std::move(show));
}

ui::Image& CreateRow(theme::Parent page, const std::string& name) {
  ui::Image& row = theme::CreatePanel(page, {873, ui::OptionRow::Height}, theme::Row);
  row.GetObject().name = name;
  row.takesTouches = false;
  theme::CreateText(row, name, theme::Strong(theme::Ink, 38).At(ui::Align::Left).Wrapped())
      .GetRect()
      .Fill(28, 4, kValueWidth + 20, 4);
  return row;
}

// Prints six decimals and trims them: 2.5 goes from "2.500000" to "2.5", and 100 from "100.000000"
// through "100." to "100", as the point protects the zeros before it. A tiny negative such as
// -0.0000001 ends as "-0" and is shown as "0". The buffer has room for the largest double, with
// its 309 digits before the point.
std::string ToText(double value) {
  std::array<char, 400> text;
  std::snprintf(text.data(), text.size(), "%.6f", value);
  std::string shown = text.data();
  shown.erase(shown.find_last_not_of('0') + 1);
  if (shown.ends_with('.')) shown.pop_back();
  return shown == "-0" ? "0" : shown;
}

// Creates a field that follows a changing value, except while somebody edits it.
ui::InputField& CreateField(ui::Image& row, float width, float right, std::function<std::string()> get,
                            std::function<void(const std::string&)> set) {
  ui::InputField& field = theme::CreateInputField(row, "");
  field.GetObject().name = "Value";
  theme::Pin(field, {1, 0.5f}, {-right - width / 2, 0}, {width, 88});
  Follow(field, [&field, get = std::move(get)] {
    if (!field.IsFocused()) field.SetValue(get());
  });
  // The text is passed on only when editing ends. Once the field has lost the focus, the follower
  // writes the getter's value back, so input that was refused or clamped doesn't stay visible.
  field.Own(field.Ended.Add([set = std::move(set)](const std::string& text) { set(text); }));
  return field;
}

}  // namespace

Option Action(std::string name, Category category, std::function<void()> run) {
  // The name is copied here, not moved: the initializers run from left to right, and the capture
  // after it still needs the name.
  return {name, std::move(category), [name, run = std::move(run)](theme::Parent page) {
            auto& button = theme::CreateButton<ui::AnimatedButton>(page, name);
            button.GetObject().name = name;
            theme::RectOf(button).SetSize({873, ui::OptionRow::Height});
            theme::CaptionOf(button).SetSize(46);
            theme::CaptionOf(button).SetWrap(ui::TextStyle::Wrap::Late);
            button.Own(button.Clicked.Add([run] { run(); }));
          }};
}

Option Number(std::string name, Category category, Range range, std::function<double()> get,
              std::function<void(double)> set) {
  return {name, std::move(category),
          [name, range, get = std::move(get), set = std::move(set)](theme::Parent page) {
            // The way in for both typing and arrows. With a range from 0 to 10 and a step of 5,
            // "More" at 9 asks for 14 and sets 10, and another click sets nothing because the
            // value is unchanged. The minimum must not exceed the maximum, as std::clamp requires.
            const auto choose = [range, get, set](double value) {
              const double chosen = std::clamp(value, range.min, range.max);
              if (chosen != get()) set(chosen);
            };
            ui::Image& row = CreateRow(page, name);
            // The field reaches from 390 to 110 units left of the row's edge. The arrows, 88 wide,
            // take 488 to 400 and 100 to 12, which leaves a gap of 10 on either side.
            CreateField(
                row, 280, 110, [get] { return ToText(get()); },
                [choose](const std::string& text) {
                  const auto number = core::ParseNumber<double>(core::Trim(text));
                  // Text that isn't a number is ignored. The check for finite values matters
                  // because NaN would pass through the clamp unchanged.
                  if (number && std::isfinite(*number)) choose(*number);
                });
            const auto arrow = [&](const char* arrowName, const char* icon, float x, double step) {
              auto& button = theme::CreateIconButton<ui::AnimatedButton>(row, icon);
              button.GetObject().name = arrowName;
              theme::Pin(button, {1, 0.5f}, {x, 4}, {88, 84});
              // Reads the value at the time of the click, so the step starts from the current
              // value even if the game has changed it.
              button.Own(button.Clicked.Add([choose, get, step] { choose(get() + step); }));
            };
            arrow("Less", "back", -444, -range.step);
            arrow("More", "next", -56, range.step);
          }};
}

Option Switch(std::string name, Category category, std::function<bool()> get, std::function<void(bool)> set) {
  return {name, std::move(category), [name, get = std::move(get), set = std::move(set)](theme::Parent page) {
            ui::Toggle& toggle = theme::CreateSwitch(CreateRow(page, name));
            toggle.GetObject().name = "Value";
            theme::Pin(toggle, {1, 0.5f}, {-130, 0}, {164, 76});
            toggle.SetOn(get());
            // Compares with the getter first, so a toggle that merely catches up with the value
            // doesn't set it again.
            toggle.Own(toggle.Changed.Add([get, set](bool on) {
              if (on != get()) set(on);
            }));
            Follow(toggle, [&toggle, get] { toggle.SetOn(get()); });
          }};
}

Option Line(std::string name, Category category, std::function<std::string()> get,
            std::function<void(const std::string&)> set) {
  return {name, std::move(category), [name, get = std::move(get), set = std::move(set)](theme::Parent page) {
            ui::Image& row = CreateRow(page, name);
            // Without a setter the row is read-only and gets a plain text instead of a field.
            if (set) return void(CreateField(row, kValueWidth - 20, 16, get, set));
            ui::Text& text = theme::CreateText(row, "", theme::Strong(theme::SoftInk, 38).Wrapped());
            text.GetObject().name = "Value";
            theme::Pin(text, {1, 0.5f}, {-kValueWidth / 2, 0}, {kValueWidth - 30, 100});
            Follow(text, [&text, get] { text.SetText(get()); });
          }};
}

// Translates between enum values and positions. With members of the values 1, 4 and 9, the value 4
// is index 1, and picking index 2 sets 9. A value that no member has gives 3, one past the end,
// which the other Choice shows as the first name. The span isn't copied, so the members must
// outlive the option.
Option Choice(std::string name, Category category, std::span<const core::EnumMember> members,
              std::function<int64_t()> get, std::function<void(int64_t)> set) {
  std::vector<std::string> names;
  for (const core::EnumMember& member : members) names.emplace_back(member.name);
  return Choice(
      std::move(name), std::move(category), std::move(names),
      [members, get = std::move(get)] {
        return std::ranges::find(members, get(), &core::EnumMember::value) - members.begin();
      },
      [members, set = std::move(set)](int64_t index) { set(members[size_t(index)].value); });
}

Option Choice(std::string name, Category category, std::vector<std::string> names,
              std::function<int64_t()> get, std::function<void(int64_t)> set) {
  return {name, std::move(category),
          [name, names = std::move(names), get = std::move(get), set = std::move(set)](theme::Parent page) {
            auto& row = ui::OptionRow::Create(page, name, "");
            theme::CaptionOf(row).SetText(name);
            std::vector<ui::LocalizedString> shown;
            for (const std::string& each : names) shown.emplace_back(each);
            // Read once, when the row is built: unlike the other controls, this one doesn't follow
            // later changes until the page is shown again.
            const int64_t chosen = get();
            row.wrapsAround = true;
            row.Setup(std::move(shown), chosen < std::ssize(names) ? int32_t(chosen) : 0);
            row.Own(row.Changed.Add([set](int32_t index) { set(index); }));
          }};
}

namespace {

// A page's entry in the register, which holds plain pointers. Disconnect therefore has to remove
// the entry before it is destroyed, and it does so before PagesChanged, so that listeners who call
// Pages no longer find it.
struct Added : core::Connection::Link {
  Added(Page page, Place place) : page(std::move(page)), place(place) { All().push_back(this); }
  void Disconnect() override {
    std::erase(All(), this);
    PagesChanged();
  }
  static std::vector<const Added*>& All() {
    // Deliberately never freed, so connections that end during the program's shutdown still find
    // the list.
    static auto* all = new std::vector<const Added*>;
    return *all;
  }
  const Page page;
  const Place place;
};

}  // namespace

core::Connection Add(Page page, Place place) {
  core::Connection added(std::make_shared<Added>(std::move(page), place));
  // Raised after the entry is registered, so a menu that rebuilds in response already sees the
  // page.
  PagesChanged();
  return added;
}

// Pages of the same name and place become one, with their options in the order of registration.
// The map also sorts the result by name. Callers get copies, which later changes to the register
// don't touch.
std::vector<Page> Pages(Place place) {
  std::map<std::string, Page> pages;
  for (const Added* added : Added::All()) {
    if (added->place != place) continue;
    Page& page = pages[added->page.name];
    page.name = added->page.name;
    // The widest wins: parts with 2 and 3 columns make a page with at least 3.
    page.columns = std::max(page.columns, added->page.columns);
    page.options.insert(page.options.end(), added->page.options.begin(), added->page.options.end());
  }
  std::vector<Page> sorted;
  for (auto& [name, page] : pages) sorted.push_back(std::move(page));
  return sorted;
}

}  // namespace devtools
