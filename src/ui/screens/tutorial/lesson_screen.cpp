/*
 * Draws what the first lesson asks for: the coach's words, a hand that shows what to do, score
 * markers, ratings and camera views. AttachTo creates the lasting parts on the match's screen,
 * mostly hidden, and the other methods then show, move or hide them. Spoken parts are storyboards,
 * and the methods that return a task let the lesson wait until the player is done with them.
 */
#include "ui/screens/tutorial/lesson_screen.h"

#include "engine/core/scene.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "modes/practice/ball_machine_presentation.h"
#include "modes/tutorial/score_markers.h"
#include "modes/tutorial/tutorial_gameplay_camera.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/short_lived_message_view.h"
#include "ui/screens/match/ball_machine_match.h"
#include "ui/screens/tutorial/recover_account.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/screens/tutorial/swiping_hand.h"

namespace ui {

namespace {

// A hand that taps at a place on the court, wherever the camera shows it.
class TappingHand : public core::Behaviour {
 public:
  static TappingHand& Create(core::Transform& screen, presentation::GameplayCamera& camera) {
    RectTransform& rect = RectTransform::Create("TappingHand", &screen);
    auto& hand = rect.GetObject().Add<TappingHand>();
    hand._camera = &camera;
    Image& icon = theme::CreateIcon(rect, "hand", 220);
    icon.takesTouches = false;
    rect.SetLocalRotation(core::Quaternion::Euler(0, 0, 35));
    icon.GetRect().SetPivot({0.5f, 0});  // turns about the wrist
    icon.GetRect().SetOffset({98, -219});
    constexpr float turn = 0.5f;  // seconds
    const auto turnTo = [&icon](float degrees) -> core::Tween& {
      return core::TweenLocalRotation(icon.GetTransform(), core::Quaternion::Euler(0, 0, degrees), turn)
          .Eased(core::Ease::InOutSine);
    };
    // One cycle lasts 0.25 + 0.5 + 0.5 + 0.5 = 1.75 seconds. It turns the icon alone, while
    // LateUpdate moves the parent, so the two don't disturb each other.
    core::Sequence::Create(icon).Wait(0.25).Append(turnTo(21.64f)).Append(turnTo(0)).Wait(0.5).Looped(-1);
    rect.GetObject().SetActive(false);
    return hand;
  }
  core::Vector3 Place;

 protected:
  void LateUpdate() override {
    const core::Vector3 seen = _camera->ShownCamera().WorldToViewport(Place);
    const core::Vector2 size = Canvas::ScreenSize();
    // Viewport coordinates run from 0 to 1, while offsets count from the screen's centre. On a
    // screen 1920 wide, a place seen at x = 0.75 gets an offset of 0.25 * 1920 = 480.
    RectTransform::Of(&GetTransform())->SetOffset({(seen.x - 0.5f) * size.x, (seen.y - 0.5f) * size.y});
  }

