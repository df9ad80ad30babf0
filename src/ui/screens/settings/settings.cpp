/*
 * Builds the settings tab once, group by group, from remote configuration, caches and saved
 * preferences, and applies what the player changes. Switches act at once, while a menu opens a
 * popup and acts when that has closed. A new language, quality level or VIP look ends in a restart
 * of the game. Provider buttons start a login or logout, and their look is refreshed from the
 * state of the providers, not set by the click. A login that links an account goes on to open the
 * reward bags for it.
 */
#include "ui/screens/settings/settings.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/feature_assets.h"
#include "configuration/app_preferences.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/core/numbers.h"
#include "engine/core/utf8.h"
#include "engine/device/address_opener.h"
#include "engine/device/information.h"
#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/haptic_service.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/resolution_wrapper.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/metagame_player_config.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/regions/region_cache.h"
#include "metagame/session_clients.h"
#include "metagame/shop/vip_status.h"
#include "net/metagame/metagame_async_client.h"
#include "platform/accounts/platform_age_assurance.h"
#include "platform/orvane_platform.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/account/account_delete_popup.h"
#include "ui/screens/account/connect_account.h"
#include "ui/screens/account/provider_mark.h"
#include "ui/screens/account/redeem_code.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/common/start_up_popups.h"
#include "ui/screens/practice/play_practice.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/settings/settings_context_menu.h"
#include "ui/support/customer_support.h"

namespace ui {

using foundation::FrameRateWrapper;
using foundation::HapticService;
using foundation::QualityWrapper;
using foundation::ResolutionWrapper;
using enum metagame::MetagameSyncProviderType;

// What a menu line remembers between openings. The click handler and a running Open share it, so
// the popup's result is still there the next time the player opens the menu.
struct SettingsViewController::Menu {
  LocalizedString Title;
  std::vector<LocalizedString> Options;
  // Index into Options. It must be valid, since the lookups with at() throw otherwise.
  int32_t Current;
  std::function<void(int32_t)> Choose;  // also called if the player picks the current option
};

namespace {

// Text keys are in lower case, so "EU" is looked up as "region_eu". An empty id, as when no region
// is known, gives a dash instead of a key that doesn't exist.
LocalizedString RegionName(const std::string& id) {
  return id.empty() ? LocalizedString("-") : Localizer::Localize("region_" + core::utf8::ToLower(id));
}

// Google Play also counts as connected if its id is an email address: then the game was linked on another
// device.
bool IsConnected(const metagame::IMetagameSyncProvider& provider, const metagame::MetagameSyncClient& sync,
                 const metagame::MetagamePlayerCache& player) {
  // A login is necessary for all providers and enough for those not from Google. The two Google
  // types must be synced as well, so a Google sign-in that isn't linked to the game still shows as
  // disconnected.
  if (!provider.IsLogged()) return false;
  const auto type = provider.Is.Type;
  if (type != MetagameSyncProviderGooglePlay && type != MetagameSyncProviderGoogleSignIn) return true;
  return sync.IsSynced(type) || (type == MetagameSyncProviderGooglePlay &&
                                 player.GetSyncProviderId(type).find('@') != std::string::npos);
}

}  // namespace

SettingsViewController::SettingsViewController(const Services& services,
                                               std::shared_ptr<IWalletViewController> wallet)
    : TabBarItemViewController(SettingsView::Create()), _services(services), _wallet(std::move(wallet)) {
  // The view's updates drive the look of the provider buttons, which is why OnProvider can change
  // _isConnecting without refreshing them itself. Before Present has run, both button lists are
  // empty and the handler does nothing.
  TView().Updated.Add<&SettingsViewController::RefreshProviders>(this);
}

std::shared_ptr<SettingsViewController> CreateSettingsViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<SettingsViewController>(services, std::move(wallet));
}

