#include "presentation/endmatch/result_view.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "presentation/endmatch/dissolve_animation_controller.h"
#include "presentation/hud/messages/capitals.h"
#include "ui/kit/animated_button.h"
#include "ui/theme/surfaces.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;

namespace {

constexpr core::Vector2 kPlate{1045, 232};

std::string Localized(std::string_view key) { return ui::Localizer::Localize(key).Text; }

// Hangs from the middle of the screen's upper (1) or lower edge (0).
template <class T>
T& From(float edge, T& widget, float away, core::Vector2 size) {
  ui::RectTransform& rect = theme::RectOf(widget);
  rect.SetAnchors({0.5f, edge}, {0.5f, edge});
  rect.SetSize(size);
  rect.SetOffset({0, edge > 0 ? -away : away});
  return widget;
}

// Dark where words stand, clear where the winner does.
ui::Surface Shade() {
  const auto shade = [](float strength) { return theme::Shade.WithAlpha(strength); };
  return ui::Surface(ui::Fill(
      {{0, shade(0.55f)}, {0.2f, shade(0)}, {0.5f, shade(0)}, {0.72f, shade(0.6f)}, {1, shade(0.9f)}}));
}

void CreateSide(ui::Image& plate, const ResultView::Player& player, bool isOpponent) {
  const theme::Tone& tone = isOpponent ? theme::Tone::Opponent : theme::Tone::Player;
  const float side = isOpponent ? 1.f : -1.f, lean = 46;
  ui::Surface half(ui::Fill({tone.dark, tone.light, isOpponent ? -90.f : 90.f}));
  half.Gloss(0.16f);
  half.radii = isOpponent ? std::array{0.f, 28.f, 0.f, 28.f} : std::array{28.f, 0.f, 28.f, 0.f};
  isOpponent ? half.Slant(lean, 0) : half.Slant(0, lean);
  const float width = kPlate.x / 2 - 4;
  theme::Place(theme::CreatePanel(plate, {}, half), {side * kPlate.x / 4, 0}, {width, kPlate.y - 12});
  ui::Image& portrait = theme::CreatePortrait(plate, "portrait_" + player.Look, 172, tone);
  portrait.GetRect().SetOffset({side * 414, 38});
  ui::Text& name = theme::CreateText(plate, "", theme::Caption(tone, 44));
  name.SetTags(false);
  name.SetText(player.Name);
  theme::Place(name, {side * 392, -82}, {236, 54});
  theme::Place(theme::CreateText(plate, std::to_string(player.Score), theme::Number(168)), {side * 118, 4},
               {210, 190});
}

// Last of all, grain by grain.
void Appear(ui::Image& image) {
  constexpr float seconds = 0.7f, delay = 0.6f;
  image.material = std::make_shared<render::Material>();
  auto& dissolve = image.GetObject().Add<DissolveAnimationController>();
  dissolve.imageObject = &image.GetObject();
  dissolve.DissolveValue = 1;
  core::TweenTo(dissolve, dissolve.DissolveValue, 0, seconds).Delayed(delay);
}

}  // namespace

ResultView& ResultView::Create(bool isWon, const Player& player, const Player& opponent) {
  constexpr float depth = 6;
  auto& view = ui::Canvas::Create("ResultView", depth).GetObject().Add<ResultView>();
  ui::Image& shade = theme::CreatePanel(view, {}, Shade());
  shade.GetRect().SetAnchors({0, 0}, {1, 1});
  shade.GetRect().Fill();
  ui::Text& title = theme::CreateText(view, Localized(isWon ? "match_victory" : "match_defeat"),
                                      isWon ? theme::GoldTitle(210) : theme::Title(210));
  view._title = &From(1, title, 230, {1080, 260});

  ui::Image& plate = From(0, theme::CreatePanel(view, {}, theme::DarkPanel), 690, kPlate);
  CreateSide(plate, player, false);
  CreateSide(plate, opponent, true);
  ui::Image& winner = theme::CreatePill(plate, Localized("match_winner"));
  winner.GetRect().SetOffset({isWon ? -190.f : 190.f, kPlate.y / 2});
  ui::Image& crown = theme::CreateIcon(plate, "crown", 150);
  crown.GetRect().SetOffset({isWon ? -414.f : 414.f, 168});
  Appear(crown);

  view._plate = &plate;

  const auto button = [&view](const char* name, const std::string& text, const theme::ButtonStyle& style,
                              ui::ButtonSoundType sound) -> ui::AnimatedButton& {
    auto& made = theme::CreateButton<ui::AnimatedButton>(view, text, style);
    made.GetObject().name = name;
    made.SoundType = sound;
    return made;
  };
  const auto half = [&](const char* name, const char* key, ui::ButtonSoundType sound, float side) {
    ui::AnimatedButton& made = button(name, InCapitals(key).Text, theme::ButtonStyle::Blue, sound);
    const core::Vector2 size{(kPlate.x - 25) / 2, theme::ButtonHeight};
    From(0, made, 212, size);
    theme::RectOf(made).SetOffset({side * (kPlate.x - size.x) / 2, 212});
    return &made;
  };
  using Sound = ui::ButtonSoundType;
  view._playAgain =
      &From(0, button("PlayAgain", Localized("match_play_again"), theme::ButtonStyle::Green, Sound::Play),
            406, {1045, 176});
  view._leave = half("Leave", "match_leave", Sound::Back, -1);
  view._swipeSettings = half("SwipeSettings", "settings_swipe_label", Sound::Confirm, 1);
  view._playAgain->Clicked.Add<&ResultView::PlayAgainClicked>(&view);
  view._leave->Clicked.Add<&ResultView::LeaveClicked>(&view);
  view._swipeSettings->Clicked.Add<&ResultView::SwipeSettingsClicked>(&view);
  return view;
}

void ResultView::HideSwipeSettings() {
  _swipeSettings->GetObject().SetActive(false);
  From(0, *_leave, 212, {kPlate.x, theme::ButtonHeight});
}

void ResultView::OfferToWatchAgain() {
  ui::Localizer::ApplyLocalization(_playAgain->GetObject().GetInChildren<ui::Text>(), "match_watch_again");
}

void ResultView::Enter() {
  _title->GetTransform().SetLocalScale({0.4f, 0.4f, 1});
  core::TweenLocalScale(_title->GetTransform(), core::Vector3::One, 0.5f).Eased(core::Ease::OutBack);
  const auto rise = [](core::Behaviour& widget, float delay) {
    constexpr float below = 900, seconds = 0.45f;
    ui::RectTransform& rect = theme::RectOf(widget);
    const core::Vector2 there = rect.Offset();
    rect.SetOffset(there - core::Vector2{0, below});
    core::Tween::Run(rect, seconds,
                     [&rect, there](float way) {
                       rect.SetOffset(there - core::Vector2{0, below * (1 - way)});
                     })
        .Eased(core::Ease::OutBack, 0.8f)
        .Delayed(delay);
  };
  rise(*_plate, 0.1f);
  rise(*_playAgain, 0.25f);
  rise(*_leave, 0.35f);
  rise(*_swipeSettings, 0.35f);
}

ResultViewController::ResultViewController(bool isWon, const ResultView::Player& player,
                                           const ResultView::Player& opponent)
    : ViewControllerImplementation(ResultView::Create(isWon, player, opponent)) {
  TView().PlayAgainClicked.Add<&ResultViewController::PlayAgain>(this);
  TView().LeaveClicked.Add<&ResultViewController::Left>(this);
  TView().SwipeSettingsClicked.Add<&ResultViewController::SwipeSettings>(this);
}

}  // namespace presentation
