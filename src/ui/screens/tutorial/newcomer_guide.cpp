/*
 * Steers a player with no counted matches through home by working out, each time Next is called,
 * what to point at. Present starts it and holds back home's popups. Next picks the lesson from the
 * tutorial cache, and the Towards methods look at the top screen and return a hint: a target, a
 * text key and an analytics event, each of which may be missing. The player's position isn't
 * stored, so someone who wanders off gets a hint that leads back. The last lesson differs: a
 * storyboard says goodbye, a popup asks for the name, and closing it finishes the remaining steps.
 */
#include "ui/screens/tutorial/newcomer_guide.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/change_player_name.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/lineup/equip_card.h"
#include "ui/screens/lineup/lineup.h"
#include "ui/screens/lineup/upgrade_card.h"
#include "ui/screens/mainhub/home/play_button.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/mainhub/popups/reward_popups.h"
#include "ui/screens/rewards/bag_content_view.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/screens/tutorial/tutorial_assets.h"

namespace ui {

using analytics::RudaraAnalytics;
using metagame::TutorialExtensions;
using metagame::Tutorials;

NewcomerGuide::NewcomerGuide(const HubRef& hub, MainMenuView& home)
    : HomeGuide(hub), _home(home), _tutorials(hub->Services->Caches->TutorialCache) {}

// Players who have played a match don't need the guide.
bool NewcomerGuide::IsNeeded(const Services& services) {
  // The comparison below relies on the order of the enum's values, with both ends included. A
  // single counted match rules the guide out, whatever the tutorial.
  const Tutorials current = services->Caches->TutorialCache->GetCurrentOnboardingTutorial();
  return services->Caches->PlayerCache->TotalMatches() == 0 &&
         current >= Tutorials::V2MetagameUpgradeTutorial && current <= Tutorials::V2MetagameWrapupTutorial;
}

void NewcomerGuide::Present() {
  if (!IsNeeded(_hub->Services)) return;
  // Set before Begin, so popups are already held back when the first hint is worked out. Next
  // lifts this when no lesson is left.
  _hub->Home->Popups().Suppressed = true;
  Begin();
}

NewcomerGuide::Hint NewcomerGuide::Next() {
  constexpr auto upgrade = Tutorials::V2MetagameUpgradeTutorial;
  // The next lesson needs the bag's cards, and the popup that would resume the bag is suppressed.
  if (IsHomeOnTop() && IsAnyBagInterrupted(*_hub)) {
    // The bags aren't waited for. The empty hint keeps the guide from pointing at anything until
    // Next is called again.
    ShowInterruptedBags(*_hub).Forget();
    return {};
  }
  switch (_tutorials->GetCurrentOnboardingTutorial()) {
    // Step 0 of this lesson is the bag; later steps are about the racket.
    case upgrade: return _tutorials->GetTutorialStep(upgrade) == 0 ? TowardsBag() : TowardsRacket();
    case Tutorials::V2GameplayMatchTutorial:
      // Needs home on top, so a defeat noticed under another screen is comforted later. The hint
      // towards the next match is returned either way.
      if (_tutorials->LostOnboardingTutorialMatch && !_hasComforted && IsHomeOnTop()) Comfort();
      return TowardsMatch();
    case Tutorials::V2MetagameWrapupTutorial:
      if (!_tutorials->HasChangedNameInTutorial()) return TowardsGoodbye();
      FinishLastSteps();  // the last steps were interrupted
      return {};
    default:
      // Released here because Present held the popups back for as long as there were lessons.
      _hub->Home->Popups().Suppressed = false;
      End();
      return {};
  }
}

// The lineup hides the tabs.
NewcomerGuide::Hint NewcomerGuide::TowardsHome() const {
  const auto champions = _hub->Hub->GetViewControllerByType<ChampionsViewController>();
  // With an open lineup the back button has to come first; otherwise the hint goes straight to the
  // main menu's tab.
  const bool isInLineup = _hub->Hub->IsShown(MainHubTab::Champions) && champions->Lineup();
  return {&theme::RectOf(isInLineup ? static_cast<const core::Behaviour&>(champions->TView().BackButton())
                                    : _hub->Hub->TabItem(MainHubTab::MainMenu))};
}

// Points at the top screen's close or back button. Screens without one close by themselves.
NewcomerGuide::Hint NewcomerGuide::HintToLeaveScreen() const {
  const ViewController& top = Top();
  // Tried first because this card is left by a close button. Other screens are asked for their
  // back button, and a view that is no ScreenView gives a null target.
  if (const auto* card = dynamic_cast<const UpgradeCardViewController*>(&top))
    return {&theme::RectOf(card->TView().CloseButton())};
  const auto* const screen = dynamic_cast<const ScreenView*>(top.View());
  return {screen ? &theme::RectOf(screen->BackButton()) : nullptr};
}

NewcomerGuide::Hint NewcomerGuide::TowardsBag() const {
  ViewController& top = Top();
  if (const auto* bag = dynamic_cast<BagContentViewController*>(&top))
    return {&theme::RectOf(bag->TView().PrimaryButton())};
  const metagame::MetagameMatchBag& first = _hub->Services->Caches->BagCache->MatchBags().front();
  // While the bag is opening, a screen over the hub gets no hint. At home the target is then null,
  // but the text and the event stay.
  const bool isOpening = first.GetBagState(*_hub->Services->Clock) == metagame::MetagameBagState::BAG_OPENING;
  if (&top != _hub->Hub.Get()) return isOpening ? Hint() : HintToLeaveScreen();
  if (!_hub->Hub->IsShown(MainHubTab::MainMenu)) return TowardsHome();
  return {isOpening ? nullptr : &_home.BagPlace(0), "metagame_tutorial_dialog_bag",
          &RudaraAnalytics::OnboardingV2_Metagame_BagCoachPopup};
}

// Checks the path to the racket from its far end: upgrade card, grid of cards, lineup, home. The
// first one that is showing decides the next target.
NewcomerGuide::Hint NewcomerGuide::TowardsRacket() const {
  ViewController& top = Top();
  const std::string racket = TutorialExtensions::TUTORIAL_RACKET;
  if (const auto* card = dynamic_cast<UpgradeCardViewController*>(&top)) {
    if (card->ItemId() != racket) return {&theme::RectOf(card->TView().CloseButton())};
    constexpr auto reached = &RudaraAnalytics::OnboardingV2_Metagame_ItemClick;
    // An active equip button wins over the upgrade button, so a racket that can be equipped is
    // equipped first.
    if (const AnimatedButton& equip = card->TView().EquipButton(); equip.GetObject().IsActiveSelf())
      return {&theme::RectOf(equip), {}, reached};
    return {&theme::RectOf(card->TView().Buttons().Upgrade()), "metagame_tutorial_dialog_upgrade", reached};
  }
  if (const auto* grid = dynamic_cast<EquipCardViewController*>(&top)) {
    // Null if the grid has no cell for the racket; the back button then leads out.
    ItemCardView* const card = grid->GetOwnedCardCell(racket);
    return {&theme::RectOf(card ? static_cast<const core::Behaviour&>(*card) : grid->TView().BackButton()),
            {},
            &RudaraAnalytics::OnboardingV2_Metagame_ItemMenuClick};
  }
  if (&top != _hub->Hub.Get()) return {};
  // On the champions tab without a lineup this falls through: the tab isn't the main menu, so
  // TowardsHome points at the main menu's tab.
  if (_hub->Hub->IsShown(MainHubTab::Champions))
    if (const LineupViewController* lineup =
            _hub->Hub->GetViewControllerByType<ChampionsViewController>()->Lineup())
      return {&lineup->TView().Deck().GetCardTransform(metagame::ItemType::RACKET),
              {},
              &RudaraAnalytics::OnboardingV2_Metagame_ItemTabClick};
  if (!_hub->Hub->IsShown(MainHubTab::MainMenu)) return TowardsHome();
  return {&_home.Place(HomePlace::Character), "metagame_tutorial_dialog_better_equipment"};
}

// While operators have switched PLAY off, players may look around.
NewcomerGuide::Hint NewcomerGuide::TowardsMatch() const {
  if (!_hub->Services->Configuration->RemoteConfiguration().TourMechanicConfiguration.PlayButtonEnabled)
    return {};
  ViewController& top = Top();
  // An item that can be equipped goes before the match. If the equip button is inactive, the next
  // check leads to the card's close button.
  if (const auto* card = dynamic_cast<UpgradeCardViewController*>(&top))
    if (const AnimatedButton& equip = card->TView().EquipButton(); equip.GetObject().IsActiveSelf())
      return {&theme::RectOf(equip)};
  if (&top != _hub->Hub.Get()) return HintToLeaveScreen();
  if (_hub->Hub->IsShown(MainHubTab::MainMenu))
    return {&theme::RectOf(_hub->Home->Part<PlayButton>().Button())};
  return TowardsHome();
}

void NewcomerGuide::Comfort() {
  // Set before the message starts, so further calls of Next don't begin it again.
  _hasComforted = true;
  StoryboardPresenter::Begin(_hub->Services, *_hub->Hub)
      .ThenShowMessage({.Text = Localizer::Localize("tutorial_match_defeat")})
      .Run();
}

// The end

// Another tab closes the coach's farewell, which then begins anew at home.
NewcomerGuide::Hint NewcomerGuide::TowardsGoodbye() {
  if (_hub->Hub->Presenting()) return {};
  if (!IsHomeOnTop()) return TowardsHome();
  // Next may be called while a farewell is still waiting to show. These tests keep a second one
  // from starting.
  if (!_naming && !StoryboardPresenter::ArePresentersActive()) SayGoodbye();
  return {};
}

void NewcomerGuide::SayGoodbye() {
  // ThenEndWith stops the storyboard before AskForName runs, so the name popup is presented on the
  // hub itself. The Ref covers a guide that is destroyed while the messages show.
  StoryboardPresenter::Begin(_hub->Services, *_hub->Hub)
      .Delay(0.3f)
      .ThenShowMessage({.Text = Localizer::Localize("metagame_tutorial_dialog_tutorial_over")})
      .ThenShowMessage({.Text = Localizer::Localize(GetTutorialAssets(_hub->Services)->TutorialDialogTours)})
      .ThenEndWith([self = core::Ref<NewcomerGuide>(this)] {
        if (self) self->AskForName();
      })
      .Run();
}

void NewcomerGuide::AskForName() {
  _hub->Services->Analytics->OnboardingV2_Metagame_DismissFinalCoachPopup();
  const auto popup =
      CreateChangePlayerNameViewController(_hub->Services, _hub->Wallet, NameChangeOccasion::Newcomer);
  _naming = popup.get();
  const auto player = _hub->Services->Caches->PlayerCache;
  // The popup is captured as a Ref because the handler hangs on the popup's own event, where a
  // shared_ptr would keep it alive. The old name is kept in given, so confirming it unchanged
  // finishes the tutorial without reporting a name change.
  _named = popup->Closed.Add(
      [this, player, given = player->Name(), popup = core::Ref<ChangePlayerNameViewController>(popup.get())] {
        if (!popup->IsNamed()) return;  // closed by a restart of the game, which will ask for the name again
        if (player->Name() != given) _hub->Services->Analytics->TutorialChangeName(player->Name());
        FinishLastSteps();
      });
  _hub->Hub->PresentViewController(popup);
}

void NewcomerGuide::FinishLastSteps() {
  constexpr auto wrapup = Tutorials::V2MetagameWrapupTutorial;
  const Services services = _hub->Services;
  // Starts at the first unfinished step: from 0 it finishes 0 and 1, from 1 just 1, from 2
  // nothing. So it serves a fresh farewell as well as an interrupted one.
  for (int32_t step = _tutorials->GetTutorialStep(wrapup); step < 2; ++step)
    CreateTutorialClient(services)->FinishTutorialStep(wrapup, step).Forget();
  services->Analytics->TutorialCompleted();
  services->Analytics->OnboardingV2_Metagame_NameRegistration();
}

}  // namespace ui