// The order of the calls is the order of the groups. AddRegion, AddQuality and AddVipVisuals are
// called by AddChoices and share its group.
void SettingsViewController::Present() {
  // exchange returns the old value, so only the first call gets past this line. Without it,
  // showing the tab again would add all lines a second time.
  if (std::exchange(_loaded, true)) return;
  AddSwitches();
  AddProviders();
  if (_services->Configuration->RemoteConfiguration().EnableRedemptionCode) {
    TView().BeginGroup();
    AddButton("settings_redeem_code_label",
              [this] { Show(CreateRedeemCodeViewController(_services, _wallet)); });
  }
  AddChoices();
  AddSwipe();
  AddHelp();
  TView().TransitionEnter();
}

void SettingsViewController::Show(std::shared_ptr<ViewController> screen) {
  RootViewController->PresentViewController(std::move(screen));
}

// Does nothing if the services have no restart callback.
void SettingsViewController::Restart() {
  if (_services->RestartGame) _services->RestartGame();
}

// The kinds of lines

void SettingsViewController::AddButton(std::string_view textKey, std::function<void()> click) {
  SettingsButtonView& button = TView().ButtonAdd(textKey);
  // The button owns the connection to its click handler, so the controller needn't keep a list of
  // them.
  button.Own(button.Clicked.Add(std::move(click)));
}

void SettingsViewController::AddSwitch(std::string_view textKey, bool isOn, std::function<void(bool)> apply) {
  SettingsButtonView& button = TView().ButtonAdd(textKey);
  button.SetupToggle("button_off_label", "button_on_label", isOn);
  // The status is flipped before apply reads it, so apply gets the new state: a click on a switch
  // that is off calls apply(true).
  button.Own(button.Clicked.Add([&button, apply = std::move(apply)] {
    button.SetToggleStatus(!button.ToggleStatus());
    apply(button.ToggleStatus());
  }));
}

// Adds a line that shows the current option and opens a popup with all of them. The current index
// must lie within the options, or at() throws.
void SettingsViewController::AddMenu(std::string_view textKey, std::vector<LocalizedString> options,
                                     int32_t current, std::function<void(int32_t)> choose) {
  SettingsButtonView& button = TView().ButtonAdd(textKey);
  // Must come before the next statement, which moves the options away.
  button.SetOption(options.at(size_t(current)));
  const auto menu =
      std::make_shared<Menu>(Localizer::Localize(textKey), std::move(options), current, std::move(choose));
  button.Own(button.Clicked.Add([this, menu, &button] { Open(menu, &button).Forget(); }));
}

// Takes the menu by value, so that the coroutine shares ownership of it while the popup is open.
// Choose runs whenever the popup has closed, even if nothing was picked, since the popup then
// still reports the index it started with. Callbacks for which a needless change would be costly,
// such as a restart, therefore compare with the current value first.
core::Task<> SettingsViewController::Open(std::shared_ptr<Menu> menu, core::Ref<SettingsButtonView> button) {
  const auto popup = CreateSettingsContextMenuViewController(menu->Title, menu->Options, menu->Current);
  const core::Task<> closed = PresentUntilClosed(RootViewController, popup);
  co_await closed;
  menu->Current = popup->CurrentSelected();
  button->SetOption(menu->Options.at(size_t(menu->Current)));
  menu->Choose(menu->Current);
}

// Sound and touch

void SettingsViewController::AddSwitches() {
  // The handlers copy this instead of capturing the controller.
  const auto preferences = _services->Preferences;
  const configuration::RemoteConfiguration& remote = _services->Configuration->RemoteConfiguration();
  TView().BeginGroup();
  AddSwitch("settings_music_label", preferences->GetMusicEnabled(),
            [preferences](bool isOn) { preferences->EnableMusic(isOn); });
  AddSwitch("settings_sfx_label", preferences->GetSfxEnabled(),
            [preferences](bool isOn) { preferences->EnableSfx(isOn); });
  // The switch shows off if the device doesn't allow haptics, even if the setting itself is on.
  if (HapticService::NewFeatureEnabled())
    AddSwitch("settings_haptics_label", HapticService::HapticsAllowedOnDevice() && HapticService::Enabled(),
              HapticService::SetEnabled);
  // Returns from the whole method, so a switch added further down would vanish along with this
  // one.
  if (!remote.EnableStrokeTypeIndicator) return;
  const int32_t tour = _services->Caches->PlayerCache->HighestUnlockedTour().TourNumber;
  // A choice the player has saved wins. Without one, the indicator is on below the configured
  // tour: with a limit of 3, it starts on for tour 2 and off for tour 3.
  AddSwitch("stroke_type_indicator_label",
            preferences->GetStrokeTypeIndicatorEnabled().value_or(
                tour < remote.DisableDefaultStrokeTypeIndicatorAtTour),
            [preferences](bool isOn) { preferences->EnableStrokeTypeIndicator(isOn); });
}

