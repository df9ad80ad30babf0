#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/regions/region_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/settings/settings_context_menu.h"

namespace ui {

namespace {

ViewController::Pointer MakeSettings(const Services& services) {
  metagame::MetagameRegionCache& regions = *services->Caches->RegionCache;
  regions.UpdateCache(json::Object(
      {{"ips", json::Object({{"eu", json::Array({"localhost"})}, {"us", json::Array({"localhost"})}})}}));
  regions.SetAutoRegion("us");
  return CreateProfilePopupHubViewController(services, ProfileTab::Settings);
}

ViewController::Pointer MakeOptions(const Services&) {
  std::vector<LocalizedString> options;
  for (const char* level : {"low", "medium", "high"})
    options.push_back(Localizer::Localize("settings_graphics_" + std::string(level)));
  return CreateSettingsContextMenuViewController(Localizer::Localize("settings_graphics_label"), options, 2);
}

constexpr ListedScreen kScreens[] = {{"SettingsView", MakeSettings}, {"SettingsContextMenu", MakeOptions}};

}  // namespace

constinit const ScreenFolder SettingsScreens{"settings", kScreens};

}  // namespace ui
