/*
 * Leads the player through the roulette with staged spins instead of a real draw. A storyboard
 * alternates messages with animations; at an animation it pauses, and the coroutine started there
 * calls Run when it is done to move on. The view stays hidden until TryConsumeSinglePullPress
 * takes the player's press. Leaving cancels the token that the animations and delays share.
 */
#include "ui/screens/gacha/roulette_tutorial.h"

#include "engine/core/delay.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/gacha/gacha_cache.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/screens/tutorial/tutorial_overlay.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using Position = CoachMessage::Position;

// The animations take their token from _leaving, so _leaving must be declared before _animations.
// The jackpot amount comes from the current gacha, though the spins are staged.
GachaRouletteTutorialViewController::GachaRouletteTutorialViewController(const Services& services,
                                                                         RectTransform& singlePullButton)
    : ViewControllerImplementation(GachaRouletteView::Create()),
      _services(services),
      _singlePullButton(&singlePullButton),
      _animations(core::Make<GachaRouletteAnimationController>(services, TView(), _leaving.Token())),
      _overlay(CreateTutorialOverlayViewController(services)) {
  TView().SetupShardAmounts(GachaOf(services)->GachaInstance()->JackpotAmount());
}

void GachaRouletteTutorialViewController::Destroy() {
  // Cancelled first, so that waiting steps are told to stop before the base class takes the view
  // down.
  _leaving.Cancel();
  ViewControllerImplementation::Destroy();
}

void GachaRouletteTutorialViewController::Present() {
  SetActiveStateTo(false);  // hidden until the player pulls, so that the academy is seen
  PresentViewController(_overlay);
  const auto say = [](std::string_view key, Position position) {
    return CoachMessage{.Text = Localizer::Localize(key), .MessagePosition = position, .HidesOverlay = true};
  };
  CoachMessage last = say("gacha_academy_tutorial_pity_rule", Position::Bottom);
  last.TapText = Localizer::Localize("tap_to_finish");
  // _storyboard must be set before Run, since the steps use it to resume. Each paused step needs
  // exactly one later Run, or the tutorial stays where it is.
  _storyboard = &StoryboardPresenter::Begin(_services, *_overlay)
                     .ThenExecute([this] { RequestPressStart(); })
                     .ThenShowFloatingMessage(say("gacha_academy_tutorial_intro", Position::Top))
                     .ThenExecuteAndPause([this] { MockJackpotAnimation().Forget(); })
                     .ThenShowMessage(say("gacha_academy_tutorial_jackpot", Position::Bottom))
                     .ThenExecuteAndPause([this] { MockMilestoneAnimation().Forget(); })
                     .ThenExecuteAndPause([this] { ShowXpTutorial().Forget(); })
                     .ThenShowMessage(std::move(last))
                     .ThenExecute([this] { FinishTutorial(); });
  _storyboard->Run();
}

void GachaRouletteTutorialViewController::RequestPressStart() {
  _waitingForButtonPress = true;
  _overlay->Display({.Target = _singlePullButton,
                     .BlocksBackground = true,
                     .Hand = TutorialOverlayConfig::HandState::Tapping});
}

bool GachaRouletteTutorialViewController::TryConsumeSinglePullPress() {
  // The flag is cleared as it is read, so one press counts once. False means that the tutorial was
  // not waiting and has left the press alone.
  if (!std::exchange(_waitingForButtonPress, false)) return false;
  _overlay->Hide();
  SetActiveStateTo(true);
  _storyboard->Run();
  return true;
}

core::Task<> GachaRouletteTutorialViewController::MockJackpotAnimation() {
  _services->MetagameAudio->SetMusicState(MusicState::Gacha);
  const core::Task<> preparing = _animations->PlayPrepareAsync(0.2f);
  co_await preparing;
  const core::Task<> spinning = _animations->PlayJackpotSpinAsync();
  co_await spinning;
  co_await core::Delay(1, _leaving.Token());
  _storyboard->Run();
}

core::Task<> GachaRouletteTutorialViewController::MockMilestoneAnimation() {
  // The rows are closed first, because a row that is already open ignores OpenDoors. Row 1 then
  // opens alone, and the bar goes to about a third.
  const core::Task<> closing = _animations->ResetRouletteAsync();
  co_await closing;
  const core::Task<> rising = _animations->TutorialPromotionAsync();
  co_await rising;
  co_await core::Delay(0.5, _leaving.Token());
  _storyboard->Run();
}

core::Task<> GachaRouletteTutorialViewController::ShowXpTutorial() {
  // Opens rows 2 and 3 and fills the bar, so it is full when the overlay points to it.
  const core::Task<> rising = _animations->TutorialCompletionAsync();
  co_await rising;
  _overlay->Display(
      {.Target = &theme::RectOf(TView().ProgressBar()), .Hand = TutorialOverlayConfig::HandState::None});
  _storyboard->Run();
}

void GachaRouletteTutorialViewController::FinishTutorial() {
  // Reached only as the storyboard's last step, so a tutorial left early is not marked as seen
  // here. Finished is raised last, after the mark and the dismissal.
  GachaOf(_services)->SetSeenGachaTutorial();
  SelfDismiss();
  Finished();
}

}  // namespace ui