 private:
  core::Ref<presentation::GameplayCamera> _camera;
};

}  // namespace

// Sets the references that the other methods use without a check, so nothing may be shown before
// this. _recover stays null if no earlier account is offered, and _hint and _darkness are set by
// the stories that need them.
void LessonScreen::AttachTo(const BallMachineMatch& match) {
  _screen = match.Screen.get();
  core::Transform& view = match.Screen->TView().GetTransform();
  _camera = &match.Presentation->Pool(modes::TutorialGameplayCamera::Create(match.Presentation->Camera()));
  _place = &match.Presentation->Pool(presentation::GameplayAssetsFactory().CreateTapToMove());
  _markers = &modes::ScoreMarkersView::Create(view);
  _hand = &TappingHand::Create(view, match.Presentation->Camera()).GetObject();

  _howToSwipe = &SwipingHand::CreateBeside(view);

  if (AnimatedButton* recover = OfferEarlierAccount(_services, view, *_screen)) {
    theme::Pin(*recover, {1, 0}, {-220, 150}, {380, 90}).GetObject().SetActive(false);
    theme::CaptionOf(*recover).SetSize(34);
    _recover = recover;
  }

  _rating = &theme::CreateText(view, "", theme::Title(92));
  theme::Pin(*_rating, {0.5f, 1}, {0, -478}, {1000, 130}).GetObject().SetActive(false);  // below the goal
}

// Words

// Begins a story. Removes advice about the last stroke, which would show beside the story's messages.
StoryboardPresenter& LessonScreen::Story() const {
  if (auto* advice = core::Scene::FindFirst<ShortLivedMessageView>()) advice->DestroyView();
  return StoryboardPresenter::Begin(_services, *_screen);
}

// Turns a story into a task that completes after its last step. This also starts the story, so
// chain all other steps first.
static core::Task<> Told(StoryboardPresenter& story) {
  const core::CompletionSource<> source;  // cancels the task if the story is destroyed early
  story.ThenEndWith([source] { source.Complete(); }).Run();
  return source.GetTask();
}

// One guide for everything, as the court would show undimmed for a frame between two guides.
core::Task<> LessonScreen::Welcome(std::function<void()> welcomed, std::function<void()> explained) {
  // The callbacks run as steps of the story: welcomed after both intro messages, explained after
  // the message about swiping and before the player is asked to swipe. The task completes after
  // that request.
  return Told(
      Story()
          .AfterIntro({.Text = Localizer::Localize("tutorial_v2_welcome_to_courtfall")}, /*canSkip=*/true)
          .AfterIntro({.Text = Localizer::Localize("tutorial_v2_welcome_are_you_ready")}, true)
          .ThenExecute(std::move(welcomed))
          .ThenShowMessage({.Text = Localizer::Localize("tutorial_v4_basic_swipe"), .CanRecover = true})
          .ThenExecute(std::move(explained))
          .ThenAskForSwipe(Localizer::Localize("tutorial_v2_learn_to_swipe"),
                           Localizer::Localize("tutorial_v2_learn_to_swipe_subtitle"),
                           /*canRecover=*/true));
}

core::Task<> LessonScreen::Say(std::string_view text) {
  return Told(Story().ThenShowMessage({.Text = Localizer::Localize(text), .CanRecover = true}));
}

// The coach stays until the court has closed. Otherwise the court would show once more on the way home.
core::Task<> LessonScreen::Congratulate() {
  const core::CompletionSource<> source;
  Story()
      .ThenShowMessage({.Text = Localizer::Localize("tutorial_v2_beginner_match_won"), .StaysAfterTap = true})
      .ThenExecuteAndPause([source] { source.Complete(); })
      .Run();
  return source.GetTask();
}

// Over the court

void LessonScreen::ShowHowToSwipe(bool isShown) {
  _howToSwipe->Slide(isShown);
  if (_recover) _recover->GetObject().SetActive(isShown);
}

void LessonScreen::ShowGoal(std::string_view text, int32_t goal) {
  // The goal is used twice: as the number in the text, and as the markers' own goal.
  _markers->Setup(Localizer::Localize(text, {goal}), goal);
}
// Ignores the score it is given and advances the markers by one call, so it must be called once
// for each point.
void LessonScreen::ShowScore(int32_t) { _markers->IncreaseScore(); }

void LessonScreen::RateSwipe(bool isFast) {
  constexpr float change = 0.5f, stay = 2;  // seconds
  // A slow swipe brings the demonstration back, and a fast one puts it away. The recover button is
  // left as it is.
  _howToSwipe->Slide(!isFast);
  Localizer::ApplyLocalization(_rating.Get(), isFast ? "tutorial_v2_good_swipe" : "tutorial_v2_swipe_faster");
  theme::Dress(*_rating, isFast ? theme::GoldTitle(92) : theme::Title(92));
  _rating->GetObject().SetActive(true);
  core::Transform& words = _rating->GetTransform();
  // Stops the previous rating's sequence, whose last step would otherwise hide the new words too
  // early. A full run takes 0.5 + 2 + 0.5 = 3 seconds.
  core::Tween::KillAll(*_rating);
  words.SetLocalScale(core::Vector3::One * 0.01f);
  core::Sequence::Create(*_rating)
      .Append(core::TweenLocalScale(words, core::Vector3::One, change).Eased(core::Ease::OutBounce))
      .Wait(stay)
      .Append(core::TweenLocalScale(words, core::Vector3::One * 0.01f, change).Eased(core::Ease::InBounce))
      .Call([words = _rating] { words->GetObject().SetActive(false); });
}

void LessonScreen::PointAt(core::Vector3 place, std::string_view text) {
  _place->GetTransform().SetPosition(place);
  _place->SetActive(true);
  _hand->Get<TappingHand>()->Place = place;
  _hand->SetActive(true);
  // Without a text, the marker and the hand do the pointing alone, and no story is begun.
  if (text.empty()) return;
  _hint = &Story().ThenShowFloatingMessage({.Text = Localizer::Localize(text), .HidesOverlay = true});
  _hint->Run();
}

// The marker's active state doubles as the record of whether the screen points at something.
// Before AttachTo there is no marker, and so no place.
std::optional<core::Vector3> LessonScreen::Place() const {
  return _place && _place->IsActive() ? std::optional(_place->GetTransform().Position()) : std::nullopt;
}

void LessonScreen::StopPointing() {
  _place->SetActive(false);
  _hand->SetActive(false);
  if (_hint) _hint->Stop();
}

// The picture

core::Task<> LessonScreen::FadeOut() {
  const core::CompletionSource<> source;
  // The story is paused, not ended, once the screen is dark. It is kept because FadeIn continues
  // the same story.
  _darkness = &Story().ThenFadeOut().ThenExecuteAndPause([source] { source.Complete(); });
  _darkness->Run();
  return source.GetTask();
}
// Needs an earlier FadeOut, as it adds its step to that story and runs it on.
core::Task<> LessonScreen::FadeIn() { return Told(_darkness->ThenFadeIn()); }

void LessonScreen::LookFrom(core::Vector3 position, core::Vector3 eulerAngles) {
  _camera->TutorialCameraEnable(position, eulerAngles);
}
void LessonScreen::ResetCamera() { _camera->TutorialCameraDisable(); }

}  // namespace ui
