/*
 * Shows a tile for the tower of fortune while the tower is open, and opens the tower when it is
 * pressed. Present subscribes to the provider, draws the tile, starts the download of the assets
 * and settles a run left unfinished. Later changes come through Update and the provider's
 * observer, which both end in SetupTowerOfFortune. That method redraws the label when the entry
 * state differs from the one in _shown.
 */
#include "ui/screens/mainhub/home/tower_of_fortune_button.h"

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/rewards/player_rewarder.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/home/home_tile.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/mainhub/popups/tower_popups.h"
#include "ui/screens/tower/tower_assets.h"

namespace ui {

using metagame::TowerOfFortuneProvider;

TowerOfFortuneButton::TowerOfFortuneButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub),
      _assets(core::Make<TowerOfFortuneAssetsFactory>(hub->Services->AssetBundleLibrary)),
      _tile(&HomeTile::Create(home.Place(HomePlace::TowerOfFortune), "TowerOfFortune")) {
  _loader = &assets::CircularLoaderView::Create(_tile->GetTransform());
  _tile->Clicked.Add<&TowerOfFortuneButton::ShowTowerOfFortunePopup>(this);
}

TowerOfFortuneProvider& TowerOfFortuneButton::Tower() const {
  return *_hub->Services->Providers->TowerOfFortune;
}
int64_t TowerOfFortuneButton::Now() const { return _hub->Services->Clock->Now(); }

void TowerOfFortuneButton::Present() {
  // Subscribed before the pending run is ended below, so a change of the provider that follows
  // from it can reach the tile.
  Tower().AddObserverCallback<&TowerOfFortuneButton::OnTowerChanged>(this);
  SetupTowerOfFortune();
  LoadAssets().Forget();
  FinishPendingTowerOfFortune();
}

// This callback is added to the provider directly and not through Observe, so it has to be removed
// by hand. Otherwise the provider would keep calling into this part.
void TowerOfFortuneButton::Dismiss() {
  Tower().RemoveObserverCallback<&TowerOfFortuneButton::OnTowerChanged>(this);
}

// Downloads in the background. Only the tile shows a loader.
core::Task<> TowerOfFortuneButton::LoadAssets() {
  if (!IsOpen() || _assets->IsBundleDownloaded()) co_return;
  _loader->Present({_assets->AssetBundleName()}, _hub->Services->AssetBundleLibrary);
  const core::Task<bool> loading = _assets->LoadBundleAsync(_hub->Token);
  // Waits for the end of the download and doesn't look at its result, so the loader goes away
  // after a failed download too.
  co_await loading.Ended();
  loading.Forget();
  if (_loader) _loader->Dismiss();
}

bool TowerOfFortuneButton::IsOpen() const {
  return Tower().HasActiveInstance(Now()) && IsTowerOpenForPlayer(*_hub);
}

// The order of the checks is the order of precedence. A player in the middle of a run gets Playing
// even if a free entry is available, and a free entry comes before one by video. PaidEntry remains
// when nothing else applies.
TowerOfFortuneWidgetState TowerOfFortuneButton::GetTowerOfFortuneWidgetState() const {
  using enum TowerOfFortuneWidgetState;
  if (Tower().HasStartedPlaying()) return Playing;
  if (Tower().IsFreeEntry(Now())) return FreeEntry;
  return _hub->Services->Ads->CanEnterTowerOfFortune() ? AdsEntry : PaidEntry;
}

void TowerOfFortuneButton::SetupTowerOfFortune() {
  _tile->SetVisible(IsOpen());
  if (!IsOpen()) return;
  const TowerOfFortuneWidgetState state = GetTowerOfFortuneWidgetState();
  // Skips the lookup of sprite and text when nothing has changed. On the first call _shown is
  // empty and differs from any state, so the tile gets its look.
  if (std::exchange(_shown, state) == state) return;
  struct Look {
    const char *icon, *textKey;
    core::Color color;
  };
  // Indexed by the state, so the rows have to keep the order FreeEntry, Playing, PaidEntry,
  // AdsEntry. The assertion below checks their number but not their order.
  static constexpr Look looks[] = {{"mystery", "tower_button_free", theme::Gain},
                                   {"mystery", "cell_dialog_play", core::Color::White},
                                   {"mystery", "cell_dialog_play", core::Color::White},
                                   {"mystery", "tower_button_video", theme::PaleGold}};
  static_assert(std::size(looks) == core::MemberCount<TowerOfFortuneWidgetState>());
  const Look& look = looks[size_t(state)];
  _tile->Show(Sprites::Find(look.icon), ToUpper(Localizer::Localize(look.textKey)), look.color);
}

// Ends a run that the player has left. Its prizes are lost. Operators may give players some time to resume
// the run. If its tower is over, the prizes wait for the home screen's popup instead.
void TowerOfFortuneButton::FinishPendingTowerOfFortune() {
  const TowerOfFortuneProvider& tower = Tower();
  const auto& settings = _hub->Services->Configuration->RemoteConfiguration().TowerOfFortuneConfiguration;
  // A run is left alone if its rewards are pending or it is ready to end. With
  // DisableLoseRewardsOnQuit it also stays until the session time limit is exceeded. Without that
  // setting the time doesn't matter, and the run ends at once.
  if (!IsOpen() || !tower.HasStartedPlaying() || tower.ReadyToEndTowerOfFortune() ||
      tower.CheckPendingRewards() ||
      (settings.DisableLoseRewardsOnQuit && !tower.CheckExceededSessionTimeLimit(Now())))
    return;
  const Services& services = _hub->Services;
  services->Providers->FinishTowerOfFortune(services->RewardClaimer, /*forceLoseRewards=*/true).Forget();
}

void TowerOfFortuneButton::TryOpenTowerOfFortunePopup() {
  // Callers come here without pressing the tile, so they may ask while the tower is closed. The
  // tile itself is hidden then.
  if (IsOpen()) ShowTowerOfFortunePopup();
}

void TowerOfFortuneButton::ShowTowerOfFortunePopup() {
  _hub->Home->Popups().ShowAfterRemoteCharacters([hub = _hub] {
    if (hub) OpenTowerOfFortune(*hub).Forget();
  });
}

}  // namespace ui
