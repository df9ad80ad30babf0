/*
 * Leads the player from the hub's home screen to the champion badge popup and explains the badge
 * there. Present decides whether to begin, Next answers with the hint that suits the screen on
 * top, and Explain runs the storyboard in the popup and ends the guide. The tutorial step and the
 * presentation flag, both in the tutorial cache, carry the progress.
 */
#include "ui/screens/tutorial/champion_badge_guide.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/offers/champion_badge_popup.h"
#include "ui/screens/tutorial/storyboard.h"

namespace ui {

constexpr auto kBadgeTutorial = metagame::Tutorials::ChampionBadgeTutorial;

ChampionBadgeGuide::ChampionBadgeGuide(const HubRef& hub, MainMenuView& home)
    : HomeGuide(hub),
      _home(home),
      _tutorials(hub->Services->Caches->TutorialCache),
      _badge(hub->Services->Caches->ChampionBadgeCache) {}

// Begins after the tutorial's first step, in which the match's end screen announced the badge.
void ChampionBadgeGuide::Present() {
  // HasBadge comes first because KnowsBadge dereferences the current badge.
  if (!_badge->HasBadge() || _tutorials->GetTutorialStep(kBadgeTutorial) != 1) return;
  if (KnowsBadge()) return Remember();
  if (!_home.Place(HomePlace::ChampionBadge).GetObject().IsActiveSelf()) return;
  _tutorials->ChampionsBadgeMainHubTutorialPresentationState = true;  // no other guide begins meanwhile
  Begin();
}

ChampionBadgeGuide::~ChampionBadgeGuide() {
  _tutorials->ChampionsBadgeMainHubTutorialPresentationState = false;
}

bool ChampionBadgeGuide::KnowsBadge() const {
  // Any one test is enough: a badge at 50 of at most 50 counts as known even if its first level is
  // new.
  return !_badge->IsFirstLevel() || !_badge->IsNewLevel() ||
         _badge->Current().HardCurrency >= _badge->CurrentBadge()->MaxHardCurrency;
}

ChampionBadgeGuide::Hint ChampionBadgeGuide::Next() {
  if (auto* const popup = dynamic_cast<ChampionBadgePopupViewController*>(&Top())) {
    Explain(*popup);
    return {};
  }
  if (!IsHomeOnTop() || _hub->Home->IsBusyPresenting()) return {};
  // Finished when the hint first appears, not when the popup opens, so a player who ignores the
  // hint isn't asked again.
  if (_tutorials->GetTutorialStep(kBadgeTutorial) == 1) Remember();
  return {.Target = &_home.Place(HomePlace::ChampionBadge),
          .Text = "tutorial_champion_badge_1",
          .BlocksBackground = false};
}

void ChampionBadgeGuide::Explain(ChampionBadgePopupViewController& popup) {
  const metagame::ChampionBadge& badge = *_badge->CurrentBadge();
  // Present turns full badges away, so this holds only if the numbers have changed since.
  const bool isFull = _badge->Current().HardCurrency >= badge.MaxHardCurrency;
  popup.SetWalletVisibility(false);
  StoryboardPresenter::Begin(_hub->Services, popup)
      .ThenShowMessage(
          {.Text = isFull ? Localizer::Localize("tutorial_champion_badge_3", {badge.MinHardCurrency})
                          : Localizer::Localize("tutorial_champion_badge_2",
                                                {badge.MinHardCurrency, badge.MaxHardCurrency}),
           .MessagePosition = CoachMessage::Position::Bottom})
      .ThenEndWith([shown = core::Ref<ChampionBadgePopupViewController>(&popup)] {
        // The reference is empty if the popup is gone before the storyboard ends.
        if (shown) shown->SetWalletVisibility(true);
      })
      .Run();
  _tutorials->ChampionsBadgeMainHubTutorialPresentationState = false;
  End();
}

void ChampionBadgeGuide::Remember() {
  CreateTutorialClient(_hub->Services)->FinishTutorialStep(kBadgeTutorial, 1).Forget();
}

}  // namespace ui
