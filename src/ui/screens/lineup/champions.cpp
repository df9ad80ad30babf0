/*
 * Runs the champions tab of the hub, which shows one of three screens: the grid, a lineup, or the
 * choice of the star champion. Other code stores a request first and then shows the tab; `Present`
 * uses up the stored champion and opens that lineup, or else the grid. `_shownFromGrid` remembers
 * which champion was opened from the grid, and so decides where back leads and where the grid
 * scrolls to. The wildcard tutorial and the wildcard nudge hang on the same screen changes, with
 * the tutorial going first.
 */
#include "ui/screens/lineup/champions.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/lineup/equip_champion.h"
#include "ui/screens/lineup/lineup.h"
#include "ui/screens/mainhub/hub_tabs.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/booster_popups.h"
#include "ui/screens/trophyroad/choose_star_champion.h"
#include "ui/screens/trophyroad/star_champion_widgets.h"

namespace ui {

ChampionsViewController::ChampionsViewController(const HubRef& hub)
    : HubStage(hub, "ChampionsView"), _selectChampionTutorial(hub, *this) {
  _inventoryChanged = _hub->Services->Caches->PlayerInventoryCache->AddCacheObserverCallback(
      [this](const auto&) { SetCardBadges(); });
}

LineupViewController* ChampionsViewController::Lineup() const {
  return dynamic_cast<LineupViewController*>(Screen().get());
}

void ChampionsViewController::Present() {
  _hub->Services->Analytics->StartMarker("ChampionsView");
  const std::string_view active =
      _hub->Services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId();
  // Emptied as it is read, so a request counts for one presentation. The next one starts with the
  // grid again unless a new champion was stored.
  const std::string chosen = std::exchange(_selectedCharacterId, "");
  if (chosen.empty()) {
    _hub->Services->Analytics->SendClickedChampionTab(active);
    return PresentEquipChampionView();
  }
  _hub->Services->Analytics->SendClickedOnChampionMainHub(active);
  PresentLineupView(chosen);
}

void ChampionsViewController::PresentEquipChampionView() {
  // Clearing this makes the next back from the grid lead to the main menu. The old value is used
  // below to scroll to the champion the player came from, unless the star button is asked for,
  // which goes first.
  const std::string shown = std::exchange(_shownFromGrid, "");
  const auto grid = core::Make<EquipChampionViewController>(_hub->Services);
  grid->LineupOpened.Add<&ChampionsViewController::OpenLineup>(this);
  grid->StarChampionChoiceOpened.Add<&ChampionsViewController::PresentChooseStarChampionView>(this);
  ShowScreen(grid, ExitControl::Tabs);
  if (std::exchange(_showsStarButton, false))
    grid->TView().ScrollTo(grid->TView().ButtonChangeStarChampion());
  else if (const ItemCardView* const card = grid->GetCard(shown))
    grid->TView().ScrollTo(*card);
  SuggestWildcards();
}

// Suggests using wildcards if the player can't hold any more. Does so only once, and never on top of another
// screen.
void ChampionsViewController::SuggestWildcards() {
  const bool isLearning =
      _selectChampionTutorial.IsRunning() || (_useWildcardsTutorial && !_useWildcardsTutorial->HasEnded());
  if (_hasSuggestedWildcards || isLearning || _hub->Hub->Presenting() || !IsWildcardCapNudgeDue(*_hub))
    return;
  // `Dismiss` leaves this set, so coming back to the tab doesn't bring the nudge up again.
  _hasSuggestedWildcards = true;
  _hub->Services->Analytics->PriorityPopUpShown(core::Name(MainHubTrigger::WildcardCapNudge), "None",
                                                /*isForced=*/false);
  ShowWildcardCapNudge(*_hub).Forget();
}

// Storing the champion is what makes back return to the grid. A lineup opened by `Present` skips
// this, so back leads home from there.
void ChampionsViewController::OpenLineup(const std::string& characterId) {
  _shownFromGrid = characterId;
  PresentLineupView(_shownFromGrid);
}

void ChampionsViewController::PresentLineupView(const std::string& characterId) {
  const auto lineup = core::Make<LineupViewController>(_hub, characterId);
  ShowScreen(lineup, ExitControl::Button);
  if (_useWildcardsTutorial) _useWildcardsTutorial->OnLineupPresented(*lineup);
  // An open sub view can hold the suggestion back, so it is tried again once that view closes.
  lineup->CardSubViewClosed.Add<&ChampionsViewController::SuggestWildcards>(this);
  SuggestWildcards();
}

void ChampionsViewController::PresentChooseStarChampionView() {
  const auto choice = core::Make<ChooseStarChampionViewController>(_hub);
  // After a change, the grid opens without the scroll to the star button. `OnBack` asks for that
  // scroll when the player leaves the choice.
  choice->Changed.Add<&ChampionsViewController::PresentEquipChampionView>(this);
  ShowScreen(choice, ExitControl::Button);
}

// Cards other than champions count as part of whichever lineup is open. Champions are compared by
// their primary form, so a lineup that shows the secondary form matches the primary id, too.
bool ChampionsViewController::ShowsLineupOf(const std::string& itemId) const {
  const metagame::ItemConfigCollection& items = *_hub->Services->Configs->ItemsConfig;
  const LineupViewController* const lineup = Lineup();
  return lineup &&
         (!items.GetItemConfig(itemId).IsCharacter() ||
          items.ResolvePrimary(itemId) == items.ResolvePrimary(lineup->ActiveDeck().CharacterItemId()));
}

void ChampionsViewController::StartUseWildcardsTutorial(UseWildcardsTutorial::Target target) {
  const std::string itemId = target.ItemId;
  // Must exist before `ShowLineup` runs, because `PresentLineupView` hands the new lineup to this
  // tutorial. `target` is moved here, which is why its id was copied first.
  _useWildcardsTutorial = core::Make<UseWildcardsTutorial>(_hub, std::move(target));
  if (ShowsLineupOf(itemId)) return _useWildcardsTutorial->OnLineupPresented(*Lineup());
  const bool isChampion = _hub->Services->Configs->ItemsConfig->GetItemConfig(itemId).IsCharacter();
  ShowLineup(*_hub->Hub, isChampion ? itemId : "");
}

void ChampionsViewController::OnBack() {
  if (dynamic_cast<ChooseStarChampionViewController*>(Screen().get())) {
    _showsStarButton = true;
    return PresentEquipChampionView();
  }
  const std::string_view active =
      _hub->Services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId();
  // Has to come before `PresentEquipChampionView`, which clears `_shownFromGrid`.
  _hub->Services->Analytics->SendClickedBackInsideChampion(active,
                                                           _shownFromGrid.empty() ? active : _shownFromGrid);
  if (_shownFromGrid.empty()) return _hub->Hub->Show(MainHubTab::MainMenu);
  PresentEquipChampionView();
}

void ChampionsViewController::Dismiss() {
  if (const auto tutorial = std::exchange(_useWildcardsTutorial, nullptr)) tutorial->AbandonOnLeftTab();
  _shownFromGrid.clear();
  _showsStarButton = false;
  _hub->Services->Analytics->StopMarker("ChampionsView");
  HubStage::Dismiss();
}

// Announces new champions. For other cards, the badge counts the new ones, or else possible upgrades.
void ChampionsViewController::SetCardBadges() {
  MainHubTabBarItemView* const button = FindTabItem(_hub, MainHubTab::Champions);
  if (!button) return;
  const metagame::PlayerInventoryCache& inventory = *_hub->Services->Caches->PlayerInventoryCache;
  const int32_t newChampions = inventory.GetNewCardsCount(metagame::ItemType::CHARACTER);
  if (newChampions > 0)
    button->ActivateMessage(Localizer::Localize("tab_bar_new_champion"));
  else
    button->DeactivateMessage();
  // With 5 new cards of which 2 are champions, the champions get the message and the red badge
  // says 3. Green upgrades appear only when that remainder is 0.
  if (const int32_t newCards = inventory.GetNewCardsCount() - newChampions; newCards > 0)
    button->ActivateBadge(std::to_string(newCards), BadgeColor::Red);
  else if (const int32_t upgrades = inventory.GetUpgradesAvailable(); upgrades > 0)
    button->ActivateBadge(std::to_string(upgrades), BadgeColor::Green);
  else
    button->DeactivateBadge();
}

// If the tab is shown already, the lineup opens on top of its history and back leads to the grid.
// Otherwise the champion is stored before `Show`, since `Present` looks for it.
void ShowLineup(MainHubViewController& hub, std::string characterId) {
  if (characterId.empty())
    characterId = hub.Context()->Services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId();
  const auto tab = hub.GetViewControllerByType<ChampionsViewController>();
  if (hub.IsShown(MainHubTab::Champions)) return tab->OpenLineup(characterId);
  if (tab) tab->SetLineupInitialState(std::move(characterId));
  hub.Show(MainHubTab::Champions);
}

void ShowStarChampionChange(MainHubViewController& hub) {
  if (const auto tab = hub.GetViewControllerByType<ChampionsViewController>())
    tab->SetChooseStarChampionInitialState();
  hub.Show(MainHubTab::Champions);
}

}  // namespace ui
