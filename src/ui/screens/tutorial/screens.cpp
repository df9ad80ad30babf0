/*
 * Builds the tutorial's screens with sample content and lists them by name in a folder. Each Make
 * function returns a controller that is ready to present. Two of them need more than texts and
 * numbers: the intro changes the configuration first, and the overlay needs a button to point at.
 */
#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/tutorial/coach_overlay.h"
#include "ui/screens/tutorial/goal_card.h"
#include "ui/screens/tutorial/metagame_overlay.h"
#include "ui/screens/tutorial/swipe_lesson.h"
#include "ui/screens/tutorial/tutorial_dialog.h"
#include "ui/screens/tutorial/tutorial_overlay.h"

namespace ui {

namespace {

// The text takes an argument, here 2, which is filled in when it is localized.
ViewController::Pointer MakeCoach(const Services& services) {
  return CreateCoachOverlayViewController(services,
                                          {.Text = Localizer::Localize("level_cap_popup_info_page1", {2})});
}

// With what operators may allow: skipping the lessons, and recovering an earlier account.
ViewController::Pointer MakeIntro(const Services& services) {
  // A copy of the whole configuration, so the other settings keep their values when it is put back
  // with two flags raised.
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.TutorialConfiguration.SkipOnboardingTutorialEnabled = true;
  remote.TutorialConfiguration.EnableRecoverAccount = true;
  // The services hold the configuration as const, hence the cast. The update comes before the
  // controller is made, so code that reads the flags from these services, as OfferEarlierAccount
  // does, finds them on.
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  return core::Make<CoachOverlayIntroViewController>(
      services, CoachMessage{.Text = Localizer::Localize("level_cap_popup_info_page2"), .CanRecover = true},
      /*canSkip=*/true);
}

ViewController::Pointer MakeOverlay(const Services& services) {
  const core::Ref<Canvas> canvas = &Canvas::Create("Target", 10);
  // Hidden for now, since this function prepares the screen and the first function given to
  // ShownBy shows it.
  canvas->GetObject().SetActive(false);
  Image& ground = theme::CreateBackground(*canvas);
  // The overlay is given the address of this button's rectangle, so the canvas that holds the
  // button has to live as long as the overlay points at it.
  AnimatedButton& target =
      CreateTextButton(ground, "Upgrade", "card_upgrade_button", theme::ButtonStyle::Green);
  theme::Pin(theme::CreateBadge(target, "2"), {1, 1}, {-10, 0}, {68, 68});
  theme::Place(target, {240, -300}, {460, 150});
  const auto overlay = CreateTutorialOverlayViewController(services);
  overlay->TView().Canvas().depth = 20;
  overlay->Display({.Target = &theme::RectOf(target),
                    .BlocksBackground = true,
                    .Message = Localizer::Localize("level_cap_popup_info_page2"),
                    .MessageOffset = {0, 130}});
  // Two objects make up this screen, so ShownBy gets one function that shows both and one that
  // destroys both. They capture by value, which keeps the overlay's controller alive after this
  // function returns.
  return ShownBy(
      [=] {
        canvas->GetObject().SetActive(true);
        overlay->PresentImplementation();
      },
      [=] {
        canvas->GetObject().Destroy();
        overlay->Destroy();
      });
}

ViewController::Pointer MakeSwipeLesson(const Services&) {
  return core::Make<SwipeLessonViewController>(Localizer::Localize("tutorial_v2_how_to_serve_title"),
                                               Localizer::Localize("swipe_to_hit_the_ball"));
}

ViewController::Pointer MakeGoalCard(const Services&) {
  return core::Make<GoalCardViewController>(Localizer::Localize("tutorial_goal_score", {1000}));
}

ViewController::Pointer MakeDialog(const Services& services) {
  const auto dialog = core::Make<TutorialDialogViewController>(services);
  dialog->Setup(Localizer::Localize("tutorial_dialog_points_alternative"), nullptr);
  return dialog;
}

ViewController::Pointer MakeScoreTutorial(const Services& services) {
  const auto dialog = core::Make<ScoreTutorialViewController>(services);
  dialog->Setup(Localizer::Localize("tutorial_dialog_points_alternative"), nullptr);
  return dialog;
}

ViewController::Pointer MakeFeedback(const Services&) {
  const auto feedback = core::Make<TutorialFeedbackViewController>();
  feedback->Setup(Localizer::Localize("tutorial_v2_good_swipe"));
  return feedback;
}

ViewController::Pointer MakeMetagameOverlay(const Services&) {
  auto& view = MetagameOverlayView::Create();
  view.OpenDialog({-200, 100}, Localizer::Localize("metagame_tutorial_dialog_better_equipment"),
                  MetagameOverlayView::DialogAnchorType::Left);
  // The hand is placed, made visible and then sent to {0, 0}, in this order, so that its move
  // starts from where it was put.
  view.SetHand({-400, -500}, MetagameOverlayView::HandImageType::Drag);
  view.ShowHand(true);
  view.MoveHand({0, 0}, {.MoveDuration = 1, .FadeDuration = 0.3f});
  return core::Make<ViewControllerImplementation<MetagameOverlayView>>(view);
}

// Entries without a third value leave it to ListedScreen's default.
constexpr ListedScreen kScreens[] = {
    {"CoachOverlayView", MakeCoach, 4},
    {"CoachOverlayIntroView", MakeIntro, 3},
    {"TutorialOverlayView", MakeOverlay, 3},
    {"SwipeLessonView", MakeSwipeLesson, 0.8f},
    {"GoalCardView", MakeGoalCard},
    {"TutorialDialogView", MakeDialog},
    {"ScoreTutorialView", MakeScoreTutorial, 6},
    {"TutorialFeedbackView", MakeFeedback},
    {"MetagameOverlayView", MakeMetagameOverlay, 0.6f},
};

}  // namespace

// With constinit the compiler insists on constant initialization, so other static objects can use
// the folder while they are being constructed.
constinit const ScreenFolder TutorialScreens{"tutorial", kScreens};

}  // namespace ui
