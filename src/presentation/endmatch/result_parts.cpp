#include "presentation/endmatch/result_parts.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "presentation/endmatch/dissolve_animation_controller.h"
#include "presentation/shown_champion.h"
#include "ui/kit/localization/localizer.h"

namespace presentation::result {

namespace theme = ui::theme;
using core::Color;
using core::Vector2;
using ui::Surface;

namespace {

constexpr Color kGold = theme::Rgb(0xFFD23A);
constexpr float kPortrait = 172, kRadius = 46;
constexpr Vector2 kPortraitPlace{-414.5f, 52};

const theme::Tone& ToneOf(bool isOpponent) {
  return isOpponent ? theme::Tone::Opponent : theme::Tone::Player;
}

// `place` is on the player's own side. The opponent's side mirrors it.
Vector2 On(bool isOpponent, Vector2 place) { return {isOpponent ? -place.x : place.x, place.y}; }

ui::Image& AddPanel(theme::Parent parent, Vector2 place, Vector2 size, const Surface& surface) {
  ui::Image& panel = theme::Place(theme::CreatePanel(parent, {}, surface), place, size);
  panel.takesTouches = false;
  return panel;
}

// Makes the image appear grain by grain, after the rest of the screen.
void Appear(ui::Image& image) {
  constexpr float seconds = 0.7f, delay = 0.3f;
  image.material = std::make_shared<render::Material>();
  auto& dissolve = image.GetObject().Add<DissolveAnimationController>();
  dissolve.imageObject = &image.GetObject();
  dissolve.DissolveValue = 1;
  core::TweenTo(dissolve, dissolve.DissolveValue, 0, seconds).Delayed(delay);
}

}  // namespace

ui::Image& CreateShade(theme::Parent screen) {
  const auto shade = [](float strength) { return theme::Shade.WithAlpha(strength); };
  ui::Image& image = theme::CreatePanel(screen, {},
                                        Surface(ui::Fill({{0, shade(0.55f)},
                                                          {0.2f, shade(0)},
                                                          {0.42f, shade(0)},
                                                          {0.62f, shade(0.72f)},
                                                          {1, shade(0.94f)}})));
  image.GetRect().Fill();
  return image;
}

ui::Text& CreateTitle(theme::Parent screen, bool isWon) {
  constexpr float size = 186;
  ui::Text& title = theme::CreateText(screen, "", isWon ? theme::GoldTitle(size) : theme::Title(size));
  ui::Localizer::ApplyLocalization(&title, isWon ? "match_victory" : "match_defeat");
  constexpr float free = 90;  // room above the letters; a deeper camera hole moves them down
  const float hole = ui::Canvas::ScreenSize().y / 2 - ui::Canvas::SafeArea().YMax();
  return theme::Pin(title, {0.5f, 1}, {0, -186 - std::max(0.f, hole - free)}, {1060, 240});
}

ui::Image& CreatePlate(theme::Parent parent) {
  constexpr float border = 6, lean = 54, height = PlateSize.y - 2 * border;
  ui::Image& plate = theme::CreatePanel(
      parent, PlateSize,
      Surface(theme::Rgb(0x061B4E), kRadius).Shadow(16, 12, theme::Shade.WithAlpha(0.55f)));
  plate.takesTouches = false;
  for (const bool isOpponent : {false, true}) {
    const theme::Tone& tone = ToneOf(isOpponent);
    Surface half(ui::Fill(tone.dark, tone.light, isOpponent ? -90.f : 90.f));
    half.Gloss(0.13f);
    constexpr float round = kRadius - border;
    half.radii = isOpponent ? std::array{0.f, round, 0.f, round} : std::array{round, 0.f, round, 0.f};
    isOpponent ? half.Slant(lean, 0) : half.Slant(0, lean);
    const float width = PlateSize.x / 2 - border;
    AddPanel(plate, On(isOpponent, {-width / 2, 0}), {width, height}, half);
  }
  AddPanel(plate, {-6.5f, 0}, {330, height}, Surface(theme::Shade.WithAlpha(0.5f)).Slant(lean, lean));
  AddPanel(plate, {}, PlateSize, Surface(Color::Clear, kRadius).Border(border, Color::White.WithAlpha(0.9f)));
  return plate;
}

ui::Image& AddPortrait(theme::Parent plate, const ShownChampion& champion, bool isOpponent) {
  ui::Image& portrait = theme::CreatePortrait(plate, champion.Picture, kPortrait, ToneOf(isOpponent));
  portrait.takesTouches = false;
  portrait.GetRect().SetOffset(On(isOpponent, kPortraitPlace));
  portrait.surface.fill = champion.Ground;
  return portrait;
}

ui::Text& AddName(theme::Parent plate, const std::string& name, bool isOpponent) {
  theme::Lettering lettering = theme::Caption(ToneOf(isOpponent), 42);
  lettering.style.leastScale = 0.55f;  // the same as for club names; both may be long
  ui::Text& text = theme::CreateText(plate, "", lettering);
  text.SetTags(false);
  text.SetText(name);
  return theme::Place(text, On(isOpponent, {-410, -76}), {184, 56});
}

ui::Text& AddScore(theme::Parent plate, int32_t score, bool isOpponent) {
  theme::Lettering lettering = theme::Number(150);
  if (isOpponent) lettering.look.fill = theme::Rgb(0xFFE3CC);
  return theme::Place(theme::CreateText(plate, std::to_string(score), lettering),
                      {isOpponent ? 78.f : -91.f, 0}, {136, 190});
}

void AddDash(theme::Parent plate) {
  theme::Place(theme::CreateText(plate, "–", theme::Strong(theme::Pale, 76)), {-6.5f, 0}, {60, 90});
}

Vector2 PortraitPlace(bool isOpponent) { return On(isOpponent, kPortraitPlace); }

void AddCrown(theme::Parent portrait, bool isOpponent) {
  AddPanel(portrait, {}, {kPortrait, kPortrait}, Surface(Color::Clear, kPortrait * 0.19f).Border(9, kGold));
  ui::Image& winner = theme::CreatePill(portrait, "");
  ui::Localizer::ApplyLocalization(&theme::CaptionOf(winner), "match_winner");
  theme::Place(winner, On(isOpponent, {200, 69}), {196, 60});
  ui::Image& crown = theme::CreateIcon(portrait, "crown", 150);
  crown.GetRect().SetOffset({0, 116});
  Appear(crown);
}

}  // namespace presentation::result