// Login providers

void SettingsViewController::AddProviders() {
  // Without a sync client there are no provider lines at all. RefreshProviders relies on this: it
  // uses the client only inside its loops, and the lists stay empty here.
  if (!_services->Clients || !_services->Clients->Sync) return;
  for (const auto& provider : _services->Clients->Sync->Providers()) {
    if (!provider->IsEnabled()) continue;
    // The group starts with the first enabled provider, so that no empty group appears if none is
    // enabled. Both lists are checked because that first one may be of either kind.
    if (_providers.empty() && _brandedProviders.empty()) TView().BeginGroup();
    const auto click = [this, provider = core::Ref<Provider>(provider.get())] {
      OnProvider(provider).Forget();
    };
    // These providers bring a button design of their own and go into a separate list, since their
    // view type and their test for being connected differ.
    if (provider->Is.HasSystemButton) {
      ProviderButtonView& button =
          TView().AddProviderButton(_services->FeatureAssets->GetProviderAsset(provider->Is.Name));
      button.Own(button.Clicked.Add(click));
      _brandedProviders.emplace_back(provider.get(), &button);
      continue;
    }
    SettingsButtonView& button = TView().ButtonAdd(provider->Is.Name);
    button.SetupToggle("settings_disconnected", "settings_connected", false,
                       /*onlyTurnsOn=*/!provider->Is.CanLogin);
    button.Own(button.Clicked.Add(click));
    _providers.emplace_back(provider.get(), &button);
    // What follows is for Google Play alone: its mark, and an info button that explains how to
    // switch accounts.
    if (provider->Is.Type != MetagameSyncProviderGooglePlay) continue;
    // Index 0 puts the mark before the button's other children.
    CreateProviderMark(button, provider->Is.Type, 72).GetTransform().SetSiblingIndex(0);
    AnimatedButton& info = button.AddInfoButton();
    info.Own(info.Clicked.Add(
        [this] { Show(CreateSwitchAccountStepsPopupViewController(_services->Analytics)); }));
  }
  // The buttons above were created as disconnected, so show the true state at once.
  RefreshProviders();
}

// Disables all provider buttons while a login runs and shows which accounts are connected. Plain
// buttons follow IsConnected, for which a login alone can be enough; branded ones need both a
// login and a sync.
void SettingsViewController::RefreshProviders() {
  for (const auto& [provider, button] : _providers) {
    button->SetInteractable(!_isConnecting);
    button->SetToggleStatus(
        IsConnected(*provider, *_services->Clients->Sync, *_services->Caches->PlayerCache));
  }
  for (const auto& [provider, button] : _brandedProviders) {
    button->SetInteractable(!_isConnecting);
    button->RefreshState(provider->IsLogged() && _services->Clients->Sync->IsSynced(provider->Is.Type));
  }
}

