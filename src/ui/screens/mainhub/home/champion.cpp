/*
 * Shows the active deck's champion on a plate with its name and trophies, and opens the lineup
 * when the plate or the champion is touched. The plate only displays what Setup hands it and
 * passes its clicks on through its own event. Champion reads the caches, fills the plate again
 * whenever the inventory or the trophies change, and sends both kinds of touch to one handler.
 */
#include "ui/screens/mainhub/home/champion.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/theme/widgets.h"

namespace ui {

TrophyCounterView& TrophyCounterView::Create(core::Transform& place) {
  Image& plate = theme::CreatePanel(place, {}, theme::DarkPanel);
  plate.surface.Round(42);
  plate.GetRect().Fill();
  auto& view = plate.GetObject().Add<TrophyCounterView>();
  view._trophyIcon = &theme::Pin(theme::CreateIcon(plate, "trophy"), {0, 0.5f}, {50, 0}, {60, 60});
  view._starIcon = &theme::Pin(theme::CreateIcon(plate, "star"), {0, 0.5f}, {0, 36}, {56, 56});
  theme::Lettering name = theme::Strong().At(Align::Left);
  name.style.leastScale = 0.55f;  // so that "Young Zora" fits
  view._name = &theme::CreateText(plate, "", name);
  view._name->GetRect().Fill(94, 0, 130, 0);
  view._trophies = &theme::CreateText(plate, "", theme::Strong(theme::PaleGold).At(Align::Right));
  view._trophies->GetRect().Fill(260, 0, 34, 0);
  // The button sits on the plate's own object and its click is forwarded to the view's event, so
  // users of the view subscribe there and need not know about the button.
  plate.GetObject().Add<AnimatedButton>().Clicked.Add<&TrophyCounterView::Clicked>(&view);
  return view;
}

// Can be called repeatedly, as each call sets both texts, the star and the icon anew. A crown
// stands in for the trophy on the grand tour.
void TrophyCounterView::Setup(std::string_view characterName, int32_t trophies, bool isStar,
                              bool isGrandTour) {
  _name->SetText(characterName);
  _trophies->SetText(std::to_string(trophies));
  _starIcon->GetObject().SetActive(isStar);
  _trophyIcon->sprite = Sprites::Find(isGrandTour ? "crown" : "trophy");
}

Champion::Champion(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _trophyCounterView(&TrophyCounterView::Create(home.Place(HomePlace::TrophyCounter))) {
  _trophyCounterView->Clicked.Add<&Champion::HandleCenterButtonClick>(this);
  core::SceneObject& character = home.Place(HomePlace::Character).GetObject();
  character.Add<TouchArea>();
  auto& button = character.Add<AnimatedButton>();
  // A factor of 1 keeps the champion at its size while it is pressed.
  button.ScaleFactor = 1;
  button.Clicked.Add<&Champion::HandleCenterButtonClick>(this);
}

// Either cache can make the plate outdated: the inventory when another deck or champion is chosen,
// the trophy cache when the count changes. Both therefore rebuild the whole plate from the caches
// and ignore the observer's argument.
void Champion::Present() {
  const auto caches = _hub->Services->Caches;
  const auto show = [this](const auto&) { SetupTrophyCounterView(); };
  Observe(caches->PlayerInventoryCache->AddCacheObserverCallback(show));
  Observe(caches->CharacterTrophyCache->AddCacheObserverCallback(show, /*addOnly=*/true));
}

void Champion::SetupTrophyCounterView() {
  const auto caches = _hub->Services->Caches;
  // There is no active deck to ask for a champion yet, so the plate keeps what it shows until the
  // inventory changes.
  if (caches->PlayerInventoryCache->GetDecks().empty()) return;
  const std::string character(caches->PlayerInventoryCache->ActiveDeck().CharacterItemId());
  const int32_t trophies = caches->CharacterTrophyCache->GetTrophies(character);
  _trophyCounterView->Setup(ToUpper(_hub->Services->ItemAssets->GetItemName(character)).Text, trophies,
                            caches->CharacterTrophyCache->IsStar(character),
                            caches->TrophyRoadCache->IsCharacterTrophiesOnGrandTour(trophies));
}

// The lineup opens on every touch, but reports are thinned out. Touches at seconds 100, 103 and
// 106 send reports at 100 and 106, because a skipped touch does not move the stored time.
void Champion::HandleCenterButtonClick() {
  constexpr int64_t pause = 5;  // seconds between reports; players may tap more often
  const int64_t now = _hub->Services->Clock->Now();
  if (now - _lastClickReported >= pause) {
    _lastClickReported = now;
    _hub->Services->Analytics->ClickedCenterMainMenu();
  }
  ShowLineup(*_hub->Hub);
}

}  // namespace ui
