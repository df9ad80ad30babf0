/*
 * Leads the player step by step to the place where wildcards are spent, with an overlay that
 * points at the next thing to press. OnLineupPresented posts the opening of a card grid or a
 * champion's page, and the screen that then arrives through CardScreenPresented takes over. The
 * grid needs one more press on the card, while a champion's page goes straight to LeadThrough,
 * where both paths meet. _tutorialStep is compared by the order of the enum, so events that come
 * too early or too late are dropped. Completing and abandoning both finish in End.
 */
#include "ui/screens/tutorial/use_wildcards_tutorial.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/dispatch_queue.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "ui/cards/item_card_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/cards/upgrade_buttons.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/character_deck.h"
#include "ui/screens/lineup/equip_card.h"
#include "ui/screens/lineup/lineup.h"
#include "ui/screens/lineup/upgrade_card.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/tutorial/tutorial_overlay.h"

namespace ui {

using analytics::WildcardCapTutorialAbandonReason;
using metagame::Tutorials;

UseWildcardsTutorial::UseWildcardsTutorial(const HubRef& hub, Target target)
    : _hub(hub), _target(std::move(target)), _overlay(CreateTutorialOverlayViewController(hub->Services)) {
  _hub->Hub->AttachViewController(_overlay, RelativeViewPlacement::Above);
  Reach(Step::OpenEquipmentGrid);
}

// Ending here sends no report, and CompleteTutorial alone calls FinishTutorialStep, so a tutorial
// cut short may be offered again.
UseWildcardsTutorial::~UseWildcardsTutorial() { End(); }

bool UseWildcardsTutorial::HasToShowTutorial(const Services& services) {
  return services->Configuration->FeatureToggle.IsTutorialEnabled &&
         services->Caches->TutorialCache->GetTutorialStep(Tutorials::UseWildcardsTutorial) < 1;
}

void UseWildcardsTutorial::OnLineupPresented(LineupViewController& lineup) {
  if (_hasEnded) return;
  _lineup = &lineup;
  // These two stay connected while _following is cleared between screens, since they bring the
  // next screen. Their handlers check _hasEnded themselves.
  lineup.CardScreenPresented.Add<&UseWildcardsTutorial::OnCardScreenPresented>(this);
  lineup.CardSubViewClosed.Add<&UseWildcardsTutorial::OnCardSubViewClosed>(this);
  OpenEquipmentGridNextFrame();
}

// Posted, since the caller is still busy with its own screens.
void UseWildcardsTutorial::OpenEquipmentGridNextFrame() {
  core::DispatchQueue::Post([self = core::Ref<UseWildcardsTutorial>(this)] {
    // By the time this runs the tutorial may have ended or moved on, or its objects may be gone,
    // so everything is checked again.
    if (!self || self->_hasEnded || self->_tutorialStep != Step::OpenEquipmentGrid || !self->_lineup) return;
    const auto type =
        self->_hub->Services->Configs->ItemsConfig->GetItemConfig(self->_target.ItemId).MetagameInfo.Type;
    const bool isOpen = type == metagame::ItemType::CHARACTER
                            ? self->_lineup->OpenCharacterDetailForTutorial(self->_target.ItemId)
                            : self->_lineup->OpenEquipmentGridForTutorial(type);
    if (!isOpen) self->Abandon(WildcardCapTutorialAbandonReason::CellMissing);
  });
}

void UseWildcardsTutorial::OnCardScreenPresented(ViewController& screen) {
  // Past ClickCard the player is already being led through the buttons, so another screen must not
  // start over. Until then, a new screen replaces the connections to the one before.
  if (_hasEnded || _tutorialStep > Step::ClickCard) return;
  _following.clear();
  if (auto* const grid = dynamic_cast<EquipCardViewController*>(&screen)) OnEquipCardViewPresented(*grid);
  if (auto* const champion = dynamic_cast<CharacterDeckViewController*>(&screen)) {
    _isOnChampionsPage = true;
    LeadThrough(champion->TView().Buttons());
  }
}

void UseWildcardsTutorial::OnEquipCardViewPresented(EquipCardViewController& grid) {
  ItemCardView* const card = grid.GetOwnedCardCell(_target.ItemId);
  if (!card) return Abandon(WildcardCapTutorialAbandonReason::CellMissing);
  _following.push_back(grid.CardInfoPresented.Add([this](const auto& popup) { OnCardInfoPresented(popup); }));
  _following.push_back(grid.CardInfoClosed.Add([this] { OnCardInfoClosed(); }));
  Reach(Step::ClickCard);
  grid.TView().ShowCard(*card);
  Highlight(theme::RectOf(*card), {});
}

void UseWildcardsTutorial::OnCardInfoPresented(const std::shared_ptr<UpgradeCardViewController>& popup) {
  if (_tutorialStep != Step::ClickCard) return;
  if (popup->ItemId() != _target.ItemId) return Abandon(WildcardCapTutorialAbandonReason::WrongCard);
  LeadThrough(popup->TView().Buttons());
}

// Leads from the wildcards' button to the tooltip, and on to where wildcards are spent.
void UseWildcardsTutorial::LeadThrough(UpgradeButtons& buttons) {
  _buttons = &buttons;
  buttons.SetForceWildcardsTooltip(true);
  _following.push_back(buttons.BuyCardsTooltipOpened.Add([this] { ShowConvertHint(); }));
  _following.push_back(buttons.BuyWithWildcardPresented.Add([this] { CompleteTutorial(); }));
  // With the tooltip already open there is no need to press the tray, so that step is skipped and
  // not reported.
  if (buttons.IsTooltipOpen()) return ShowConvertHint();
  // The overlay blocks whatever isn't bright, so pointing at a hidden tray would leave the player
  // nothing to press.
  if (!buttons.WildcardTray().GetObject().IsActiveSelf())
    return Abandon(WildcardCapTutorialAbandonReason::TrayHidden);
  Reach(Step::ClickWildcardTray);
  Highlight(buttons.WildcardTray(), {});
}

void UseWildcardsTutorial::ShowConvertHint() {
  if (_tutorialStep >= Step::ReadCoachMessage) return;
  Reach(Step::ReadCoachMessage);
  Highlight(
      _buttons->UseWildcardsButton(),
      {.Message = Localizer::Localize("wildcard_cap_tutorial_convert_hint"), .MessageOffset = {0, 140}});
}

void UseWildcardsTutorial::OnCardInfoClosed() {
  if (_tutorialStep > Step::ClickCard) Abandon(WildcardCapTutorialAbandonReason::ClosedCardInfo);
}

// Reopens the screen once, as the player may have closed it by mistake. Leaving a champion's page counts as
// closing the card.
void UseWildcardsTutorial::OnCardSubViewClosed() {
  if (_hasEnded || _tutorialStep == Step::OpenEquipmentGrid) return;
  if (_isOnChampionsPage) return OnCardInfoClosed();
  _following.clear();
  if (std::exchange(_hasReopened, true)) return Abandon(WildcardCapTutorialAbandonReason::ClosedGrid);
  // Set directly rather than through Reach, so going back isn't reported as a step. The posted
  // opening does nothing in any other step.
  _tutorialStep = Step::OpenEquipmentGrid;
  _overlay->Hide();
  OpenEquipmentGridNextFrame();
}

void UseWildcardsTutorial::CompleteTutorial() {
  if (_hasEnded) return;
  _tutorialStep = Step::Complete;
  // Complete is set without Reach and isn't counted. The way through the grid gives at most 4
  // steps; a champion's page whose tooltip is already open gives 2, OpenEquipmentGrid and
  // ReadCoachMessage.
  _hub->Services->Analytics->WildcardCapTutorialCompleted(Report(), _target.ItemId,
                                                          int32_t(_stepsSeen.size()));
  CreateTutorialClient(_hub->Services)->FinishTutorialStep(Tutorials::UseWildcardsTutorial, 0).Forget();
  End();
}

void UseWildcardsTutorial::Abandon(WildcardCapTutorialAbandonReason reason) {
  if (_hasEnded) return;
  _hub->Services->Analytics->WildcardCapTutorialAbandoned(Report(), core::Name(_tutorialStep), reason);
  End();
}

void UseWildcardsTutorial::End() {
  // Takes effect once, as the destructor calls it again after a completed or abandoned tutorial.
  if (std::exchange(_hasEnded, true)) return;
  _following.clear();
  if (_hub && _hub->Hub) _hub->Hub->DettachViewController(*_overlay);
}

void UseWildcardsTutorial::Reach(Step step) {
  _tutorialStep = step;
  // A step reached again after the screen was reopened is reported again, but the set counts it
  // once.
  _stepsSeen.insert(step);
  _hub->Services->Analytics->WildcardCapTutorialStepReached(Report(), core::Name(step), _target.ItemId);
}

void UseWildcardsTutorial::Highlight(RectTransform& target, TutorialOverlayConfig config) {
  config.Target = &target;
  config.Hand = TutorialOverlayConfig::HandState::Tapping;
  config.BlocksBackground = true;
  _overlay->Display(config);
}

analytics::WildcardCapNudge UseWildcardsTutorial::Report() const {
  return {.Rarity = _target.Rarity, .Origin = _target.Origin, .RunId = _target.RunId};
}

}  // namespace ui
