/*
 * Makes sample settings screens for a list of screens: the profile popup opened on its settings
 * tab, with made-up regions; a bare view with login buttons in both states; and the graphics menu
 * on its own. A function per screen takes the client services and returns a view controller, and
 * the table at the end pairs these functions with the names they are listed under.
 */
#include "assets/factories/feature_assets.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/regions/region_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/settings/settings_context_menu.h"
#include "ui/screens/settings/settings_view.h"

namespace ui {

namespace {

ViewController::Pointer MakeSettings(const Services& services) {
  // AddRegion in settings.cpp leaves out the region menu if the cache has no regions, so two are
  // entered here.
  metagame::MetagameRegionCache& regions = *services->Caches->RegionCache;
  regions.UpdateCache(json::Object(
      {{"ips", json::Object({{"eu", json::Array({"localhost"})}, {"us", json::Array({"localhost"})}})}}));
  regions.SetAutoRegion("us");
  return CreateProfilePopupHubViewController(services, ProfileTab::Settings);
}

// Login providers of other devices: one with its own look, and one that players can't log out of.
ViewController::Pointer MakeProviders(const Services& services) {
  auto& screen = ScreenView::Create("SettingsProviders");
  SettingsView& view = SettingsView::Create();
  view.GetTransform().SetParent(&screen.Content(), false);
  view.BeginGroup();
  // One pass per login state gives four buttons: both kinds disconnected, then both connected.
  for (const bool isLoggedIn : {false, true}) {
    view.ButtonAdd("Game Center")
        .SetupToggle("settings_disconnected", "settings_connected", isLoggedIn, /*onlyTurnsOn=*/true);
    view.AddProviderButton(services->FeatureAssets->GetProviderAsset("Apple ID")).RefreshState(isLoggedIn);
  }
  return core::Make<ScreenViewController<ScreenView>>(screen);
}
ViewController::Pointer MakeOptions(const Services&) {
  std::vector<LocalizedString> options;
  for (const char* level : {"low", "medium", "high"})
    options.push_back(Localizer::Localize("settings_graphics_" + std::string(level)));
  // Options count from 0, so 2 preselects "high".
  return CreateSettingsContextMenuViewController(Localizer::Localize("settings_graphics_label"), options, 2);
}

constexpr ListedScreen kScreens[] = {{"SettingsView", MakeSettings},
                                     {"SettingsProviders", MakeProviders},
                                     {"SettingsContextMenu", MakeOptions}};

}  // namespace

constinit const ScreenFolder SettingsScreens{"settings", kScreens};

}  // namespace ui
