/*
 * Builds the views of practice in code and keeps their texts up to date. The time trial view is
 * fed again and again during play, so it remembers what it shows and does work only when a value
 * changes. The end view is filled once by its controller, which turns the home button into its own
 * closing event. The animated view is a shade over its parent that stays hidden until it is shown
 * and takes a tap as the wish to go on.
 */
#include "modes/practice/practice_views.h"

#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace modes {

namespace theme = ui::theme;
using ui::Localizer;

namespace {

constexpr float kScoreAnimationTime = 0.6f;  // seconds

}  // namespace

PracticeTimeTrialView& PracticeTimeTrialView::Create(core::Transform& parent) {
  auto& rect = ui::RectTransform::Create("PracticeTimeTrialView", &parent);
  rect.Fill();
  auto& view = rect.GetObject().Add<PracticeTimeTrialView>();
  ui::Image& time = theme::Pin(theme::CreatePanel(rect, {}, theme::HudChip), {0.5f, 1}, {0, -150}, {240, 88});
  time.takesTouches = false;
  view._textTime = &theme::CreateText(time, "", theme::Number(64));
  view._textScore =
      &theme::Pin(theme::CreateText(rect, "0", theme::Number(150)), {0.5f, 1}, {0, -290}, {700, 180});
  view._textScore->GetObject().name = "score";
  view._textHighscore = &theme::Pin(theme::CreateText(rect, "", theme::Strong(theme::PaleGold, 42)),
                                    {0.5f, 1}, {0, -408}, {900, 60});
  view._exitButton =
      &theme::Pin(theme::CreateIconButton<ui::AnimatedButton>(rect, "cross", theme::ButtonStyle::Red), {1, 1},
                  {-92, -150}, {104, 104});
  view._exitButton->GetObject().name = "exit";
  // The click is passed on as the view's own event, so listeners needn't know the button.
  view._exitButton->Clicked.Add<&PracticeTimeTrialView::ExitClicked>(&view);
  // Needs the time text created above, and fills it before the first update from the match.
  view.SetupTime(InitialTime);
  return view;
}

void PracticeTimeTrialView::SetupTime(float time) {
  // Rounds up, so 59.2 shows as 60 and 0.3 as 1; zero appears only when no time is left.
  const int32_t seconds = core::TruncToInt32(std::ceil(time));
  // The text is localized again only when the whole second changes. The initial -1 lets the first
  // call through, even for a time of 0.
  if (std::exchange(_shownSeconds, seconds) != seconds)
    Localizer::ApplyLocalization(_textTime.Get(), "second_abbreviation", {seconds});
}

void PracticeTimeTrialView::SetupScore(int32_t score) {
  if (score == _currentScore) {
    // A score of 0 that hasn't changed needs no counting, only the plain digit.
    if (score == 0) _textScore->SetText("0");
    return;
  }
  // An earlier count must stop first, or two routines would write to the same text in turn.
  StopRoutines();
  // The new score is stored at once, and counting starts from the former one even if that was not
  // yet reached on screen: on a change from 20 to 30, it starts at 20.
  StartRoutine(CountUp(std::exchange(_currentScore, score), score));
}

// Goes by the time passed, not by frames, so it takes equally long at any frame rate. From 10 to
// 20, after 0.15 seconds, it is at 12.5 and shows 12.
core::Routine PracticeTimeTrialView::CountUp(int32_t from, int32_t to) {
  const double start = core::Time::Now();
  for (double passed = 0; passed < kScoreAnimationTime; passed = core::Time::Now() - start) {
    // The difference is taken in double, so two scores far apart can't overflow an integer.
    const double shown = from + (double(to) - from) * passed / kScoreAnimationTime;
    _textScore->SetText(std::to_string(core::TruncToInt32(shown)));
    co_await core::NextFrame();
  }
  // The loop ends without having shown the last value, so it is set here exactly.
  _textScore->SetText(std::to_string(to));
}

void PracticeTimeTrialView::SetupHighscore(int32_t highscore) {
  Localizer::ApplyLocalization(_textHighscore.Get(), "practice_highscore", {std::to_string(highscore)});
}

void PracticeTimeTrialView::Dismiss() { GetObject().SetActive(false); }

PracticeEndView& PracticeEndView::Create() {
  constexpr float depth = 6;
  auto& view = ui::Canvas::Create("PracticeEndView", depth).GetObject().Add<PracticeEndView>();
  ui::Image& backdrop = theme::CreatePanel(view, {}, theme::Backdrop);
  backdrop.GetRect().Fill();
  theme::Place(theme::CreateIcon(view, "rays", 900), {0, 190}, {900, 900}).color =
      theme::PaleGold.WithAlpha(0.35f);
  view._textScore = &theme::Place(theme::CreateText(view, "0", theme::GoldTitle(300)), {0, 190}, {1000, 340});
  view._textScore->GetObject().name = "score";
  view._textHighscore = &theme::Place(theme::CreateText(view, "", theme::Title(64)), {0, -60}, {1000, 110});
  view._textHighscore->GetObject().name = "best";
  auto& home = theme::CreateButton<ui::AnimatedButton>(view, "", theme::ButtonStyle::Green);
  theme::CreateIcon(home, "home", 130);
  home.GetObject().name = "home";
  theme::Place(home, {0, -330}, {280, 176}).Clicked.Add<&PracticeEndView::HomeClicked>(&view);
  return view;
}

void PracticeEndView::Setup(int32_t score, int32_t formerBest) {
  _textScore->SetText(std::to_string(score));
  // Only a higher score is a record; equalling a former best of 12 shows that 12 again. The former
  // best must therefore be the one from before this run.
  if (score > formerBest) {
    theme::Dress(*_textHighscore, theme::GoldTitle(92));
    Localizer::ApplyLocalization(_textHighscore.Get(), "practice_end_new_record");
  } else {
    Localizer::ApplyLocalization(_textHighscore.Get(), "practice_end_highscore", {formerBest});
  }
}

PracticeEndViewController::PracticeEndViewController(int32_t score, int32_t formerBest)
    : ViewControllerImplementation(PracticeEndView::Create()) {
  TView().Setup(score, formerBest);
  // The home button ends in the same event as going back, so the owner has one thing to listen
  // for.
  TView().HomeClicked.Add<&PracticeEndViewController::Closed>(this);
}

PracticeAnimatedView& PracticeAnimatedView::Create(core::Transform& parent) {
  ui::Image& shade = theme::CreatePanel(parent, {}, ui::Surface(theme::Shade.WithAlpha(0.55f)));
  shade.GetRect().Fill();
  shade.GetObject().name = "PracticeAnimatedView";
  auto& view = shade.GetObject().Add<PracticeAnimatedView>();
  auto& reference = ui::RectTransform::Create("reference", &shade.GetTransform());
  reference.Fill();
  view._referenceTransform = &reference;
  // The shade itself is the button, and it fills the parent, so a tap needn't hit a particular
  // spot.
  shade.GetObject().Add<ui::Button>().Clicked.Add<&PracticeAnimatedView::ContinueClicked>(&view);
  shade.GetObject().SetActive(false);
  return view;
}

void PracticeAnimatedView::Show() { GetObject().SetActive(true); }
void PracticeAnimatedView::Dismiss() { GetObject().SetActive(false); }
// Puts the image under the full-size reference transform that Create has made.
void PracticeAnimatedView::SetAnimatedView(core::SceneObject& animatedImage) {
  animatedImage.GetTransform().SetParent(_referenceTransform.Get(), false);
}

}  // namespace modes
