/*
 * Builds the popup that introduces a kind of booster and the slideshow of tutorial steps inside
 * it. Constant tables of text keys and media names decide what appears: content with steps leads
 * on to a tutorial page, content without them has just the announcement. Present() picks the page
 * to start with. In the slideshow the paginator holds the current position, and buttons, ended
 * videos and failed videos all move that position. Its Moved event reaches OnMoved(), which shows
 * the step and tells the popup whether it is the last one, so that the popup can swap its buttons.
 */
#include "ui/screens/consumables/booster_unlocked.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "foundation/client/quality_wrapper.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/paginator.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

constexpr BoosterCardContent BoosterCardContent::Strings{
    "string", "strings_unlocked_title", "strings_unlocked_description", {}};
constexpr BoosterCardContent BoosterCardContent::LockedBooster{
    "lock", "locked_booster_title", "locked_booster_description", {}};

// The contents are static constants, so the returned reference stays valid for the whole run. The
// popup depends on this: it keeps a pointer to the content, and the tutorial keeps a span of its
// steps.
const BoosterCardContent& BoosterCardContent::Of(const match::BoosterConfig& booster) {
  static constexpr Step drink[] = {
      {"energy-drink-1.mp4", "lesson_drinks_1", "energy_drink_tutorial_equip"},
      {"energy-drink-2.mp4", "lesson_drinks_2", "energy_drink_tutorial_tired"},
      {"energy-drink-3.mp4", "lesson_drinks_3", "energy_drink_tutorial_use"},
  };
  static constexpr BoosterCardContent energyDrink{"energy_drink", "energy_drink_unlocked_title",
                                                  "energy_drink_unlocked_description", drink};
  static constexpr BoosterCardContent slamPoints{
      "slam", "booster_double_slam_points_name", "booster_double_slam_points_description", {}};
  switch (booster.Type) {
    case match::BoosterType::ENERGY_DRINK: return energyDrink;
    case match::BoosterType::DOUBLE_SLAM_POINTS: return slamPoints;
    default: return LockedBooster;
  }
}

BoosterTutorialContainer& BoosterTutorialContainer::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("BoosterTutorialContainer", &parent.transform);
  rect.GetObject().Add<Column>(StackStyle{.spacing = 30, .stretch = true});
  auto& container = rect.GetObject().Add<BoosterTutorialContainer>();
  Image& screen = theme::CreateStage(rect, {873, 560}, theme::CardSurface(theme::Tone::Player));
  RectTransform& picture = RectTransform::Create("Picture", &screen.GetTransform());
  picture.Fill();
  container._video = &RemoteVideoView::Create(picture);
  container._video->Ended.Add<&BoosterTutorialContainer::OnVideoEnded>(&container);
  container._video->Failed.Add<&BoosterTutorialContainer::OnVideoFailed>(&container);
  // Room for the longest text, so that the popup keeps its height.
  container._message = &theme::CreateText(rect, "", theme::PopupText());
  container._message->GetRect().SetHints({.least = {-1, 170}});
  container._paginator = &Paginator::Create(rect, screen.GetObject());
  container._paginator->Moved.Add<&BoosterTutorialContainer::OnMoved>(&container);
  return container;
}

// `steps` is stored as a span without a copy, so the array must outlive the container. The fields
// are set first because OnMoved() reads them. The direct call with 0 shows the first step and
// tells the listeners about it, without counting on the paginator to report its starting position.
void BoosterTutorialContainer::Setup(std::span<const BoosterCardContent::Step> steps,
                                     bool tutorialVideoDisabled) {
  _steps = steps;
  // Either reason is enough to show the still pictures instead of the videos.
  _tutorialVideoDisabled = tutorialVideoDisabled || !foundation::QualityWrapper::EnableVideo();
  _paginator->Setup(int(steps.size()), /*isCircular=*/false);
  OnMoved(0);
}

void BoosterTutorialContainer::MoveNext() { _paginator->MoveNext(); }

// With three steps, index 1 gives 2 >= 3, so Moved reports false, and index 2 gives 3 >= 3, so it
// reports true. The event comes before the range check: without steps, index 0 still reports true,
// which brings up the popup's finish button, and then the method returns because there is nothing
// to show.
void BoosterTutorialContainer::OnMoved(int index) {
  Moved.Raise(size_t(index) + 1 >= _steps.size());
  if (size_t(index) >= _steps.size()) return;
  const BoosterCardContent::Step& step = _steps[size_t(index)];
  Localizer::ApplyLocalization(_message.Get(), step.TextKey);
  // A step whose video failed is tried again when it comes round, as long as another step hasn't
  // failed yet. Pictures take over for the whole tutorial once all steps are in `_failed`.
  if (_tutorialVideoDisabled || _failed.size() == _steps.size()) return _video->ShowPicture(step.Picture);
  _video->Play({.FilePath = "boosters",
                .FileName = std::string(step.Video),
                .Cacheable = true,
                .Sound = VideoSound::Booster});
}

// The remainder leads from the last step back to the first: of three steps, position 2 goes to (2
// + 1) % 3 = 0. A single step stays where it is.
void BoosterTutorialContainer::OnVideoEnded() {
  if (_steps.size() > 1)
    _paginator->MoveToPosition((_paginator->GetCurrentPosition() + 1) % int(_steps.size()));
}

// A failed video is passed over like one that has ended. `_failed` is a set of positions, so a
// second failure of the same step doesn't count twice. When positions 0, 1 and 2 of three steps
// have failed, the tutorial goes back to the start to run with pictures.
void BoosterTutorialContainer::OnVideoFailed() {
  _failed.insert(_paginator->GetCurrentPosition());
  if (_failed.size() == _steps.size())
    _paginator->MoveToPosition(0);
  else
    OnVideoEnded();
}

