#include "presentation/endmatch/result_screen.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localizer.h"
#include "ui/sound/button_sound_player.h"
#include "ui/theme/surfaces.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;

namespace {
std::string Localized(std::string_view key) { return ui::Localizer::Localize(key).Text; }
}  // namespace

ResultView& ResultView::Create() {
  constexpr float depth = 6;
  auto& view = ui::Canvas::Create("ResultView", depth).GetObject().Add<ResultView>();
  // Light enough for the celebration behind it.
  ui::Image& backdrop = theme::CreatePanel(view, {}, ui::Surface(theme::Shade.WithAlpha(0.42f)));
  backdrop.GetRect().SetAnchors({0, 0}, {1, 1});
  backdrop.GetRect().Fill();
  view._title = &theme::Place(theme::CreateText(view, "", theme::GoldTitle()), {0, 420}, {1060, 220});
  view._score = &theme::Place(theme::CreateText(view, "", theme::Number(260)), {0, 110}, {900, 300});
  view._playAgain =
      &theme::Place(theme::CreateButton(view, Localized("match_play_again"), theme::ButtonStyle::Green),
                    {0, -260}, {620, 176});
  view._leave = &theme::Place(theme::CreateButton(view, Localized("match_leave"), theme::ButtonStyle::Blue),
                              {0, -470}, {426, 140});
  return view;
}

void ResultView::Setup(bool isWon, const std::string& score) {
  _title->SetText(Localized(isWon ? "match_victory" : "match_defeat"));
  _score->SetText(score);
  core::Transform& title = _title->GetTransform();
  title.SetLocalScale({0.4f, 0.4f, 1});
  core::TweenLocalScale(title, core::Vector3::One, 0.5f).Eased(core::Ease::OutBack);
}

ResultScreen::ResultScreen(bool isWon, const std::string& score)
    : ViewControllerImplementation(ResultView::Create()) {
  TView().Setup(isWon, score);
  TView().PlayAgainButton().Clicked.Add<&ResultScreen::OnPlayAgain>(this);
  TView().LeaveButton().Clicked.Add<&ResultScreen::OnLeave>(this);
}

void ResultScreen::OnPlayAgain() {
  ui::ButtonSoundPlayer::PlaySound(ui::ButtonSoundType::Play);
  PlayAgain.Raise();
}
void ResultScreen::OnLeave() {
  ui::ButtonSoundPlayer::PlaySound(ui::ButtonSoundType::Back);
  Left.Raise();
}

}  // namespace presentation