// Logs out of a linked provider, or tells the player that this isn't possible; otherwise connects
// the account and shows its reward. The test here is stricter than IsConnected: a provider that is
// logged in but not synced may show as connected, yet a click on it starts connecting.
core::Task<> SettingsViewController::OnProvider(core::Ref<Provider> provider) {
  using enum AccountOutcome;
  const Services services = _services;
  const auto type = provider->Is.Type;
  if (provider->IsLogged() && services->Clients->Sync->IsSynced(type)) {
    if (provider->Is.CanLogout) co_return provider->Logout();
    const LocalizedString name = Localizer::Localize(provider->Is.Name);
    co_return ShowToast(services, "overlay_logout_message", {name});
  }
  // Set until the login has ended, so that RefreshProviders keeps the buttons disabled and no
  // second login starts meanwhile.
  _isConnecting = true;
  const auto analytics = services->Analytics;
  // Players still in onboarding link their account without asking for the prize.
  const auto connecting =
      ConnectAccount(services, RootViewController, type,
                     {.WantsPrize = services->Caches->TutorialCache->HasFinishedOnboarding()});
  const AccountOutcome outcome = co_await connecting;
  _isConnecting = false;
  // Reports how the login went, and once more when the reward for a new link has been opened.
  const auto report = [analytics, type](bool hasLoggedIn, bool isNew) {
    if (type == MetagameSyncProviderFacebook) analytics->SyncWithFacebook("settings", hasLoggedIn, isNew);
  };
  // A failure can come after the login itself went through, so in that case the provider is asked,
  // if it still exists. Of the other outcomes, only Refused counts as not logged in.
  report(outcome == Failed ? provider && provider->IsLogged() : outcome != Refused, /*isNew=*/false);
  // Only a new link earns bags, and the root controller may have gone during the wait.
  if (outcome != Linked || !RootViewController) co_return;
  const auto rewards = core::Make<RewardHandler>(services);
  rewards->Bind(*RootViewController);
  // Held until the coroutine ends, so it also covers the further bags opened at the bottom. For an
  // opened bag, the wallet is laid over the settings, shows the gains and is taken off again.
  const core::Connection gains = rewards->BagOpened.Add([this](const metagame::MetagameBagPrize& bag) {
    SettingsView& view = TView();
    const core::Vector3 place = view.GetTransform().Position();
    _wallet->AddStaticOnView(view);  // the profile hides the wallet otherwise
    // The completion holds the wallet itself but only a reference to the view, which may be gone
    // when the animation ends; hence the check.
    _wallet->ShowGains(bag.SoftCurrency(), bag.HardCurrency, {place.x, place.y},
                       core::Completion([wallet = _wallet, view = core::Ref<SettingsView>(&view)] {
                         if (view) wallet->RemoveFromView(*view);
                       }));
  });
  const core::Task<bool> opening = rewards->ShowNextPendingBag(metagame::RewardOrigin::AccountLink);
  const bool hasPresent = co_await opening;
  // With no bag pending, the new link isn't reported and there is nothing more to open.
  if (!hasPresent) co_return;
  report(/*hasLoggedIn=*/true, /*isNew=*/true);
  const core::Task<> others = rewards->ShowNextPendingBags(metagame::RewardOrigin::AccountLink);
  co_await others;
}

// How the game looks and where it is played

void SettingsViewController::AddChoices() {
  TView().BeginGroup();
  const auto supported = Localization::GetSupportedLanguages();
  // A copy of its own, because the menu's callback keeps the list and looks up the picked index in
  // it.
  const std::vector<LanguageInfo> languages(supported.begin(), supported.end());
  std::vector<LocalizedString> names;
  for (const LanguageInfo& language : languages) names.emplace_back(language.DisplayName, language.Language);
  const auto idOfSpoken = [] {  // returns "en" for kBoosterWording, too
    const LanguageInfo* const info = Localization::GetSelectedLanguageInfo();
    return info ? info->Id : "";
  };
  // If the spoken language isn't among those supported, the menu starts at the first one.
  const auto spoken = std::ranges::find(languages, idOfSpoken(), &LanguageInfo::Id);
  AddMenu("settings_language_label", names,
          spoken == languages.end() ? 0 : int32_t(spoken - languages.begin()),
          [this, languages, idOfSpoken](int32_t index) {
            std::string id = languages[size_t(index)].Id;
            // Must come before the swap below. idOfSpoken never returns kBoosterWording, so
            // comparing after the swap would restart the game even when English was picked again.
            if (id == idOfSpoken()) return;
            // The booster wording isn't a choice of its own in the menu: it takes the place of
            // English while the configuration enables it.
            if (id == "en" && _services->Configuration->RemoteConfiguration().StringsToBoosters.Enabled)
              id = kBoosterWording;
            Localization::SetPreferredLanguageAsync(id).Forget();
            if (support::DefaultCustomerSupport::Initialized()) {  // its window keeps its first language
              support::DefaultCustomerSupport::Reset();
              support::DefaultCustomerSupport::Initialize();
            }
            Restart();
          });
  AddRegion();
  AddQuality();
  AddVipVisuals();
}

