/*
 * Draws the developers' menu on a canvas of its own and refreshes it every frame. Update counts
 * the frame rate, shows the latest log line and opens or closes the window. What the window shows
 * follows from _tab, _page and _openGroups: methods change these first and then call Rebuild,
 * which throws the content away and creates it anew. PagesChanged leads to Rebuild too, so pages
 * can come and go while the menu is open.
 */
#include "devtools/menu/debug_menu.h"

#include "devtools/menu/invisible_button.h"
#include "devtools/menu/log_view.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "foundation/client/safe_area.h"
#include "ui/framework/view.h"
#include "ui/kit/animated_button.h"

namespace devtools {

namespace {

namespace theme = ui::theme;

constexpr const char* kVisibleFps = "Qel.Core.Debug.VisibleFps";
constexpr float kTabsHeight = 110, kConsoleHeight = 80, kRowHeight = 104;
constexpr double kSecondsPerRate = 0.5, kConsoleSeconds = 5;

ui::AnimatedButton& CreateButton(theme::Parent parent, const std::string& name, std::function<void()> clicked,
                                 const theme::ButtonStyle& style = theme::ButtonStyle::Blue) {
  auto& button = theme::CreateButton<ui::AnimatedButton>(parent, name, style);
  button.GetObject().name = name;
  theme::RectOf(button).SetSize({500, kRowHeight});
  button.Own(button.Clicked.Add([clicked = std::move(clicked)] { clicked(); }));
  return button;
}

ui::RectTransform& CreateGrid(theme::Parent column, int columns) {
  ui::RectTransform& grid = ui::RectTransform::Create("grid", &column.transform);
  grid.GetObject().Add<ui::Grid>(
      ui::GridStyle{.columns = columns, .cell = {0, kRowHeight}, .spacing = {theme::Gap, theme::Gap}});
  return grid;
}

// Groups options by category, those with the lowest priority first. One option may set the priority for its
// whole category.
std::vector<std::pair<Category, std::vector<const Option*>>> Sort(const Page& page) {
  // A vector keeps the categories in the order they first appear, and the stable sort keeps that
  // order among equal priorities: A with 0, B with 5 and C with 0 come out as A, C, B. The entries
  // point into the page, which has to outlive the result.
  std::vector<std::pair<Category, std::vector<const Option*>>> categories;
  for (const Option& option : page.options) {
    auto found = std::ranges::find(categories, option.category.name,
                                   [](const auto& entry) { return entry.first.name; });
    if (found == categories.end()) found = categories.insert(found, {option.category, {}});
    // Zero counts as "not set", so the first other priority wins: options with 0, 3 and 7 give
    // their category 3.
    if (found->first.priority == 0) found->first.priority = option.category.priority;
    found->second.push_back(&option);
  }
  std::ranges::stable_sort(categories, {}, [](const auto& entry) { return entry.first.priority; });
  return categories;
}

}  // namespace

InternalRudaraDebugMenu::InternalRudaraDebugMenu() {
  BuildCanvas();
  PagesChanged.Add<&InternalRudaraDebugMenu::Rebuild>(this);
  _update = core::Frame::Add(core::Phase::Update, "debug menu", [this] { Update(); });
}

InternalRudaraDebugMenu::~InternalRudaraDebugMenu() {
  // The reference is empty if the canvas has already gone with its scene.
  if (_canvas) _canvas->GetObject().Destroy();
}

// Runs in the constructor and again from Update whenever the canvas is lost, so everything that
// sits directly on the canvas has to be created here.
void InternalRudaraDebugMenu::BuildCanvas() {
  _canvas = &ui::Canvas::Create("DebugMenu", Depth);
  ui::View::RootScene().Take(_canvas->GetObject());
  _fps = &theme::CreateText(*_canvas, "", theme::Strong(core::Color::White, 34).At(ui::Align::Left));
  _fps->GetObject().name = "Fps";
  theme::Pin(*_fps, {0, 1}, {120, -30}, {200, 50});
  _button = &DebugInvisibleButton::Create(_canvas->GetTransform());
  // A long press leads to the list of pages, while taps and F1 use the default of Show and open
  // the buttons.
  _button->Own(_button->Held.Add([this] { Show(Tab::Menu); }));
}

void InternalRudaraDebugMenu::Update() {
  if (!_canvas) BuildCanvas();  // the old one was destroyed with its scene
  CountFrame();
  ShowConsoleLine();
  if (_button->ShouldOpenMenu() || input::Input::WasPressed(input::Key::F1)) IsOpened() ? Hide() : Show();
}

// Shows the mean of the single frames' rates, not frames divided by time. Two frames of 0.01 and
// 0.03 seconds give (100 + 33.33) / 2 = 66.67, although two frames in 0.04 seconds would be 50.
// Counting goes on while the text is hidden.
void InternalRudaraDebugMenu::CountFrame() {
  _untilRate -= core::Time::Delta();
  // A frame without duration would divide by zero, so it isn't counted.
  if (core::Time::UnscaledDelta() > 0) {
    _sumOfRates += 1 / core::Time::UnscaledDelta();
    ++_frames;
  }
  _fps->GetObject().SetActive(VisibleFps());
  // With no counted frames there is no mean. The timer stays expired then, and the next counted
  // frame is shown at once.
  if (_untilRate > 0 || _frames == 0) return;
  std::array<char, 32> text;
  std::snprintf(text.data(), text.size(), "%.2f", _sumOfRates / _frames);
  _fps->SetText(text.data());
  _sumOfRates = _frames = 0;
  _untilRate = kSecondsPerRate;
}

void InternalRudaraDebugMenu::ShowConsoleLine() {
  const double now = core::Time::UnscaledNow();
  // The exchange stores the new count and returns the old one, so a line is new for one call only.
  const bool isNew = _history.Count() != std::exchange(_linesSeen, _history.Count());
  // Noted before the check for a console, so the five seconds also run while the menu is closed or
  // shows the log.
  if (isNew) _lineSeenAt = now;
  if (!_console) return;
  // An empty console asks for the lines as well. One that Rebuild has just created therefore shows
  // the last line immediately, if it is still recent, instead of waiting for the next.
  const std::deque<ScreenLog> lines =
      isNew || _console->GetText().empty() ? _history.Lines() : std::deque<ScreenLog>();
  if (now - _lineSeenAt >= kConsoleSeconds || _linesSeen == 0)
    _console->SetText("");
  else if (!lines.empty())
    _console->SetText(lines.back().message);
}

// Only the presence of the key matters. ToggleFps deletes it to switch the display off, and the 1
// it stores is never read here.
bool InternalRudaraDebugMenu::VisibleFps() { return core::Preferences::Has(kVisibleFps); }

void InternalRudaraDebugMenu::ToggleFps() {
  if (VisibleFps())
    core::Preferences::Delete(kVisibleFps);
  else
    core::Preferences::SetInt(kVisibleFps, 1);
  core::Preferences::Save();
}

// An open window is reused and only its content changes. Clearing _page makes the menu tab start
// at its list of pages.
void InternalRudaraDebugMenu::Show(Tab tab) {
  _tab = tab;
  _page.clear();
  if (!IsOpened()) {
    ui::Image& ground = theme::CreatePanel(
        *_canvas, {}, ui::Surface(core::Color{0.1f, 0.1f, 0.1f, 0.8f}));  // blocks touches behind the menu
    ground.GetObject().name = "Window";
    _window = &ground.GetRect();
    _window->Fill();
    // The rate and the button were put on the canvas earlier. Moving the window before them keeps
    // it from covering them, so the button can still be tapped to close the menu.
    _window->SetAsFirst();
  }
  Rebuild();
}

void InternalRudaraDebugMenu::Hide() {
  if (!_window) return;
  _window->GetObject().SetActive(false);  // Destroy only takes effect at the end of the frame
  _window->GetObject().Destroy();
  // Makes IsOpened false right away, although the object itself lasts until the end of the frame.
  _window = nullptr;
}

void InternalRudaraDebugMenu::ShowPage(std::string name) {
  _tab = Tab::Menu;
  _page = std::move(name);
  Rebuild();
}

void InternalRudaraDebugMenu::Select(Tab tab) {
  // Close is a command rather than a tab, so it returns before it could be stored in _tab.
  if (tab == Tab::Close) return Hide();
  _tab = tab;
  _page.clear();
  Rebuild();
}

// Often called from a click on a button inside the very content it replaces. That works because
// Destroy waits for the end of the frame, so the button outlives its own handler.
void InternalRudaraDebugMenu::Rebuild() {
  if (!_window) return;
  if (_content) {
    // Hidden at once, or the old and the new content would both be visible for the rest of this
    // frame.
    _content->GetObject().SetActive(false);
    _content->GetObject().Destroy();
  }
  _content = &ui::RectTransform::Create("Content", _window.Get());
  _content->Fill();
  auto& safe = _content->GetObject().Add<foundation::SafeArea>();
  for (foundation::SafeAreaSide* side : {&safe.top, &safe.bottom, &safe.left, &safe.right})
    side->enabled = true;

  ui::RectTransform& tabs = ui::RectTransform::Create("Tabs", _content.Get());
  tabs.SetAnchors({0, 1}, {1, 1});
  const float top = 84;  // height of the button that opens the menu
  // Offsets count upwards from the top edge: with 84 for the button and 110 for the tabs, the row
  // reaches from -194 to -84. The parts below continue with the same sums.
  tabs.SetOffsets({theme::Margin, -top - kTabsHeight}, {-theme::Margin, -top});
  tabs.GetObject().Add<ui::Row>(ui::StackStyle{.spacing = 16});
  int index = 0;
  for (const char* name : {"Buttons", "Log", "Menu", "Close"}) {
    // The position in the list becomes the enum value, so the names must stay in the order of Tab.
    const auto which = Tab(index++);
    ui::AnimatedButton& tab = CreateButton(
        tabs, name, [this, which] { Select(which); }, which == _tab ? theme::Tone::Blue : theme::Tone::Grey);
    theme::RectOf(tab).SetHints({.preferred = {200, kTabsHeight}, .flexible = {1, -1}});
  }

  // The old text still exists until the end of the frame, so the reference wouldn't empty itself
  // yet. The log tab leaves it null, and ShowConsoleLine then skips the text.
  _console = nullptr;
  ui::RectTransform& page = ui::RectTransform::Create("Page", _content.Get());
  page.Fill(theme::Margin, theme::Margin, theme::Margin, top + kTabsHeight + kConsoleHeight + theme::Gap);
  if (_tab == Tab::Log) {
    ui::RectTransform& head = ui::RectTransform::Create("Head", _content.Get());
    head.SetAnchors({0, 1}, {1, 1});
    head.SetOffsets({theme::Margin, -top - kTabsHeight - kConsoleHeight - 16},
                    {-theme::Margin, -top - kTabsHeight - 16});
    ui::AnimatedButton& clear = CreateButton(head, "Clear", [this] { _history.Clear(); });
    theme::Pin(clear, {1, 0.5f}, {-640, 0}, {220, 80});
    theme::Pin(theme::CreateText(head, "Auto Scroll", theme::Strong()), {1, 0.5f}, {-340, 0}, {300, 80});
    ui::Toggle& scrolls = theme::CreateSwitch(head);
    scrolls.GetObject().name = "AutoScroll";
    theme::Pin(scrolls, {1, 0.5f}, {-84, 0}, {164, 76});
    scrolls.SetOn(_autoScrolls);
    scrolls.Own(scrolls.Changed.Add([this](bool on) { _autoScrolls = on; }));
    // The view keeps the address of _autoScrolls, so the switch above takes effect without a
    // rebuild.
    LogView::Create(page, _history, _autoScrolls);
    return;
  }
  _console =
      &theme::CreateText(*_content, "", theme::Plain(core::Color::White, 30).At(ui::Align::Left).Wrapped());
  _console->GetRect().SetAnchors({0, 1}, {1, 1});
  _console->GetRect().SetOffsets({theme::Margin, -top - kTabsHeight - kConsoleHeight - 8},
                                 {-theme::Margin, -top - kTabsHeight - 8});
  _console->GetObject().name = "Console";
  const theme::ScrollColumn column = theme::CreateScrollColumn(page);
  _tab == Tab::Buttons ? AddButtons(column.content) : AddMenu(column.content);
}

void InternalRudaraDebugMenu::AddButtons(theme::Parent column) {
  for (const Page& group : Pages(Place::Buttons)) {
    CreateButton(
        column, group.name,
        [this, name = group.name] {
          // erase returns 0 if the group wasn't open, and only then is it inserted, so each click
          // flips the state.
          if (!_openGroups.erase(name)) _openGroups.insert(name);
          Rebuild();
        },
        theme::ButtonStyle::Green);
    if (!_openGroups.contains(group.name)) continue;
    ui::RectTransform& grid = CreateGrid(column, group.columns);
    for (const Option& option : group.options) option.show(grid);
  }
}

void InternalRudaraDebugMenu::AddMenu(theme::Parent column) {
  const std::vector<Page> pages = Pages(Place::Menu);
  const auto shown = std::ranges::find(pages, _page, &Page::name);
  // An empty _page, or the name of a page that has since been removed, finds nothing and falls
  // through to the list.
  if (shown != pages.end()) return AddPage(column, *shown);
  ui::RectTransform& grid = CreateGrid(column, 2);
  for (const Page& page : pages) CreateButton(grid, page.name, [this, name = page.name] { ShowPage(name); });
}

void InternalRudaraDebugMenu::AddPage(theme::Parent column, const Page& page) {
  for (const auto& [category, options] : Sort(page)) {
    if (!category.name.empty()) theme::CreateHeading(column, category.name);
    for (const Option* option : options) option->show(column);
  }
}

}  // namespace devtools
