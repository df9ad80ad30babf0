/*
 * Declares the controller of the settings tab and the function that creates it. Present fills the
 * view through the Add methods for groups, which use AddButton, AddSwitch and AddMenu for single
 * lines. Clicks then lead to the coroutines Open, OnProvider and SetVipVisuals, which wait for a
 * popup, a login or a request.
 */
#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/tab_bar.h"
#include "ui/screens/settings/settings_view.h"

namespace metagame {
// Declared only, as this header merely refers to providers.
class IMetagameSyncProvider;
}

namespace ui {

class IWalletViewController;

// The tab where players change their settings, link the game to accounts with login providers, and find help.
class SettingsViewController final : public TabBarItemViewController<SettingsView> {
 public:
  SettingsViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Present() override;

 private:
  using Provider = metagame::IMetagameSyncProvider;
  // Defined in settings.cpp, since only the code there needs its fields.
  struct Menu;

  void AddSwitches();
  void AddProviders();
  void AddChoices();
  void AddRegion();
  void AddQuality();
  void AddVipVisuals();
  void AddSwipe();
  void AddHelp();

  void AddButton(std::string_view textKey, std::function<void()> click);
  void AddSwitch(std::string_view textKey, bool isOn, std::function<void(bool)> apply);
  void AddMenu(std::string_view textKey, std::vector<LocalizedString> options, int32_t current,
               std::function<void(int32_t)> choose);
  core::Task<> Open(std::shared_ptr<Menu> menu, core::Ref<SettingsButtonView> button);
  void Show(std::shared_ptr<ViewController> screen);

  void RefreshProviders();
  core::Task<> OnProvider(core::Ref<Provider> provider);
  core::Task<> SetVipVisuals(bool isOn);
  void OpenParentalControls();
  void Restart();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  // Pairs of a provider and its button, filled by AddProviders and walked by RefreshProviders. A
  // provider is in at most one of the two lists.
  std::vector<std::pair<core::Ref<Provider>, core::Ref<SettingsButtonView>>> _providers;
  // Providers whose buttons have the provider's own colours.
  std::vector<std::pair<core::Ref<Provider>, core::Ref<ProviderButtonView>>> _brandedProviders;
  // _loaded keeps Present from filling the view twice; _isConnecting disables the provider buttons
  // during a login.
  bool _loaded = false, _isConnecting = false;
};

std::shared_ptr<SettingsViewController> CreateSettingsViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
