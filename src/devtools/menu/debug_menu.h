#pragma once

#include "devtools/menu/option.h"
#include "devtools/menu/screen_log.h"

namespace ui {
class Canvas;
class Text;
}  // namespace ui

namespace devtools {

class DebugInvisibleButton;
class LogView;

// The developers' menu over the running game: pages of options, buttons, the log, and the frame rate. It
// opens with four quick taps at the middle of the screen's upper edge, with a long press there, or with F1.
class InternalRudaraDebugMenu : public core::Object {
 public:
  static constexpr float Depth = 9500;  // over everything else
  enum class Tab : uint8_t { Buttons, Log, Menu, Close };

  InternalRudaraDebugMenu();
  ~InternalRudaraDebugMenu() override;

  void Show(Tab tab = Tab::Buttons);
  void Hide();
  bool IsOpened() const { return bool(_window); }
  void ShowPage(std::string name);  // of Tab::Menu

  // Stored on the player's device.
  static bool VisibleFps();
  static void ToggleFps();

 private:
  void BuildCanvas();
  void Update();
  void CountFrame();
  void ShowConsoleLine();
  void Select(Tab tab);
  void Rebuild();
  void AddButtons(ui::theme::Parent column);
  void AddMenu(ui::theme::Parent column);
  void AddPage(ui::theme::Parent column, const Page& page);

  LogHistory _history;
  core::Ref<ui::Canvas> _canvas;
  core::Ref<ui::Text> _fps, _console;
  core::Ref<DebugInvisibleButton> _button;
  core::Ref<ui::RectTransform> _window, _content;
  Tab _tab = Tab::Buttons;
  std::string _page;                  // the page shown under "Menu"; empty: the list of pages
  std::set<std::string> _openGroups;  // of buttons
  bool _autoScrolls = true;

  double _sumOfRates = 0, _untilRate = 0;
  int _frames = 0;
  int64_t _linesSeen = 0;
  double _lineSeenAt = 0;
  core::Connection _update;
};

}  // namespace devtools
