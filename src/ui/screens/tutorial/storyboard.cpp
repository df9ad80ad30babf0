/*
 * Plays a list of steps one after another on a screen of its own. The Then methods append steps.
 * The first Run presents the empty host screen, which calls Run again through the dispatch queue;
 * after that, each Run performs one step, or stops the guide when none is left. A step that pauses
 * returns without calling Run, and something else, such as a dismissed message, a timer or a
 * finished fade, calls it later.
 */
#include "ui/screens/tutorial/storyboard.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "ui/screens/tutorial/goal_card.h"
#include "ui/screens/tutorial/recover_account.h"
#include "ui/screens/tutorial/swipe_lesson.h"
#include "ui/screens/tutorial/swiping_hand.h"

namespace ui {

namespace {

// All guides that haven't ended.
std::vector<std::shared_ptr<StoryboardPresenter>>& Presenters() {
  static std::vector<std::shared_ptr<StoryboardPresenter>> presenters;
  return presenters;
}

// The guide's own empty screen: presenting it starts the guide, destroying it stops the guide.
class StoryboardPresenterViewController : public ViewControllerImplementation<CanvasView> {
 public:
  explicit StoryboardPresenterViewController(StoryboardPresenter& storyboard)
      : ViewControllerImplementation(Canvas::Create("StoryboardPresenterView").GetObject().Add<CanvasView>()),
        _storyboard(&storyboard) {}

  void Destroy() override {
    ViewControllerImplementation::Destroy();
    // Covers a screen that is destroyed from outside, which has to take its guide along.
    if (_storyboard) _storyboard->Stop();
  }

 protected:
  // Begins in the next frame, when this screen is in its place.
  void Present() override {
    core::DispatchQueue::Post([storyboard = _storyboard] {
      if (storyboard) storyboard->Run();
    });
  }

