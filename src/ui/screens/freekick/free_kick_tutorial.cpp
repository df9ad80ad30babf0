/*
 * Builds and drives the overlay through which a running tutorial talks to the player. The tutorial
 * pushes messages, counts and the swiping hand into the view, and the view leaves the player's
 * answers in flags that are read and cleared by polling. The ball counter and the hand live under
 * the view itself, while the skip button has a canvas of its own and so has to be hidden and
 * destroyed separately.
 */
#include "ui/screens/freekick/free_kick_tutorial.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "foundation/client/safe_area.h"
#include "modes/tutorial/score_markers.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/yes_no_popup.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/screens/tutorial/swiping_hand.h"

namespace ui {

FreeKickTutorialView& FreeKickTutorialView::Create(const Services& services, ViewController& screen) {
  constexpr float aboveCoach = 50;
  core::Transform& parent = screen.View()->GetTransform();
  RectTransform& rect = RectTransform::Create("FreeKickTutorialView", &parent);
  rect.Fill();
  auto& view = rect.GetObject().Add<FreeKickTutorialView>();
  view._screen = &screen;
  view._services = services;
  RectTransform& belowSkip = RectTransform::Create("Counter", &rect);
  belowSkip.Fill(0, 0, 0, 90);
  view._scoreMarkerGroup = &modes::ScoreMarkersView::Create(belowSkip);

  RectTransform& aside = RectTransform::Create("HowToSwipe", &theme::CreatePageRoom(rect));
  aside.SetAnchors({1, 0}, {1, 0});
  aside.SetOffset({-150, 420});
  aside.SetSize({});
  aside.SetLocalScale(core::Vector3::One * 0.6f);
  view._swipeHelper = &aside.GetObject().Add<Group>();
  // The hand is only a picture laid over the pitch, so it must let the player's swipes through to
  // the match.
  view._swipeHelper->takesTouches = false;
  view._swipeHelper->alpha = 0;
  SwipingHand::Create(aside);

  // A separate canvas lets the button sort above the coach. It is not a child of this view, which
  // is why OnDestroy has to remove it.
  Canvas& over = Canvas::Create("FreeKickTutorialSkip", aboveCoach);
  view._skipButton = &over.GetObject();
  RectTransform& safe = RectTransform::Create("Safe", &over.GetTransform());
  safe.Fill();
  safe.GetObject().Add<foundation::SafeArea>().top.enabled = true;
  AnimatedButton& skip = CreateTextButton(safe, "Skip", "skip_tutorial_button");
  theme::Pin(skip, {1, 1}, {-160, -100}, {240, 100}).Clicked.Add<&FreeKickTutorialView::OnSkip>(&view);
  theme::CaptionOf(skip).SetSize(46);
  return view;
}

void FreeKickTutorialView::OnDestroy() {
  if (_skipButton) _skipButton->Destroy();
}

// The message stands below the goal that the coach speaks of.
void FreeKickTutorialView::ShowCoachMessage(std::string_view localizationKey) {
  // The storyboard can end after the view is gone, so its last step holds a reference and tests it
  // before setting the flag that ConsumeContinueTap hands out once.
  StoryboardPresenter::Begin(_services, *_screen)
      .ThenShowMessage({.Text = Localizer::Localize(localizationKey),
                        .MessagePosition = CoachMessage::Position::Bottom,
                        .HidesOverlay = true})
      .ThenEndWith([self = core::Ref<FreeKickTutorialView>(this)] {
        if (self) self->_continueTapped = true;
      })
      .Run();
}

void FreeKickTutorialView::ShowBallCounter(int32_t totalBalls, int32_t filledBalls) {
  // The starting count is remembered here because SetBallsResolved works out from it how many
  // markers are still to be filled.
  _lastCounterValue = filledBalls;
  _scoreMarkerGroup->GetObject().SetActive(true);
  _scoreMarkerGroup->Setup(Localizer::Localize("free_kick_tutorial_balls", {totalBalls}), totalBalls);
  _scoreMarkerGroup->SetScore(filledBalls);
}

void FreeKickTutorialView::SetBallsResolved(int32_t resolved) {
  // Raises the score one ball at a time up to the new total. After ShowBallCounter(5, 2), a call
  // with 4 makes two steps, and a repeated or lower number makes none.
  for (; _lastCounterValue < resolved; ++_lastCounterValue) _scoreMarkerGroup->IncreaseScore();
}

void FreeKickTutorialView::SetBallCounterShown(bool isShown) {
  _scoreMarkerGroup->GetObject().SetActive(isShown);
}

void FreeKickTutorialView::ShowHandDemo(bool show) {
  // Repeated calls with the same value start no new fade, and a change of mind fades from the
  // current alpha, so the hand does not jump.
  if (std::exchange(_handDemoShown, show) != show)
    core::TweenTo(*_swipeHelper, _swipeHelper->alpha, show ? 1 : 0, 0.5f);
}

// The match only waits for the player's answer if the coach is speaking.
core::Task<> FreeKickTutorialView::AskToSkip() {
  const core::Ref<FreeKickTutorialView> self(this);
  // Hidden while the question is open, so that a second tap cannot open another popup.
  _skipButton->SetActive(false);
  const core::Task<bool> asking = AskYesOrNo(
      _screen->TopPresentedViewController(),
      {Localizer::Localize("skip_tutorial_title"), Localizer::Localize("free_kick_tutorial_skip")});
  const bool skips = co_await asking;
  // The view may have been destroyed while the popup was open, and its members must not be touched
  // then.
  if (!self) co_return;
  _skipRequested = skips;
  // After a yes the button stays hidden while the request waits for ConsumeSkip. After a no it
  // comes back, so the player can ask again.
  _skipButton->SetActive(!skips);
}

void FreeKickTutorialView::Dispose() {
  // Hides what the view has put up but destroys nothing. The skip canvas goes in OnDestroy.
  SetBallCounterShown(false);
  ShowHandDemo(false);
  _skipButton->SetActive(false);
}

}  // namespace ui
