/*
 * Builds the popup hub around a player's profile. Both public factories end in the static Create,
 * which compares the requested id with the player cache and from that decides between a lone
 * profile without a tab bar and three tabs. The wallet is made first because the tabs share it.
 */
#include "ui/screens/profile/profile_hub.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/match_log/match_log.h"
#include "ui/screens/settings/settings.h"

namespace ui {

ProfileHubView& ProfileHubView::Create() {
  auto& view = TabbedScreenView::Create<ProfileHubView>("ProfileHubView");
  view.SetupAsPopup("profile_label");
  return view;
}

ProfileHubViewController::ProfileHubViewController(int32_t initialTab)
    : TabBarViewController(ProfileHubView::Create()), _initialTab(initialTab) {
  TView().BackClicked.Add<&ProfileHubViewController::Back>(this);
  TView().TabClicked.Add<&ProfileHubViewController::OnTab>(this);
}

// The check keeps a tab that is already open from being replaced by the initial one when the hub
// is presented again.
void ProfileHubViewController::Present() {
  if (IsTabNotInitialized()) ShowInitial(_initialTab);
}

// A controller presented over the hub gets the key first; the hub closes only when there is none.
void ProfileHubViewController::OnApplicationBackKeyPressed() {
  if (const Pointer above = PresentedViewController()) return above->OnApplicationBackKeyPressed();
  Back();
}

static std::shared_ptr<ProfileHubViewController> Create(const Services& services, ProfileOptions options,
                                                        ProfileTab tab) {
  // Must be read before the options are moved into the profile controller below.
  const bool isOwn = options.PlayerId == services->Caches->PlayerCache->PublicId();
  auto hub = core::Make<ProfileHubViewController>(int32_t(tab));
  const auto wallet = CreateWalletViewController(services);
  hub->AttachViewController(wallet, RelativeViewPlacement::Above);
  wallet->AddHiddenOnView(hub->TView());  // the wallet only shows over screens that sell something
  hub->AddTab(core::Make<ProfileViewController>(services, wallet, std::move(options)),
              Localizer::Localize("profile_label"));
  hub->TView().SetTabBarActive(isOwn);
  if (!isOwn) return hub;
  // The order of these calls has to match ProfileTab, whose value is used as the index of the
  // initial tab: Settings is 2, so it must be added third.
  hub->AddTab(CreateMatchLogViewController(services, wallet), Localizer::Localize("match_history"));
  hub->AddTab(CreateSettingsViewController(services, wallet), Localizer::Localize("settings_title"));
  return hub;
}

std::shared_ptr<ProfileHubViewController> CreateProfilePopupHubViewController(const Services& services,
                                                                              ProfileOptions options) {
  return Create(services, std::move(options), ProfileTab::Profile);
}
std::shared_ptr<ProfileHubViewController> CreateProfilePopupHubViewController(const Services& services,
                                                                              ProfileTab tab) {
  // Filling in the player's own id makes Create add the tabs that Matches and Settings refer to.
  return Create(services, {.PlayerId = services->Caches->PlayerCache->PublicId()}, tab);
}

}  // namespace ui