 private:
  const core::Ref<StoryboardPresenter> _storyboard;
};

// If something else shows over the guide meanwhile, such as a reward, the guide waits for it.
void RunAfter(StoryboardPresenter& guide, float seconds) {
  core::Sequence::Create(guide).Wait(seconds).Call([&guide, seconds] {
    // Looks again after the same wait, not as soon as the other screen closes: with 0.3 seconds, a
    // reward that closes at 0.5 lets the guide go on at about 0.6.
    if (guide.Host().Presenting()) return RunAfter(guide, seconds);
    guide.Run();
  });
}

SwipingHand& ShowHand(core::Transform& screen, int32_t times) {
  SwipingHand& hand = SwipingHand::CreateBeside(screen);
  hand.Slide(true).OnEnd([&hand, times] {
    // The count starts once the hand has slid in. With times = 3 it stays for three rounds and
    // then slides out by itself.
    core::Sequence::Create(hand).Wait(double(times) * SwipingHand::Round).Call([&hand] {
      hand.Slide(false);
    });
  });
  return hand;
}

}  // namespace

StoryboardPresenter& StoryboardPresenter::Begin(const Services& services, ViewController& presenting) {
  const auto storyboard = core::Make<StoryboardPresenter>();
  storyboard->_services = services;
  storyboard->_presenting = &presenting;
  storyboard->_host = core::Make<StoryboardPresenterViewController>(*storyboard);
  // This shared_ptr keeps the guide alive, so the returned reference stays good until Stop; the
  // host screen has just a Ref back to the guide.
  Presenters().push_back(storyboard);
  return *storyboard;
}

StoryboardPresenter& StoryboardPresenter::ThenExecuteAndPause(Step step) {
  _storyboards.push_back(std::move(step));
  return *this;
}

StoryboardPresenter& StoryboardPresenter::ThenExecute(Step step) {
  return ThenExecuteAndPause([self = core::Ref<StoryboardPresenter>(this), step = std::move(step)] {
    step();
    // The Ref is empty if the step has stopped and destroyed the guide; there is nothing to go on
    // with then.
    if (self) self->Run();
  });
}

StoryboardPresenter& StoryboardPresenter::ThenEndWith(Step step) {
  return ThenExecuteAndPause([this, step = std::move(step)] {
    const Step last = step;  // Stop destroys the guide, and the step with it
    // Comes before the last step, so that this finds the guide's screen gone and can present
    // something of its own.
    Stop();
    last();
  });
}

StoryboardPresenter& StoryboardPresenter::Delay(float seconds) {
  return ThenExecuteAndPause([this, seconds] { RunAfter(*this, seconds); });
}

StoryboardPresenter& StoryboardPresenter::ThenShowMessage(CoachMessage message) {
  return ThenExecuteAndPause([this, message = std::move(message)] {
    Present(CreateCoachOverlayViewController(_services, message));
  });
}

StoryboardPresenter& StoryboardPresenter::ThenAskForSwipe(LocalizedString title, LocalizedString text,
                                                          bool canRecover) {
  return ThenExecuteAndPause([this, title = std::move(title), text = std::move(text), canRecover] {
    const auto lesson = core::Make<SwipeLessonViewController>(title, text);
    if (canRecover) OfferEarlierAccount(_services, lesson->TView().GetTransform(), *lesson);
    lesson->Learned.Add<&StoryboardPresenter::Run>(this);
    _host->PresentViewController(lesson);
  });
}

StoryboardPresenter& StoryboardPresenter::ThenShowGoal(LocalizedString goal) {
  return ThenExecuteAndPause([this, goal = std::move(goal)] {
    const auto card = core::Make<GoalCardViewController>(goal);
    card->Understood.Add<&StoryboardPresenter::Run>(this);
    _host->PresentViewController(card);
  });
}

StoryboardPresenter& StoryboardPresenter::AfterIntro(CoachMessage message, bool canSkip) {
  // Replaces what the caller put in the message: whoever may skip may also recover an account.
  message.CanRecover = canSkip;
  return ThenExecuteAndPause([this, canSkip, message = std::move(message)] {
    Present(core::Make<CoachOverlayIntroViewController>(_services, message, canSkip));
  });
}

StoryboardPresenter& StoryboardPresenter::ThenShowFloatingMessage(CoachMessage message) {
  message.IsFloating = true;
  ThenShowMessage(std::move(message));
  // A separate step, so the message stays until the next Run and is then taken away.
  return ThenExecute([this] { _host->DismissPresentedViewController(/*forceDestroy=*/true); });
}

// The question is asked when the step's turn comes, not when the guide is put together, so the
// answer can depend on earlier steps. Both branches go on to the same next step.
StoryboardPresenter& StoryboardPresenter::ThenDecide(std::function<bool()> asks, Step yes, Step no) {
  return ThenExecute(
      [asks = std::move(asks), yes = std::move(yes), no = std::move(no)] { asks() ? yes() : no(); });
}

StoryboardPresenter& StoryboardPresenter::ThenShowMessageBy(std::function<bool()> asks, CoachMessage yes,
                                                            CoachMessage no) {
  return ThenExecuteAndPause([this, asks = std::move(asks), yes = std::move(yes), no = std::move(no)] {
    Present(CreateCoachOverlayViewController(_services, asks() ? yes : no));
  });
}

// Takes about two seconds: 0.75 to turn black, 0.5 in the dark and 0.75 to clear. The first
// function runs once the screen is black, before the delay, and the second when it is clear again.
StoryboardPresenter& StoryboardPresenter::ThenTurnBlack(Step whileCovered, Step afterwards) {
  return ThenFadeOut(std::move(whileCovered)).Delay(0.5f).ThenFadeIn(std::move(afterwards));
}
StoryboardPresenter& StoryboardPresenter::ThenFadeOut(Step done) {
  return ThenExecuteAndPause([this, done = std::move(done)] { Fade(1, done); });
}
StoryboardPresenter& StoryboardPresenter::ThenFadeIn(Step done) {
  return ThenExecuteAndPause([this, done = std::move(done)] { Fade(0, done); });
}

void StoryboardPresenter::Fade(float darkness, Step done) {
  constexpr float seconds = 0.75f;
  // The panel is made for the first fade and kept. It starts at the opposite end: a first fade out
  // goes from 0 to 1, a first fade in from 1 to 0. Later fades start from the panel's current
  // alpha.
  if (!_darkness) {
    _darkness = &theme::CreatePanel(_host->View()->GetTransform(), {}, Surface(core::Color::Black));
    _darkness->GetRect().Fill();
    _darkness->color.a = 1 - darkness;
  }
  // Touches are blocked during a fade in either direction. At the end a black panel goes on
  // blocking, and a clear one lets them through.
  _darkness->takesTouches = true;
  core::TweenTo(*_darkness, _darkness->color.a, darkness, seconds)
      .Eased(core::Ease::OutSine)
      .OnEnd([self = core::Ref<StoryboardPresenter>(this), darkness, done = std::move(done)] {
        self->_darkness->takesTouches = darkness > 0;
        if (done) done();
        if (self) self->Run();
      });
}

StoryboardPresenter& StoryboardPresenter::ThenShowSwipingHand(int32_t times) {
  return ThenExecute([this, times] { ShowHand(_host->View()->GetTransform(), times); });
}
StoryboardPresenter& StoryboardPresenter::ThenShowSwipingHandAndPause(int32_t times) {
  // Adds two steps: the hand stays until Run is called from outside, and the second step then
  // slides it out.
  ThenExecuteAndPause([this, times] { _hand = &ShowHand(_host->View()->GetTransform(), times); });
  return ThenExecute([this] { _hand->Slide(false); });
}

void StoryboardPresenter::Present(const std::shared_ptr<CoachOverlayViewController>& coach) {
  coach->Dismissed.Add<&StoryboardPresenter::Run>(this);
  _host->PresentViewController(coach);
}

void StoryboardPresenter::Run() {
  const bool isFirst = !std::exchange(_hasBegun, true);
  // This comes before the check for the first call, so a guide without steps, or whose presenting
  // screen is gone, ends without showing its host.
  if (!_presenting || _currentStoryboard == _storyboards.size()) return Stop();
  if (isFirst) return _presenting->PresentViewController(_host);
  // The counter moves on before the step runs, because a step may call Run itself. The copy keeps
  // the function alive if the step stops the guide and so destroys the list; nothing after the
  // call touches the guide.
  const Step step = _storyboards[_currentStoryboard++];
  step();
}

void StoryboardPresenter::Stop() {
  const auto found = std::ranges::find(Presenters(), this, [](const auto& one) { return one.get(); });
  // A guide that was stopped before isn't on the list, so calling Stop again does nothing.
  if (found == Presenters().end()) return;
  const std::shared_ptr<StoryboardPresenter> self = *found;  // kept alive until the guide's screen is gone
  // Has to come before the screen goes, since the host's Destroy calls Stop again and must find
  // nothing.
  Presenters().erase(found);
  _host->DismissViewController(true);
  _host->Destroy();
}

bool StoryboardPresenter::ArePresentersActive() { return !Presenters().empty(); }

// Each Stop takes the first guide off the list. An iterator over the list wouldn't survive that,
// so the loop asks for the front each time.
void StoryboardPresenter::ClearAllPresenters() {
  while (!Presenters().empty()) Presenters().front()->Stop();
}

}  // namespace ui
