#pragma once

#include "ui/screens/tutorial/coach_overlay.h"

namespace ui {

class SwipingHand;

// A guide, step by step:
//
//   _storyboard = &StoryboardPresenter::Begin(services, *hub)
//                      .Delay(0.1f)
//                      .ThenShowMessage({.Text = Localizer::Localize("skins_intro")})
//                      .ThenExecuteAndPause([this] { PointAtButton(); });
//   _storyboard->Run();
//
// The guide waits until the screen has room for it. After a pause, somebody must call Run again. The guide
// ends with its last step or with the screen; references to it read null then.
class StoryboardPresenter : public core::Object {
 public:
  using Step = std::function<void()>;

  static StoryboardPresenter& Begin(const Services& services, ViewController& presenting);

  StoryboardPresenter& Delay(float seconds);
  StoryboardPresenter& ThenExecute(Step step);
  StoryboardPresenter& ThenExecuteAndPause(Step step);
  StoryboardPresenter& ThenShowMessage(CoachMessage message);           // until it is tapped away
  StoryboardPresenter& AfterIntro(CoachMessage message, bool canSkip);  // for a new player's first messages
  StoryboardPresenter& ThenShowGoal(LocalizedString goal);              // on a card, until it is tapped away
  StoryboardPresenter& ThenAskForSwipe(LocalizedString title, LocalizedString text, bool canRecover = false);
  // Stays until somebody calls Run.
  StoryboardPresenter& ThenShowFloatingMessage(CoachMessage message);

  // `asks` is called when the step's turn comes, and chooses between `yes` and `no`.
  StoryboardPresenter& ThenDecide(std::function<bool()> asks, Step yes, Step no);
  StoryboardPresenter& ThenShowMessageBy(std::function<bool()> asks, CoachMessage yes, CoachMessage no);

  // ThenTurnBlack covers the whole screen in black for a moment. ThenFadeOut covers it until ThenFadeIn or
  // the guide's end.
  StoryboardPresenter& ThenTurnBlack(Step whileCovered, Step afterwards = nullptr);
  StoryboardPresenter& ThenFadeOut(Step done = nullptr);
  StoryboardPresenter& ThenFadeIn(Step done = nullptr);

  // A hand slides in at the side and swipes `times` times. The guide goes on meanwhile;
  // ThenShowSwipingHandAndPause makes it wait until somebody calls Run.
  StoryboardPresenter& ThenShowSwipingHand(int32_t times);
  StoryboardPresenter& ThenShowSwipingHandAndPause(int32_t times);

  StoryboardPresenter& ThenEndWith(Step step);  // `step` may begin another guide

  void Run();
  void Stop();

  // The screen over which the guide presents everything.
  ViewController& Host() const { return *_host; }

  static bool ArePresentersActive();
  static void ClearAllPresenters();

 private:
  void Present(const std::shared_ptr<CoachOverlayViewController>& coach);
  void Fade(float darkness, Step done);

  Services _services;
  core::Ref<ViewController> _presenting;
  ViewController::Pointer _host;
  std::vector<Step> _storyboards;
  core::Ref<Image> _darkness;
  core::Ref<SwipingHand> _hand;
  size_t _currentStoryboard = 0;
  bool _hasBegun = false;
};

}  // namespace ui
