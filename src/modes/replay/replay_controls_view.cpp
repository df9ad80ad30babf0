/*
 * Builds the bar of buttons over a replay and turns clicks into the actions that its owner has
 * set. Each click plays a sound and then calls a method of the view, which updates the view's own
 * state before it calls the matching action. Two flags, for the pause and for the chosen camera,
 * decide which buttons are shown and how they look. Setup has to supply the actions before a
 * button is used.
 */
#include "modes/replay/replay_controls_view.h"

#include "engine/core/scene_object.h"
#include "ui/sound/button_sound_player.h"
#include "ui/theme/widgets.h"

namespace modes {

namespace theme = ui::theme;

namespace {

constexpr core::Vector2 kIcon{128, 128}, kCamera{330, 112};
constexpr float kHeight = 120;  // above the screen's lower edge

ui::Button& CreateCameraButton(ReplayControlsView& view, const char* name, const std::string& player) {
  ui::Button& button = theme::CreateButton(view, "");
  button.GetObject().name = name;
  theme::Pin(theme::CreateIcon(button, "camera"), {0, 0.5f}, {44, 0}, {56, 56});
  ui::Text& caption = theme::CaptionOf(button);
  // The caption is a player's name and not a text of the game, so tags are switched off before it
  // is set.
  caption.SetTags(false);
  caption.SetText(player);
  return button;
}

}  // namespace

ReplayControlsView& ReplayControlsView::Create(core::Transform& parent, const std::string& homeName,
                                               const std::string& opponentName) {
  auto& rect = ui::RectTransform::Create("ReplayControlsView", &parent);
  rect.Fill();
  auto& view = rect.GetObject().Add<ReplayControlsView>();
  // Ties a button to a sound and a method of the view. The view owns the connection that this
  // makes.
  const auto click = [&view](ui::Button& button, ui::ButtonSoundType sound, auto action) {
    view.Own(button.Clicked.Add([&view, sound, action] {
      ui::ButtonSoundPlayer::PlaySound(sound);
      (view.*action)();
    }));
  };
  ui::Button& back = theme::CreateIconButton(view, "back");
  back.GetObject().name = "Back";
  click(theme::Pin(back, {0, 0}, {100, kHeight}, kIcon), ui::ButtonSoundType::Back,
        &ReplayControlsView::Back);

  // Pause and resume are two buttons in the same place with the same method; only one of them is
  // active at a time.
  for (const bool pauses : {true, false}) {
    ui::Button& button = theme::CreateIconButton(view, pauses ? "pause" : "play", theme::ButtonStyle::Green);
    button.GetObject().name = pauses ? "Pause" : "Resume";
    click(theme::Pin(button, {1, 0}, {-100, kHeight}, kIcon), ui::ButtonSoundType::Default,
          &ReplayControlsView::PauseResume);
    (pauses ? view._pause : view._resume) = &button;
  }
  // A replay starts unpaused, so at first only the pause button is seen.
  view._resume->GetObject().SetActive(false);

  view._share = &theme::CreateIconButton(view, "share");
  view._share->GetObject().name = "Share";
  click(theme::Pin(*view._share, {1, 0}, {-100, kHeight + 160}, kIcon), ui::ButtonSoundType::Default,
        &ReplayControlsView::Share);

  view._homeCamera = &CreateCameraButton(view, "HomeCamera", homeName);
  view._opponentCamera = &CreateCameraButton(view, "OpponentCamera", opponentName);
  click(theme::Pin(*view._homeCamera, {0.5f, 0}, {-178, kHeight}, kCamera), ui::ButtonSoundType::Select,
        &ReplayControlsView::HomeCamera);
  click(theme::Pin(*view._opponentCamera, {0.5f, 0}, {178, kHeight}, kCamera), ui::ButtonSoundType::Select,
        &ReplayControlsView::OpponentCamera);
  // Comes last because it dresses both camera buttons, which must exist by then.
  view.ShowSelection();
  return view;
}

void ReplayControlsView::Setup(Actions actions) {
  _actions = std::move(actions);
  // Share is the one action tested for null here; the others are called without a test and have to
  // be set.
  _share->GetObject().SetActive(_actions.Share != nullptr);
}

void ReplayControlsView::PauseResume() {
  // The flag changes before the action runs, so an action that asks Paused() gets the new state.
  _paused = !_paused;
  _pause->GetObject().SetActive(!_paused);
  _resume->GetObject().SetActive(_paused);
  _paused ? _actions.Pause() : _actions.Resume();
}

void ReplayControlsView::SelectCamera(bool home) {
  // Choosing the current camera does nothing, even during a pause, so the hint about disabled
  // cameras comes only for a real change.
  if (home == _isHomeSelected) return;
  // Returns before the selection changes, so the buttons keep showing the camera that is in use.
  if (_paused) return _actions.DisabledCamera();
  _isHomeSelected = home;
  ShowSelection();
  home ? _actions.HomeCamera() : _actions.OpponentCamera();
}

void ReplayControlsView::ShowSelection() {
  for (const bool home : {true, false}) {
    // True for exactly one of the two: with the opponent selected, the flag is false and matches
    // only home == false.
    const bool isSelected = home == _isHomeSelected;
    ui::Button& button = home ? *_homeCamera : *_opponentCamera;
    theme::Dress(button, isSelected ? theme::ButtonStyle::Green : theme::ButtonStyle::Blue);
    button.GetTransform().SetLocalScale({1, isSelected ? 1.08f : 0.94f, 1});
    theme::IconOf(button).GetObject().SetActive(isSelected);
    // The selected button shows its icon, so its caption starts at 80 instead of 14 to leave room
    // for it.
    theme::CaptionOf(button).GetRect().Fill(isSelected ? 80 : 14, 8, 14, 8);
  }
}

}  // namespace modes
