/*
 * Runs a guide driven by events, with the overlay as its state: while _overlay is set the guide is
 * running, and handlers that move the highlight return at once when it isn't. The constructor
 * connects it to the champions stage, the hub's tabs, home's popups and the inventory. It begins
 * after the popups have finished; tab changes and newly shown screens then move the highlight.
 * Coming home with a champion other than the remembered one completes the lesson.
 */
#include "ui/screens/tutorial/select_champion_tutorial.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/dispatch_queue.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "ui/cards/item_card_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/equip_champion.h"
#include "ui/screens/lineup/lineup.h"
#include "ui/screens/mainhub/home/play_button.h"
#include "ui/screens/mainhub/hub_stage.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/tutorial/tutorial_overlay.h"

namespace ui {

using Hand = TutorialOverlayConfig::HandState;
using metagame::Tutorials;

// Returns a copy, so _championBefore keeps its value when the deck changes.
static std::string ActiveChampion(const HubRef& hub) {
  return std::string(hub->Services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId());
}

// The members are declared in this order, so _championBefore is set before the inventory callback
// that compares with it is connected.
SelectChampionTutorial::SelectChampionTutorial(const HubRef& hub, HubStage& champions)
    : _hub(hub),
      _tutorials(hub->Services->Caches->TutorialCache),
      _champions(champions),
      _championBefore(ActiveChampion(hub)),
      _inventoryChanged(hub->Services->Caches->PlayerInventoryCache->AddCacheObserverCallback(
          [this](const auto&) { OnInventoryChanged(); }, /*addOnly=*/true)) {
  champions.ScreenShown.Add<&SelectChampionTutorial::OnScreenShown>(this);
  hub->Hub->TabIndexChanged.Add<&SelectChampionTutorial::OnMainHubTabChange>(this);
  hub->Home->Popups().Finished.Add<&SelectChampionTutorial::OnPopupsFinished>(this);
}

SelectChampionTutorial::~SelectChampionTutorial() { End(); }

bool SelectChampionTutorial::HasToShowTutorial() const {
  // With two champions unlocked and step 0 open the guide is due; with one champion, or once step
  // 0 is finished, it isn't.
  return _hub->Services->Caches->PlayerInventoryCache->CharacterUnlockedCount() > 1 &&
         _tutorials->GetTutorialStep(Tutorials::UnlockChampionTutorial) < 1;
}

void SelectChampionTutorial::Finish() {
  CreateTutorialClient(_hub->Services)->FinishTutorialStep(Tutorials::UnlockChampionTutorial, 0).Forget();
}

void SelectChampionTutorial::OnInventoryChanged() {
  // A running guide judges the change itself when the player comes home. Otherwise, a new active
  // champion shows that the player can select one, and the step is finished without the guide.
  if (IsRunning() || ActiveChampion(_hub) == _championBefore) return;
  _championBefore = ActiveChampion(_hub);
  if (HasToShowTutorial()) Finish();
}

// Posted, since the home screen may just be opening.
void SelectChampionTutorial::OnPopupsFinished() {
  core::DispatchQueue::Post([self = core::Ref<SelectChampionTutorial>(this)] {
    if (self && self->_hub) self->PresentTutorial();
  });
}

void SelectChampionTutorial::PresentTutorial() {
  // Home must have the focus with nothing presented over the hub, and an active badge tutorial
  // goes first.
  if (IsRunning() || !_hub->Home->HasFocus || _hub->Hub->Presenting() || !HasToShowTutorial() ||
      _tutorials->IsChampionBadgeTutorialActive())
    return;
  _championBefore = ActiveChampion(_hub);
  _hub->Home->Popups().Suppressed = true;
  _tutorials->UnlockChampionTutorialPresentationState = true;
  // From here on IsRunning is true. The overlay has to exist before PointAtChampionsTab, which
  // displays its highlight on it.
  _overlay = CreateTutorialOverlayViewController(_hub->Services);
  _hub->Hub->AttachViewController(_overlay, RelativeViewPlacement::Above);
  PointAtChampionsTab();
}

void SelectChampionTutorial::OnMainHubTabChange(MainHubTab tab) {
  if (!IsRunning()) return;
  // Forgotten on a tab change, so a card that closes late doesn't make GuideThroughLineup point
  // into a lineup that was left.
  _lineup = nullptr;
  if (tab == MainHubTab::Champions) return _overlay->Hide();
  // A player who began with champion A and comes home with B is sent to PLAY; one who still has A
  // is sent to the champions again.
  if (tab == MainHubTab::MainMenu && ActiveChampion(_hub) != _championBefore) return PointAtPlayButton();
  PointAtChampionsTab();
}

void SelectChampionTutorial::OnScreenShown(ViewController& screen) {
  if (!IsRunning()) return;
  _overlay->Hide();
  if (const auto* grid = dynamic_cast<EquipChampionViewController*>(&screen)) {
    // Without a new card in the grid, the overlay stays hidden.
    if (const ItemCardView* card = grid->GetFirstNewCard())
      Highlight(theme::RectOf(*card), {.Hand = Hand::Tapping});
  } else if (auto* lineup = dynamic_cast<LineupViewController*>(&screen)) {
    _lineup = lineup;
    lineup->CardScreenPresented.Add<&SelectChampionTutorial::OnCardScreenPresented>(this);
    lineup->CardSubViewClosed.Add<&SelectChampionTutorial::GuideThroughLineup>(this);
    GuideThroughLineup();
  }
}

// The active champion can't be selected: in this case, the hand points back to the others.
void SelectChampionTutorial::GuideThroughLineup() {
  if (!IsRunning() || !_lineup) return;
  if (_lineup->IsActiveCharacterSelected())
    Highlight(theme::RectOf(_champions.TView().BackButton()), {});
  else
    Highlight(theme::RectOf(_lineup->TView().SelectButton()), {.Hand = Hand::Tapping});
}

void SelectChampionTutorial::OnCardScreenPresented(ViewController& screen) {
  if (!IsRunning()) return;
  _overlay->Hide();
  // Points the way out of the card's screen. When it closes, CardSubViewClosed brings
  // GuideThroughLineup back.
  if (const auto* view = dynamic_cast<ScreenView*>(screen.View()))
    Highlight(theme::RectOf(view->BackButton()), {.Hand = Hand::Tapping});
}

void SelectChampionTutorial::PointAtChampionsTab() {
  Highlight(theme::RectOf(_hub->Hub->TabItem(MainHubTab::Champions)),
            {.BlocksBackground = true,
             .Hand = Hand::Tapping,
             .Message = Localizer::Localize("metagame_tutorial_new_character_unlocked"),
             .MessageOffset = {0, 250},
             .MessageAnchor = TutorialOverlayConfig::DialogAnchorType::Right});
}

void SelectChampionTutorial::PointAtPlayButton() {
  // The step is finished on arrival at home, before PLAY is pressed, so leaving now doesn't make
  // the guide due again.
  Finish();
  const LocalizedString name = _hub->Services->ItemAssets->GetItemName(ActiveChampion(_hub));
  _tutorials->UnlockChampionTutorialPresentationState = false;  // from now on, PLAY starts a match
  AnimatedButton& play = _hub->Home->Part<PlayButton>().Button();
  // The click and the overlay's OnTap can both call End; the second call finds no overlay and
  // returns. The overlay's view owns the connection.
  _overlay->TView().Own(play.Clicked.Add([this] { End(); }));
  Highlight(theme::RectOf(play),
            {.Message = Localizer::Localize("metagame_tutorial_new_character_play", {name}),
             .MessageOffset = {0, 160},
             .MessageAnchor = TutorialOverlayConfig::DialogAnchorType::None,
             .OnTap = [this] { End(); }});
}

void SelectChampionTutorial::Highlight(RectTransform& target, TutorialOverlayConfig config) {
  config.Target = &target;
  _overlay->Display(config);
}

void SelectChampionTutorial::End() {
  if (!IsRunning()) return;
  // Clearing _overlay first makes IsRunning false for callbacks that detaching may set off, while
  // the local pointer keeps the overlay alive until it is detached.
  const auto overlay = std::exchange(_overlay, nullptr);
  _tutorials->UnlockChampionTutorialPresentationState = false;
  if (!_hub || !_hub->Hub || !_hub->Home) return;  // the hub is being left
  _hub->Hub->DettachViewController(*overlay);
  _hub->Home->Popups().Suppressed = false;
}

}  // namespace ui
