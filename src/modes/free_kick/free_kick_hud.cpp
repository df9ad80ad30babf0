/*
 * Builds the free kick screen and carries its numbers and its exit click. Updates go from the
 * controller to the view, which writes them into its texts, and are dropped when the view is gone.
 * The popup is built hidden along with the rest and shown at the end of the match. A click on its
 * button goes the other way: the view raises ExitClicked, and the controller runs the function it
 * was given with the popup.
 */
#include "modes/free_kick/free_kick_hud.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/localized_widgets.h"
#include "ui/theme/widgets.h"

namespace modes {

namespace theme = ui::theme;

FreeKickGameplayHUDView& FreeKickGameplayHUDView::Create(core::Transform& parent) {
  constexpr float shade = 380, middle = 142, height = 98;
  ui::RectTransform& rect = ui::RectTransform::Create("FreeKickGameplayHUDView", &parent);
  rect.Fill();
  auto& view = rect.GetObject().Add<FreeKickGameplayHUDView>();
  ui::Image& ground = theme::CreatePanel(rect, {}, theme::HudShade);
  // The shade and the plates are only to be looked at, so they let touches through to the game
  // below.
  ground.takesTouches = false;
  // Anchored to both top corners, the shade follows the screen's width and hangs down by its fixed
  // height.
  ground.GetRect().SetAnchors({0, 1}, {1, 1});
  ground.GetRect().SetOffsets({0, -shade}, {0, 0});

  // The x is half the width, counted inwards from the corner, and so negative on the right: 210
  // for 420 and -140 for 280.
  const auto plate = [&](core::Vector2 corner, float x, float width, bool isOpponentSide, const char* icon,
                         const char* name) -> ui::Text* {
    ui::Image& panel = theme::Pin(theme::CreatePanel(rect, {}, theme::HudPlate(isOpponentSide)), corner,
                                  {x, -middle}, {width, height});
    panel.takesTouches = false;
    theme::Pin(theme::CreateIcon(panel, icon), {0, 0.5f}, {74, 0}, {84, 84});
    ui::Text& words = theme::CreateText(panel, "", theme::Number(64));
    // The left margin keeps the words off the icon, which ends at 74 + 42 = 116.
    words.GetRect().Fill(120, 0, 24, 0);
    words.GetObject().name = name;
    return &words;
  };
  view._textScore = plate({0, 1}, 210, 420, false, "target", "score");
  view._textBallsRemaining = plate({1, 1}, -140, 280, true, "football", "balls");
  view.CreateEndGamePopup();
  return view;
}

void FreeKickGameplayHUDView::CreateEndGamePopup() {
  ui::Image& backdrop = theme::CreatePanel(*this, {}, theme::Backdrop);
  backdrop.GetRect().Fill();
  _endGamePopup = &backdrop.GetObject();
  _endGamePopup->name = "EndGamePopup";
  ui::RectTransform& room = ui::RectTransform::Create("Room", &backdrop.GetTransform());
  room.Fill();
  theme::Place(theme::CreateIcon(room, "rays"), {0, 190}, {1100, 1100}).color =
      theme::PaleGold.WithAlpha(0.35f);
  theme::Place(theme::CreateIcon(room, "football"), {0, 300}, {360, 360});
  theme::Place(ui::CreateLocalizedText(room, "free_kick_match_end", theme::Title(110).Capitals()), {0, 640},
               {1040, 150});
  _endGameScore = &theme::Place(theme::CreateText(room, "", theme::GoldTitle(220)), {0, -20}, {1000, 260});
  _endGameScore->GetObject().name = "score";
  theme::Place(ui::CreateLocalizedText(room, "free_kick_points", theme::Title(56)), {0, -180}, {900, 80});
  ui::AnimatedButton& exit =
      theme::Place(ui::CreateTextButton(room, "Exit", "free_kick_continue", theme::ButtonStyle::Green),
                   {0, -420}, {600, 176});
  exit.Clicked.Add<&FreeKickGameplayHUDView::ExitClicked>(this);
  _endGamePopupAnimation = &GetObject().Add<ui::FxActionPlayer>();
  _endGamePopupAnimation->AddAction({std::make_shared<ui::FxAlphaEffect>(), _endGamePopup.Get(), 0.3});
  // Hidden only after everything in it has been built, and it stays so until ShowEndGamePopup.
  _endGamePopup->SetActive(false);
}

void FreeKickGameplayHUDView::UpdateScore(int32_t score, int32_t maxScore) {
  _textScore->SetText(core::FormatPositional("{0}/{1}", {score, maxScore}));
}
void FreeKickGameplayHUDView::UpdateBallsRemaining(int32_t remaining) {
  _textBallsRemaining->SetText(std::to_string(remaining));
}

// The score is set before the popup becomes active, so the fade never shows an old or empty text.
void FreeKickGameplayHUDView::ShowEndGamePopup(int32_t score, int32_t maxScore) {
  _endGameScore->SetText(core::FormatPositional("{0}/{1}", {score, maxScore}));
  _endGamePopup->SetActive(true);
  _endGamePopupAnimation->Play();
}

FreeKickGameplayHUDViewController::FreeKickGameplayHUDViewController(core::Transform& screen)
    : ViewControllerImplementation(FreeKickGameplayHUDView::Create(screen), screen) {
  TView().ExitClicked.Add<&FreeKickGameplayHUDViewController::OnExit>(this);
}

// The match may outlive its screen for a moment.
void FreeKickGameplayHUDViewController::SetShown(bool isShown) {
  if (View()) TView().GetObject().SetActive(isShown);
}
void FreeKickGameplayHUDViewController::UpdateScore(int32_t score, int32_t maxScore) {
  if (View()) TView().UpdateScore(score, maxScore);
}
// Turns balls launched into balls left: 4 of 10 launched shows 6. More launched than the total
// shows 0, not a negative number.
void FreeKickGameplayHUDViewController::UpdateBallsRemaining(int32_t launched, int32_t totalBalls) {
  if (View()) TView().UpdateBallsRemaining(std::max(totalBalls - launched, 0));
}

void FreeKickGameplayHUDViewController::ShowEndGamePopup(int32_t score, int32_t maxScore,
                                                         std::function<void()> onExitClicked) {
  // Stored before the popup is shown, so the button has something to run from its first moment. A
  // later call replaces the function.
  _onExitClicked = std::move(onExitClicked);
  // The player needs the cursor again to reach the button.
  presentation::GestureRecognizer::SetCursorSuppressed(false);
  if (View()) TView().ShowEndGamePopup(score, maxScore);
}

void FreeKickGameplayHUDViewController::OnExit() {
  // The function is moved out before it runs, so a second click finds nothing and leaves the match
  // only once. The local copy also keeps it alive if the call itself changes or destroys the
  // member.
  if (const auto exit = std::exchange(_onExitClicked, nullptr)) exit();
}

}  // namespace modes
