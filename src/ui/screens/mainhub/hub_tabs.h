#pragma once

#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"

namespace ui {

// How the hub creates one of its tabs. The rows are in hub_tabs.cpp.
struct HubTabRow {
  std::string_view Icon, NameKey;
  MainHubCameraView Camera;
  bool WaitsForCharacters;
  ITabBarViewController::Tab (*Create)(const HubRef& hub);
};
const HubTabRow& RowOf(MainHubTab tab);
ITabBarViewController::Tab CreateHubTab(MainHubTab tab, const HubRef& hub);
// Returns the tab's button, which can show a badge and a message. Returns null while the hub is being closed,
// when caches may still notify its tabs.
MainHubTabBarItemView* FindTabItem(const HubRef& hub, MainHubTab tab);
// Switches to the tab's own music. No-op for tabs without.
void PlayTabMusic(const HubContext& hub, MainHubTab tab);
// Reports for statistics that the player has opened the tab.
void ReportTab(const HubContext& hub, MainHubTab tab);

}  // namespace ui
