/*
 * Draws a player's stamina as a bar with a separate buff bar, an energy drink section, frost and a
 * pulsing warning glow. Setup gives the limits that SetStamina divides by, so it comes first. The
 * effect setters then read the bar's value, so they follow SetStamina. Update runs the parts that
 * change with time: the trail of lost stamina and the glow.
 */
#include "presentation/hud/stamina_bar.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/bar.h"
#include "engine/ui/image.h"
#include "ui/theme/surfaces.h"
#include "ui/theme/widgets.h"

namespace presentation {

using core::Color;

namespace {

constexpr float kFollowSpeed = 3;  // of what was just lost, in shares of the way a second
constexpr float kMedium = 0.5f, kLow = 0.25f;
constexpr Color kMediumGlow = Color::FromBytes(255, 230, 116), kLowGlow = Color::FromBytes(255, 79, 79);
// Alpha of the warning glow, how far it swings to either side, and the seconds for one swing or a
// full fade.
constexpr float kGlowAlpha = 0.52f, kGlowSwing = 0.15f, kGlowSeconds = 0.4f;

}  // namespace

GameplayStaminaBarView& GameplayStaminaBarView::Create(core::Transform& parent, bool fromRight) {
  ui::RectTransform& rect = ui::RectTransform::Create("staminaBar", &parent);
  rect.SetSize({Width, Height});
  auto& view = rect.GetObject().Add<GameplayStaminaBarView>();
  view._fromRight = fromRight;

  view._glow = &view.CreateLayer("glow").GetObject().Add<ui::Image>();
  auto& track = view.CreateLayer("track").GetObject().Add<ui::Image>();
  track.GetRect().Fill(-3, -3, -3, -3);
  track.surface = ui::theme::StaminaTrack;

  const auto bar = [&](const char* name) {
    auto& made = view.CreateLayer(name).GetObject().Add<ui::Bar>();
    made.track = ui::Surface(Color::Clear);
    made.inset = 0;
    made.fromRight = fromRight;
    return &made;
  };
  view._bar = bar("bar");
  view._bar->parts = 4;
  view._bar->value = 1;
  view._buff = bar("buff");
  view._buff->filling = ui::theme::BarFilling(ui::theme::Tone::Gold);

  // Overlays start inactive and are switched on by SetStamina, PlayRefill or SetFreezeEffect.
  const auto part = [&](const char* name, const ui::Surface& surface) {
    auto& made = view.CreateLayer(name).GetObject().Add<ui::Image>();
    made.surface = surface;
    made.GetObject().SetActive(false);
    return &made;
  };
  view._drink =
      part("energyDrink", ui::Surface(ui::Fill(ui::theme::Rgb(0x8BFFE0), ui::theme::Rgb(0x16B7C7)), 14));
  view._shine = part("shine", ui::Surface(ui::Fill{{0, Color::White.WithAlpha(0)},
                                                   {0.5f, Color::White.WithAlpha(0.85f)},
                                                   {1, Color::White.WithAlpha(0)}}));
  view._shine->surface.fill.angle = 90;
  view._frost = part("frost", ui::Surface(ui::theme::Rgb(0xBDEBFF, 0.55f), 14).Border(3, Color::White));
  // The bolt sits 8 inside the end from which the bar fills: right if `fromRight`, else left.
  view._icon = &ui::theme::Place(ui::theme::CreateIcon(view, "bolt", 54),
                                 {(Width / 2 - 8) * (fromRight ? 1.f : -1.f), 0}, {54, 54});
  for (ui::Image* image : {view._glow.Get(), &track, view._drink.Get(), view._shine.Get(), view._frost.Get()})
    image->takesTouches = false;
  view._bar->takesTouches = view._buff->takesTouches = false;
  return view;
}

// The layer's anchors span the whole view, so it follows the view's size.
ui::RectTransform& GameplayStaminaBarView::CreateLayer(std::string name) {
  ui::RectTransform& rect = ui::RectTransform::Create(std::move(name), &GetTransform());
  rect.SetAnchors({0, 0}, {1, 1});
  rect.Fill();
  return rect;
}

void GameplayStaminaBarView::Setup(float maxStamina, float buffMultiplier, float rallyStamina) {
  _maxStamina = maxStamina;
  _buffMultiplier = buffMultiplier;
  _rallyStamina = rallyStamina;
}

// Splits the stamina between two bars, and the buff is used up first. With a base of 100, a buff
// of 20 and a rally stamina of 120, a stamina of 110 gives buff 0.1 and bar 1; at 90 the buff is
// clamped to 0 and the bar shows 0.9.
void GameplayStaminaBarView::SetStamina(float stamina, float energyDrinkStamina) {
  const float base = MaxWithoutBuf(), buff = BuffValue();
  _buff->value = core::Clamp01((buff - (_rallyStamina - stamina)) / base);
  _bar->value = core::Clamp01(std::min(_rallyStamina - buff, stamina) / base);

  const float drunk = core::Clamp01(energyDrinkStamina / base);
  _drink->GetObject().SetActive(drunk > 0);
  // At the filling's end.
  const float from = std::max(_bar->value - drunk, 0.f), to = _bar->value;
  // The drink covers the last stretch of the filling. A bar of 0.8 with 0.2 drunk spans 0.6 to
  // 0.8, or mirrored 0.2 to 0.4 when filling from the right. It can't reach past the bar's start.
  _drink->GetRect().SetAnchors({_fromRight ? 1 - to : from, 0}, {_fromRight ? 1 - from : to, 1});
  // An empty drink arms the light. The next positive amount plays it once, and later updates leave
  // it alone until the drink has been empty again.
  if (drunk <= 0)
    _awaitsRefill = true;
  else if (std::exchange(_awaitsRefill, false))
    PlayRefill();
}

// A light runs over the bar as the drink begins to work.
void GameplayStaminaBarView::PlayRefill() {
  constexpr float wide = 0.3f, seconds = 0.9f;
  _shine->GetObject().SetActive(true);
  core::Tween::Run(*_shine, seconds,
                   [this](float t) {
                     // The strip starts wholly outside one end and leaves at the other. The
                     // anchors are cut to the bar: at -0.1 it covers only 0 to 0.2.
                     const float at = core::Lerp(-wide, 1, _fromRight ? 1 - t : t);
                     _shine->GetRect().SetAnchors({std::max(at, 0.f), 0}, {std::min(at + wide, 1.f), 1});
                   })
      .Eased(core::Ease::OutCubic)
      .OnEnd([this] { _shine->GetObject().SetActive(false); });
}

// Sets or clears the warning from the current value; exactly half gives none.
void GameplayStaminaBarView::SetRegularEffect() {
  _bar->filling = ui::theme::StaminaFilling(_bar->value);
  _warning = _bar->value < kMedium ? std::optional(kMediumGlow) : std::nullopt;
}

// Only replaces the warning below a quarter and never clears it, so it belongs after
// SetRegularEffect, which would overwrite its colour.
void GameplayStaminaBarView::SetHandicappedEffect() {
  if (_bar->value < kLow) _warning = kLowGlow;
}

// `shouldPlay` wins. If it is false while `isActive` is true, the frost stays as it is.
void GameplayStaminaBarView::SetFreezeEffect(bool shouldPlay, bool isActive) {
  core::SceneObject& frost = _frost->GetObject();
  if (shouldPlay)
    frost.SetActive(true);
  else if (!isActive)
    frost.SetActive(false);
}

void GameplayStaminaBarView::Update() {
  const float step = core::Time::Delta();
  const float previous = _bar->previous.value_or(_bar->value);
  // The trail closes a share of the gap each frame: from 0.8 towards 0.4, a step of 0.1 s moves it
  // by 0.3 of the way, to 0.68. The maximum makes it jump along when stamina rises, so it never
  // lies below the bar.
  _bar->previous = std::max(_bar->value, core::Lerp(previous, _bar->value, kFollowSpeed * step));

  _warningStrength = core::MoveTowards(_warningStrength, _warning ? 1 : 0, step / kGlowSeconds);
  _glow->GetObject().SetActive(_warningStrength > 0);
  if (_warningStrength <= 0) return;
  // Swings between -1 and 1, which moves the alpha between 0.37 and 0.67 at full strength.
  const float swing = core::PingPong(float(core::Time::Now()) / kGlowSeconds, 1) * 2 - 1;
  // Once the warning is cleared, the glow fades out in the colour it last had.
  const Color color = _warning.value_or(_glow->surface.glowColor);
  _glow->surface = ui::Surface(Color::Clear, 14)
                       .Glow(26, color.WithAlpha((kGlowAlpha + kGlowSwing * swing) * _warningStrength));
}

}  // namespace presentation
