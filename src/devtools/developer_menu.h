/*
 * Declares the object that owns the debug menu, the session and the groups of cheats, so they all
 * live and end together. SetupSession brings in the services separately from construction, and
 * Menu lends out the menu without giving up ownership.
 */
#pragma once

#include "devtools/menu/debug_menu.h"
#include "devtools/pages/cheat_pages.h"
#include "foundation/client/key_input_handler.h"
#include "ui/screens/screen_list.h"

namespace analytics {
class AnalyticsLoadingState;
}

namespace devtools {

// The menu over the game, with all its pages.
class DeveloperMenu : public core::Object {
 public:
  DeveloperMenu();

  void SetupSession(const ui::Services& services,
                    std::shared_ptr<const analytics::AnalyticsLoadingState> loading = nullptr);
  InternalRudaraDebugMenu& Menu() { return _menu; }

 private:
  void Present(ui::ViewController::Pointer (*create)(const ui::Services& services));
  Option ScreenButton(std::string name, ui::ViewController::Pointer (*create)(const ui::Services& services));
  void ShowPhysicsAttributes();

  // Stays above the cheats: members are built in the order of declaration and destroyed in
  // reverse, so a session declared lower would be handed to their constructors before it exists.
  DeveloperSession _session;
  InternalRudaraDebugMenu _menu;
  CurrencyCheats _currency{_session};
  EventsCheats _events{_session};
  TourCheats _tours{_session};
  MigrationCheats _migration{_session};
  WildcardCheats _wildcards{_session};
  GameplayMatchCheats _gameplay;
  PopupsCheat _popups{_session};
  std::optional<InGameAdsCheats> _inGameAds;
  // Type-erased owners: shared_ptr<void> still runs the right destructor for whatever it was made
  // from.
  const std::vector<std::shared_ptr<void>> _aids;
  ui::ViewController::Pointer _physicsAttributes;  // the screen that was opened last
  foundation::KeyInputHandler _keys;
  core::Connection _keysStep;
  core::Connection _device;
  std::vector<core::Connection> _pages;
};

extern const ui::ScreenFolder Screens;  // for `./play shot`

}  // namespace devtools
