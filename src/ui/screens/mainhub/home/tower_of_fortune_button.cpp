#include "ui/screens/mainhub/home/tower_of_fortune_button.h"

#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/to_come.h"
#include "ui/screens/mainhub/home/home_tile.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"

namespace ui {

using metagame::TowerOfFortuneProvider;

static int64_t NumberOr0(const json::Value& value) { return value.IsNull() ? 0 : value.Int(); }

TowerOfFortuneButton::TowerOfFortuneButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _tile(&HomeTile::Create(home.Place(HomePlace::TowerOfFortune), "TowerOfFortune")) {
  _tile->Clicked.Add<&TowerOfFortuneButton::ShowTowerOfFortunePopup>(this);
}

TowerOfFortuneProvider& TowerOfFortuneButton::Tower() const {
  return *_hub->Services->Providers->TowerOfFortune;
}
int64_t TowerOfFortuneButton::Now() const { return _hub->Services->Clock->Now(); }

void TowerOfFortuneButton::Present() {
  Tower().AddObserverCallback<&TowerOfFortuneButton::OnTowerChanged>(this);
  SetupTowerOfFortune();
  FinishPendingTowerOfFortune();
}

void TowerOfFortuneButton::Dismiss() {
  Tower().RemoveObserverCallback<&TowerOfFortuneButton::OnTowerChanged>(this);
}

bool TowerOfFortuneButton::CheckTowerOfFortuneEnabledForPlayer() const {
  const Services& services = _hub->Services;
  const auto& settings = services->Configuration->RemoteConfiguration().TowerOfFortuneConfiguration;
  const metagame::TourConfig& first = services->Configs->TourConfig->GetTourById(settings.MinimumTourId);
  return settings.Enabled &&
         services->Caches->PlayerCache->HighestUnlockedTour().TourNumber >= first.TourNumber;
}

TowerOfFortuneWidgetState TowerOfFortuneButton::GetTowerOfFortuneWidgetState() const {
  using enum TowerOfFortuneWidgetState;
  if (Tower().HasStartedPlaying()) return Playing;
  const auto cost = Tower().GetEntryCost(Now());
  const int64_t tickets = NumberOr0(Tower().GetMetadataValue("playerRemainingTickets"));
  if (Tower().GetRemainingFreeEntries(Now()) > 0 || tickets > 0 || (cost && cost->IsFree())) return FreeEntry;
  return _hub->Services->Ads->CanEnterTowerOfFortune() ? AdsEntry : PaidEntry;
}

void TowerOfFortuneButton::SetupTowerOfFortune() {
  const bool isOpen = Tower().HasActiveInstance(Now()) && CheckTowerOfFortuneEnabledForPlayer();
  _tile->SetVisible(isOpen);
  if (!isOpen) return;
  const TowerOfFortuneWidgetState state = GetTowerOfFortuneWidgetState();
  if (std::exchange(_shown, state) == state) return;
  struct Look {
    const char *icon, *textKey;
    core::Color color;
  };
  static constexpr Look looks[] = {{"mystery", "tower_button_free", theme::Gain},
                                   {"mystery", "cell_dialog_play", core::Color::White},
                                   {"mystery", "cell_dialog_play", core::Color::White},
                                   {"mystery", "tower_button_video", theme::PaleGold}};
  const Look& look = looks[size_t(state)];
  _tile->Show(Sprites::Find(look.icon), ToUpper(Localizer::Localize(look.textKey)), look.color);
}

bool TowerOfFortuneButton::HasExceededSessionTimeLimit() const {
  constexpr int64_t second = 1'000'000'000;  // of the limit's nanoseconds
  const int64_t limit = NumberOr0(Tower().GetMetadataValue("sessionMaximumDuration"));
  return limit >= second && Tower().GetEntryStartTime() > 0 &&
         Tower().GetEntryStartTime() + limit / second < Now();
}

// Its prizes are lost. Operators may let players go on instead, for a while.
void TowerOfFortuneButton::FinishPendingTowerOfFortune() {
  const TowerOfFortuneProvider& tower = Tower();
  const auto& settings = _hub->Services->Configuration->RemoteConfiguration().TowerOfFortuneConfiguration;
  if (!CheckTowerOfFortuneEnabledForPlayer() || !tower.HasActiveInstance(Now()) ||
      !tower.HasStartedPlaying() || tower.ReadyToEndTowerOfFortune() ||
      (settings.DisableLoseRewardsOnQuit && !HasExceededSessionTimeLimit()))
    return;
  const auto claimer = _hub->Services->RewardClaimer;
  Tower()
      .FinishTowerOfFortune(
          [claimer](const auto& rewards, const auto& answer) { claimer->ClaimRewards(rewards, answer); },
          /*forceLoseRewards=*/true)
      .Forget();
}

void TowerOfFortuneButton::TryOpenTowerOfFortunePopup() {
  if (Tower().HasActiveInstance(Now()) || CheckTowerOfFortuneEnabledForPlayer()) ShowTowerOfFortunePopup();
}

void TowerOfFortuneButton::ShowTowerOfFortunePopup() {
  _hub->Home->Popups().ShowAfterRemoteCharacters([] { ToCome("CreateTowerOfFortuneViewController"); });
}

}  // namespace ui
