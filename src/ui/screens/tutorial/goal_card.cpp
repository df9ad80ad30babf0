/*
 * Shows a drill's goal on a card over a darkened screen, and tells the caller when the player has
 * tapped. The controller creates the view, fills in the goal and listens to the button that covers
 * the screen. Presenting frees the cursor and lets the card pop up; a tap dismisses the controller
 * and then raises Understood.
 */
#include "ui/screens/tutorial/goal_card.h"

#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

GoalCardView& GoalCardView::Create() {
  auto& view = Canvas::Create("GoalCardView").GetObject().Add<GoalCardView>();
  Image& ground = theme::CreatePanel(view, {}, Surface(core::Color::Black.WithAlpha(0.45f)));
  ground.GetObject().name = "Ground";
  ground.GetRect().Fill();
  ground.GetObject().Add<Button>().Clicked.Add<&GoalCardView::Clicked>(&view);

  Image& card = theme::CreatePanel(view, {}, theme::Panel);
  // Lets taps on the panel through to the ground, which holds the only button.
  card.takesTouches = false;
  view._card = &theme::Place(card, {0, 260}, {900, 300}).GetRect();
  theme::Place(theme::CreateIcon(card, "target", 240), {0, 190}, {240, 240});
  view._goal = &theme::CreateText(card, "", theme::Strong(theme::Ink, 68).Wrapped());
  view._goal->GetRect().Fill(50, 40, 50, 70);
  Text& prompt = CreateLocalizedText(view, "tap_to_continue", theme::Title(52));
  theme::Place(prompt, {0, 30}, {900, 100});
  return view;
}

void GoalCardView::Setup(const LocalizedString& goal) { Localizer::ApplyLocalization(_goal.Get(), goal); }

void GoalCardView::Appear() {
  _card->SetLocalScale(core::Vector3::One * 0.4f);
  // Real time lets the card grow even while game time is slowed or stopped.
  core::TweenLocalScale(*_card, core::Vector3::One, 0.4f).Eased(core::Ease::OutBack).InRealTime();
}

GoalCardViewController::GoalCardViewController(const LocalizedString& goal)
    : ViewControllerImplementation(GoalCardView::Create()) {
  TView().Setup(goal);
  TView().Clicked.Add<&GoalCardViewController::Leave>(this);
}

// Gamepad players need the cursor, which matches suppress, to answer.
void GoalCardViewController::Present() {
  presentation::GestureRecognizer::SetCursorSuppressed(false);
  TView().Appear();
}
void GoalCardViewController::Dismiss() { presentation::GestureRecognizer::SetCursorSuppressed(true); }

void GoalCardViewController::Leave() {
  // Later taps, such as those while the card is closing, are ignored, so Understood is raised
  // once.
  if (std::exchange(_isLeaving, true)) return;
  SelfDismiss();
  Understood();
}

}  // namespace ui
