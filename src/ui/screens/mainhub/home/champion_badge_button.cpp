/*
 * Shows the champion badge on a home tile, with a progress bar and a caption that depends on
 * whether the badge is new, for sale or still filling. A change in the badge cache first reports a
 * newly received badge, then sets up the tile and then the picture, while changes to the player or
 * inventory only redraw the picture. Update repeats the tile's setup while the tile is visible,
 * since its time left runs down without any cache change. A click opens the badge's popup.
 */
#include "ui/screens/mainhub/home/champion_badge_button.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/preferences.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/mainhub/home/home_tile.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/screens/offers/champion_badge_popup.h"
#include "ui/screens/offers/champion_badge_view.h"

namespace ui {

using metagame::MetagameChampionBadgeCache;

ChampionBadgeButton::ChampionBadgeButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _tile(&HomeTile::Create(home.Place(HomePlace::ChampionBadge), "ChampionBadge")) {
  _tile->Clicked.Add<&ChampionBadgeButton::OpenChampionBadgeView>(this);
  _badge = &theme::Pin(ChampionBadgeView::Create(*_tile, 140), {0.5f, 1}, {0, -74}, {140, 140});
  // As the first child, the badge is drawn behind the tile's other parts, such as the progress bar
  // added below.
  theme::RectOf(*_badge).SetAsFirst();
  // The badge view takes the place of the tile's own picture, which is why the calls to Show pass
  // no sprite.
  _tile->Picture().GetObject().SetActive(false);
  _progress = &theme::CreateProgressBar(*_tile);
  // Stretches the bar along the tile's lower edge, 14 in from either side and 20 high, from 58 to
  // 78.
  _progress->GetRect().SetAnchors({0, 0}, {1, 0});
  _progress->GetRect().SetOffsets({14, 58}, {-14, 78});
  // Stays hidden until the cache reports a badge, and for good if Present returns early.
  _tile->SetVisible(false);
}

void ChampionBadgeButton::Present() {
  // CoinsPiggyBankButton uses the same place and makes the opposite check, so only one of the two
  // ever observes its cache and shows its tile.
  if (_hub->Services->Configuration->RemoteConfiguration().CoinsPiggyBank.Enabled) return;
  Observe(_hub->Services->Caches->ChampionBadgeCache->AddCacheObserverCallback([this](const auto&) {
    CheckChampionBadgeReceived();
    SetupChampionBadgeButton();
    SetupBadge();
  }));
  const auto showPicture = [this](const auto&) { SetupBadge(); };
  Observe(_hub->Services->Caches->PlayerCache->AddCacheObserverCallback(showPicture, /*addOnly=*/true));
  Observe(
      _hub->Services->Caches->PlayerInventoryCache->AddCacheObserverCallback(showPicture, /*addOnly=*/true));
}

// Also called when the player's picture or champion changes, because the badge shows one of them.
void ChampionBadgeButton::SetupBadge() {
  const MetagameChampionBadgeCache& badge = *_hub->Services->Caches->ChampionBadgeCache;
  if (badge.CurrentBadge())
    _badge->Setup(_hub->Services, ChampionBadgeAssets::Of(_hub->Services, badge.Current().Level));
}

void ChampionBadgeButton::Update() {
  // A hidden tile is skipped, so only the badge cache's observer can bring it back.
  if (_tile->GetObject().IsActive()) SetupChampionBadgeButton();
}

void ChampionBadgeButton::SetupChampionBadgeButton() {
  const MetagameChampionBadgeCache& badge = *_hub->Services->Caches->ChampionBadgeCache;
  const metagame::ChampionBadge* current = badge.CurrentBadge();
  // Visibility is settled before the null check, so a badge that has gone also hides its tile. The
  // code after the check may rely on a current badge.
  _tile->SetVisible(current && !badge.IsLastChance());
  if (!current) return;
  _progress->filling = theme::BarFilling(badge.CannotBuy() ? theme::Tone::Orange : theme::Tone::Green);
  _progress->value = badge.Progression();
  // The first match wins. News of an unlock comes before the sale of a full badge, which shows its
  // time left or, at zero seconds, the last-chance title. Then comes a badge that can be bought
  // before it is full. Otherwise the caption counts the gems, such as "120/300".
  if (badge.HasJustUnlocked())
    _tile->Show(nullptr, Localizer::Localize("champion_badge_button_new"), theme::Gain);
  else if (badge.CanBuyAndIsFull() && !badge.ChampionBadgeInstanceActive())
    _tile->Show(nullptr,
                badge.SecondsToExpire() > 0
                    ? LocalizedString(MetagameUtil::PrettyStringFromSeconds(badge.SecondsToExpire()))
                    : Localizer::Localize("champion_badge_popup_title_lastchance"),
                theme::Gain);
  else if (badge.CanBuyWithoutBeingFull())
    _tile->Show(nullptr, Localizer::Localize("get_now"), theme::Gain);
  else
    _tile->Show(nullptr,
                LocalizedString(core::FormatPositional(
                    "{0}/{1}", {badge.Current().HardCurrency, current->MaxHardCurrency})),
                theme::PaleGold);
}

// Reports each badge once, even if the game has been restarted since.
void ChampionBadgeButton::CheckChampionBadgeReceived() const {
  const MetagameChampionBadgeCache& badge = *_hub->Services->Caches->ChampionBadgeCache;
  const std::pair<const char*, int32_t> seen[] = {{"ChampionBadgeHasBadge", badge.HasBadge()},
                                                  {"ChampionBadgeLevel", badge.Current().Level},
                                                  {"ChampionBadgeRefuseCount", badge.Current().RefuseCount}};
  // One differing value is enough to go on, so a new level or another refusal counts as a change
  // even if the player had a badge before.
  if (std::ranges::all_of(
          seen, [](const auto& value) { return core::Preferences::GetInt(value.first) == value.second; }))
    return;
  // The values are stored even when there is no badge. If a badge goes away, the first value
  // becomes 0, and a later badge with the same level and refusals still differs and is reported.
  for (const auto& [key, value] : seen) core::Preferences::SetInt(key, value);
  // Saved before the report goes out, so a game that closes right afterwards does not report the
  // same badge again.
  core::Preferences::Save();
  if (badge.HasBadge())
    _hub->Services->Analytics->ChampionBadgeReceived(
        {badge.Current().Level, badge.Group(), badge.Current().TourId}, "MainScreen");
}

void ChampionBadgeButton::OpenChampionBadgeView() {
  _hub->Hub->PresentViewController(
      CreateChampionBadgePopupViewController(_hub->Services, _hub->Wallet, "MainScreen"));
}

}  // namespace ui