// Builds both pages at once and hides the tutorial; ShowUnlocked() or ShowTutorial() has to follow
// to start one of them. `content` must outlive the view, which keeps its address.
BoosterUnlockedPopupView& BoosterUnlockedPopupView::Create(const BoosterCardContent& content) {
  auto& view =
      PopupView::Create<BoosterUnlockedPopupView>("BoosterUnlockedPopupView", content.UnlockTitleKey);
  view._content = &content;
  view._unlocked = &RectTransform::Create("Unlocked", &view.Panel());
  view._unlocked->GetObject().Add<Column>(StackStyle{.spacing = 40, .stretch = true});
  Image& stage = theme::CreateStage(*view._unlocked, {873, 560}, theme::CardSurface(theme::Tone::Epic));
  theme::Place(theme::CreateIcon(stage, "rays"), {}, {1100, 1100}).color = core::Color::White.WithAlpha(0.3f);
  theme::Place(theme::CreateIcon(stage, "glow"), {}, {620, 620});
  RectTransform& booster = RectTransform::Create("Booster", &stage.GetTransform());
  // The side pictures mirror each other: side -1 stands at x = -205 and is turned by 16 degrees,
  // side 1 stands at x = 205 and is turned by -16.
  if (!content.Steps.empty())  // energy drinks are shown as a group of three
    for (const float side : {-1.f, 1.f})
      theme::Place(theme::CreateIcon(booster, content.Picture), {side * 205, -60}, {260, 260})
          .GetTransform()
          .SetLocalRotation(core::Quaternion::Euler({0, 0, side * -16}));
  theme::Place(theme::CreateIcon(booster, content.Picture), {}, {430, 430});
  // The parent of all the booster pictures is kept, so that one tween scales the group as a whole.
  view._booster = &booster;
  CreateLocalizedText(*view._unlocked, content.UnlockDescriptionKey, theme::PopupText());
  view._tutorial = &BoosterTutorialContainer::Create(view.Panel());
  view._tutorial->GetObject().SetActive(false);
  view._tutorial->Moved.Add<&BoosterUnlockedPopupView::OnMoved>(&view);
  view._nextButton = &CreateTextButton(view.Panel(), "Next", "guide_next", theme::ButtonStyle::Green);
  view._finishButton = &CreateTextButton(view.Panel(), "Finish", "button_got_it", theme::ButtonStyle::Green);
  view._nextButton->Clicked.Add<&BoosterUnlockedPopupView::OnNext>(&view);
  view._finishButton->Clicked.Add<&BoosterUnlockedPopupView::CloseClicked>(&view);
  for (const auto& button : {view._nextButton, view._finishButton})
    theme::RectOf(*button).SetSize({640, theme::ButtonHeight});
  view._finishButton->GetObject().SetActive(false);
  return view;
}

void BoosterUnlockedPopupView::ShowUnlocked() {
  constexpr float seconds = 0.8f;
  SetupCloseButton(_content->Steps.empty());
  _nextButton->GetObject().SetActive(!_content->Steps.empty());
  _nextButton->SetInteractable(false);
  _booster->SetLocalScale({});
  core::TweenLocalScale(*_booster, core::Vector3::One, seconds)
      .Eased(core::Ease::OutBack)
      .Delayed(0.3f)
      .OnEnd([next = _nextButton] { next->SetInteractable(true); });
}

// The flag for disabled videos is passed on here, so it has to be set before this call. Setup()
// raises Moved, and through it OnMoved() chooses between Next and Finish for the first step.
void BoosterUnlockedPopupView::ShowTutorial() {
  _unlocked->GetObject().SetActive(false);
  _tutorial->GetObject().SetActive(true);
  _tutorial->Setup(_content->Steps, _tutorialVideoDisabled);
  SetupCloseButton(true);
}

// One button serves both pages: whether the tutorial is active tells if a click opens it or goes
// to its next step.
void BoosterUnlockedPopupView::OnNext() {
  _tutorial->GetObject().IsActiveSelf() ? _tutorial->MoveNext() : ShowTutorial();
}

void BoosterUnlockedPopupView::OnMoved(bool isLast) {
  _nextButton->GetObject().SetActive(!isLast);
  _finishButton->GetObject().SetActive(isLast);
}

BoosterUnlockedPopupViewController::BoosterUnlockedPopupViewController(const Services& services,
                                                                       const BoosterCardContent& content,
                                                                       bool skipUnlockAnimation)
    : ExclusivePopupViewController(BoosterUnlockedPopupView::Create(content), services->LiveopsTools),
      _services(services),
      _skipUnlockAnimation(skipUnlockAnimation) {
  TView().SetTutorialVideoDisabled(
      services->Configuration->RemoteConfiguration().BoostersConfiguration.TutorialVideoDisabled);
}

// Without the unlock animation its sound is left out too, and the popup starts on the tutorial
// page.
void BoosterUnlockedPopupViewController::Present() {
  ExclusivePopupViewController::Present();
  if (_skipUnlockAnimation) return TView().ShowTutorial();
  _services->MetagameAudio->PlayBoosterUnlockedVFX();
  TView().ShowUnlocked();
}

std::shared_ptr<BoosterUnlockedPopupViewController> CreateBoosterUnlockedPopupViewController(
    const Services& services, const BoosterCardContent& content, bool skipUnlockAnimation) {
  return core::Make<BoosterUnlockedPopupViewController>(services, content, skipUnlockAnimation);
}

}  // namespace ui
