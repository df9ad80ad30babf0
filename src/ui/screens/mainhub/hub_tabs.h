#pragma once

#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"

namespace ui {

// How the hub makes its tabs. Whoever builds one names its maker in hub_tabs.cpp.
struct HubTabRow {
  std::string_view Icon, NameKey;
  MainHubCameraView Camera;
  bool WaitsForCharacters;
  ITabBarViewController::Tab (*Create)(const HubRef& hub);
};
const HubTabRow& RowOf(MainHubTab tab);
ITabBarViewController::Tab CreateHubTab(MainHubTab tab, const HubRef& hub);
// Some have music of their own.
void PlayTabMusic(const HubContext& hub, MainHubTab tab);
// For statistics: the player has gone there.
void ReportTab(const HubContext& hub, MainHubTab tab);

}  // namespace ui