// Index 0 stands for the automatic region and is stored as an empty id; the regions follow from 1.
// With eu and us in the list, a custom region us gives 1 + 1 = 2, and picking 2 reads regions[1],
// us again. A custom region that isn't in the list shows as automatic.
void SettingsViewController::AddRegion() {
  const auto cache = _services->Caches->RegionCache;
  if (!_services->Configuration->RemoteConfiguration().EnableCustomRegions || !cache->HasRegions()) return;
  const std::vector<std::string> regions = cache->Regions();
  // The automatic option also names the region it currently stands for, or a dash if there is
  // none.
  std::vector<LocalizedString> names{Localizer::Localize("region_auto", {RegionName(cache->AutoRegion())})};
  for (const std::string& region : regions) names.push_back(RegionName(region));
  const auto custom = std::ranges::find(regions, cache->CustomRegion());
  AddMenu("region_label", std::move(names),
          custom == regions.end() ? 0 : 1 + int32_t(custom - regions.begin()),
          [cache, regions](int32_t index) {
            cache->SetCustomRegion(index > 0 ? regions[size_t(index) - 1] : "");
          });
}

// Adds the quality menu and, if the configuration allows, those for resolution and frame rate.
// Only a new quality level restarts the game.
void SettingsViewController::AddQuality() {
  // Lists the localized names of levels 0 to count - 1, so an index in the menu is the level
  // itself.
  const auto nameAll = [](int32_t count, auto name) {
    std::vector<LocalizedString> names;
    for (int32_t level = 0; level < count; ++level)
      names.push_back(Localizer::Localize("settings_graphics_" + std::string(name(level))));
    return names;
  };
  AddMenu("settings_graphics_label",
          nameAll(QualityWrapper::NumberOfQualities(), QualityWrapper::QualityName), QualityWrapper::Level(),
          [this](int32_t level) {
            // Closing the menu without a change also ends up here and must not restart the game.
            if (level == QualityWrapper::Level()) return;
            QualityWrapper::SetQuality(level);
            Restart();
          });
  if (!_services->Configuration->RemoteConfiguration().QualitySettings.AdvancedQualitySettings) return;
  const auto session = _services->Caches->SessionCache;
  // A negative level can't index the options, so it shows as the first one.
  AddMenu("settings_resolution_label",
          nameAll(ResolutionWrapper::NumberOfResolutions(), ResolutionWrapper::ResolutionName),
          std::max(0, ResolutionWrapper::Level), [session](int32_t level) {
            if (level != ResolutionWrapper::Level) ResolutionWrapper::SetResolution(level, session.get());
          });
  // Frame rate names are shown as they come, without a lookup of a text key.
  std::vector<LocalizedString> rates;
  for (int32_t i = 0; i < FrameRateWrapper::NumberOfRefreshRates(); ++i)
    rates.emplace_back(FrameRateWrapper::FrameRateName(i));
  AddMenu("settings_fps_label", std::move(rates), FrameRateWrapper::Level, [session](int32_t index) {
    if (index != FrameRateWrapper::Level) FrameRateWrapper::SetFrameRateByIndex(index, session.get());
  });
}

// Only VIP players get this line. "On" is the first option, so index 0 means enabled, both for the
// preselection and in the callback.
void SettingsViewController::AddVipVisuals() {
  const metagame::VIPStatus& status = _services->Caches->VipStatusCache->VIPStatus();
  if (!status.IsVip) return;
  AddMenu("settings_vip_visuals_toggle",
          {Localizer::Localize("button_on_label"), Localizer::Localize("button_off_label")},
          status.VisualsEnabled ? 0 : 1, [this](int32_t index) { SetVipVisuals(index == 0).Forget(); });
}

// Saves the choice through a request and restarts only once that has succeeded; a failed one gives
// a toast and no restart.
core::Task<> SettingsViewController::SetVipVisuals(bool isOn) {
  const Services services = _services;
  if (isOn == services->Caches->VipStatusCache->VIPStatus().VisualsEnabled) co_return;
  const core::Task<> setting =
      metagame::MetagameVipStatusClient(services->ClientQueue).SetVisualsEnabled(isOn);
  // Waits for the end of the request, good or bad; the result is read from the task afterwards,
  // which is why it is kept in a variable.
  co_await setting.Ended();
  if (setting.HasSucceeded()) co_return Restart();
  ShowToast(services, "generic_request_error");
}

// Appears only after onboarding and if enabled. Shows the sensitivity as a percentage; a click
// leads to the practice where it is calibrated.
void SettingsViewController::AddSwipe() {
  const auto& swipe = _services->Configuration->RemoteConfiguration().SwipeCalibration;
  if (!swipe.Enabled || !_services->Caches->TutorialCache->HasFinishedOnboarding()) return;
  TView().BeginGroup();
  SettingsButtonView& button = TView().ButtonAdd("settings_swipe_label");
  // The saved value, or else the default, is kept within the configured range, as that may have
  // changed since it was saved. With a range of -0.5 to 0.5, a saved 0.7 becomes 0.5 and shows as
  // "+50%".
  const float sensitivity =
      core::Clamp(_services->Preferences->GetSwipeSensitivity().value_or(swipe.DefaultValue), swipe.MinRange,
                  swipe.MaxRange);
  const int32_t percent = core::RoundToInt32(sensitivity * 100);
  // to_string writes the minus but no plus, so that is added here: 0.15 gives "+15%", -0.2 gives
  // "-20%". Values that round to 0, such as 0.004, read as the default.
  button.SetOption(percent == 0 ? Localizer::Localize("label_default")
                                : LocalizedString((percent > 0 ? "+" : "") + std::to_string(percent) + "%"));
  button.Own(button.Clicked.Add(
      [this] { PlayPractice(RootViewController, _services, PracticeType::SwipeCalibration).Forget(); }));
}

// Legal pages, help and the account

void SettingsViewController::AddHelp() {
  const auto opener = device::MakeAddressOpener();
  TView().BeginGroup(2);
  AddButton("settings_tos_label", OpenPage(opener, "terms"));
  AddButton("settings_pp_label", OpenPage(opener, "privacy"));
  if (_services->Configuration->RemoteConfiguration().EnableCustomerSupport)
    AddButton("settings_cs_label", [] { support::DefaultCustomerSupport::ShowHelpCenter(); });
  AddButton("settings_parental_controls", [this] { OpenParentalControls(); });
  AddButton("dsa_appeal_button", [opener, this] {
    // Read at the click, not when the line is added, so the address is built from the
    // configuration and player id of that moment.
    const metagame::AppealsConfiguration& appeals = _services->Configs->PlayerConfig->AppealsConfiguration;
    opener->Open(appeals.GetPlayerAppealURL(_services->Caches->PlayerCache->PublicId()));
  });
  AddButton("settings_delete_account", [this] { Show(CreateAccountDeletePopupViewController(_services)); });
}

// Opens the platform's age settings, on iPhones only after the player has confirmed a popup.
void SettingsViewController::OpenParentalControls() {
  // Holds the platform rather than the controller, because the popup may run it later. Does
  // nothing if the platform or its age assurance is missing.
  const std::function open = [platform = _services->OrvanePlatform] {
    if (platform && platform->AgeAssurance) platform->AgeAssurance->OpenSettings();
  };
  if (device::Information().platform != device::Platform::IPhone) return open();
  using Make = GenericPopupFactory;
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupTwoButtons(
      {Localizer::Localize("settings_parental_controls"),
       Localizer::Localize("popup_parental_controls_message")},
      Make::CreateCancelButton(Localizer::Localize("button_cancel_label"), nullptr, theme::ButtonStyle::Blue),
      Make::CreateConfirmButton(Localizer::Localize("popup_go_to_settings"), open),
      Make::CreateCloseButton());
  Show(popup);
}

}  // namespace ui
