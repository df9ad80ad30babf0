/*
 * Builds the energy drink button from stacked images and drives its countdown, flashes and
 * shaking. The controller turns the remaining seconds into a share of the cooldown and hands it to
 * SetCooldown, which picks between the cooling, empty and ready looks. Touches and the gamepad
 * both end in OnClick, which calls the callback given to Setup. The view doesn't start a cooldown
 * itself: it waits for the next update to report one.
 */
#include "presentation/hud/skills/energy_drink_button_view.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "foundation/client/gamepad_input.h"
#include "match/model/player_booster.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "presentation/hud/skills/booster_preferences.h"
#include "ui/kit/grayscale.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;
using core::Color;
using core::Ease;
using core::Vector3;

namespace {

constexpr float kSize = 184, kLock = 0.2f;
constexpr float kFinishSeconds = 0.4f;  // how long before the cooldown's end its last flash begins

}  // namespace

GameplayEnergyDrinkButtonView& GameplayEnergyDrinkButtonView::Create(core::Transform& parent) {
  constexpr Color ring = theme::Rgb(0x7CF0A8), light = theme::Rgb(0x25A37C), dark = theme::Rgb(0x0A5A4E),
                  line = theme::Rgb(0x053B3A);
  ui::Image& base =
      theme::CreatePanel(parent, {kSize, kSize}, ui::Surface(line, kSize / 2).Base(10, line).Shadow(12, 8));
  base.GetObject().name = "EnergyDrinkButton";
  auto& view = base.GetObject().Add<GameplayEnergyDrinkButtonView>();
  view._base = &base;
  // Discs are of the filled type because SetCooldown shows the time left through their fillAmount.
  const auto disc = [&](float size, Color color) -> ui::Image& {
    ui::Image& image = theme::CreateIcon(base, "disc", size);
    image.color = color;
    image.type = ui::Image::Type::Filled;
    return image;
  };
  view._energyDrinkBorder = &disc(kSize - 10, ring);
  // The panel lets touches through, as the button component sits on the base.
  theme::CreatePanel(base, {kSize - 38, kSize - 38}, ui::Surface({light, dark}, kSize / 2)).takesTouches =
      false;
  view._can = &theme::CreateIcon(base, "energy_drink", 132);
  view._energyDrinkGrayImage = &disc(kSize - 36, theme::Shade.WithAlpha(0.62f));
  view._cooldownText = &theme::CreateText(base, "", theme::Number(76));
  view._shine = &theme::CreateIcon(base, "glow", kSize * 1.5f);
  view._borderBurst = &theme::CreateIcon(base, "ring", kSize);
  // Both lights start transparent and stay so until Flash raises their alpha.
  view._borderBurst->color = view._shine->color = ring.WithAlpha(0);

  ui::Image& badge = theme::CreateBadge(base, "");
  badge.surface = theme::PillSurface(theme::Tone::Orange);
  badge.surface.Round(34).Border(5);
  badge.GetRect().SetSize({68, 68});
  badge.GetRect().SetOffset({-24, -24});
  view._energyDrinkAmount = &theme::CaptionOf(badge);

  view.Own(base.GetObject().Add<ui::Button>().Clicked.Add([&view] { view.OnClick(); }));
  view.ShowCooling(false);
  return view;
}

void GameplayEnergyDrinkButtonView::Setup(bool left, std::function<void()> onPressed) {
  // On the right side, the button is above the chat's.
  constexpr core::Vector2 leftPlace{137, 176}, rightPlace{-120, 368};
  ui::RectTransform& rect = _base->GetRect();
  // Both anchors are the same corner, x 0 or 1, so the offsets count from that side of the parent:
  // 137 to the right of the left edge, or 120 to the left of the right one.
  const core::Vector2 corner{left ? 0.f : 1.f, 0};
  rect.SetAnchors(corner, corner);
  rect.SetOffset(left ? leftPlace : rightPlace);
  _energyDrinkCallback = std::move(onPressed);
}

void GameplayEnergyDrinkButtonView::SetAmount(int32_t amount) {
  // The text is only rebuilt when the number changes. _amount starts at -1, so a first amount of 0
  // is written too.
  if (std::exchange(_amount, amount) != amount) _energyDrinkAmount->SetText(std::to_string(amount));
}

void GameplayEnergyDrinkButtonView::SetCooldown(float progress, float seconds, int32_t amount) {
  // The controller passes a progress of 1 when no drink is left, which makes OnClick refuse
  // presses then as well.
  _inCooldown = progress > 0;  // even if no drink is left
  const bool isEmpty = amount < 1;
  if (isEmpty) {
    // While the click animation runs the can keeps its colour, so the last drink still gets its
    // full pop; a later call turns it grey.
    if (!_clickAnimation) _can->material = ui::Grayscale();
    ShowCooling(false);
    return;
  }
  // The cooling look can't begin within the last 0.4 seconds. That keeps it from coming back after
  // PlayReady has ended it, so the ready effects play once per cooldown.
  if (seconds > kFinishSeconds && !_clickAnimation) ShowCooling(true);
  if (_showsCooling) {
    // With 4 of 10 seconds left, the grey disc covers 0.4 of the can, the ring is filled to 0.6
    // and the text says 4.
    const float shown = core::Clamp01(progress);
    _energyDrinkGrayImage->fillAmount = shown;
    _energyDrinkBorder->fillAmount = 1 - shown;
    const int32_t whole = core::RoundToInt32(seconds);
    if (std::exchange(_shownSeconds, whole) != whole) _cooldownText->SetText(std::to_string(whole));
    if (seconds <= kFinishSeconds) PlayReady();
  }
  // _canShake starts out true, so a drink that is ready from the beginning shakes without a
  // cooldown before it.
  if (seconds <= 0 && _canShake) Shake();
}

void GameplayEnergyDrinkButtonView::ShowCooling(bool cooling) {
  _showsCooling = cooling;
  _energyDrinkGrayImage->GetObject().SetActive(cooling);
  _cooldownText->GetObject().SetActive(cooling);
  // The ring is left partly filled by the countdown, so it has to be closed here.
  if (!cooling) _energyDrinkBorder->fillAmount = 1;
  _can->color = Color::White.WithAlpha(cooling ? 0.7f : 1);
}

void GameplayEnergyDrinkButtonView::OnClick() {
  // _inCooldown only changes with the next SetCooldown. Until then the short lock is what stops a
  // second press from calling the callback again.
  if (_inCooldown || _localLock > 0) return;
  constexpr float press = 0.5f;
  _audioCollection.PlayEnergyDrinkButtonTap(nullptr);
  StopShaking();
  Flash();
  core::Transform& place = _can->GetTransform();
  // Grows for 0.2 seconds and springs back for 0.3. SetCooldown also reads this reference, to hold
  // back the grey looks.
  _clickAnimation =
      &core::Sequence::Create(*this)
           .Append(core::TweenLocalScale(place, Vector3::One * 1.35f, press * 0.4f))
           .Append(core::TweenLocalScale(place, Vector3::One, press * 0.6f).Eased(Ease::OutBack));
  _localLock = kLock;
  if (_energyDrinkCallback) _energyDrinkCallback();
}

void GameplayEnergyDrinkButtonView::Flash() {
  constexpr float shine = 0.5f, burst = 0.6f;
  const auto spread = [](ui::Image& light, float from, float to, float seconds) {
    // A scale tween left from an earlier flash would write to the same transform as the new one.
    core::Tween::KillAll(light.GetTransform());
    light.color.a = 1;
    light.GetTransform().SetLocalScale({from, from, 1});
    core::TweenLocalScale(light.GetTransform(), {to, to, 1}, seconds).Eased(Ease::OutCubic);
    core::TweenTo(light, light.color.a, 0, seconds).Eased(Ease::InCubic);
  };
  spread(*_shine, 0.2f, 1, shine);
  spread(*_borderBurst, 1, 1.4f, burst);
}

void GameplayEnergyDrinkButtonView::PlayReady() {
  _audioCollection.PlayEnergyDrinkCooldownFinished(nullptr);
  // Also clears _showsCooling, without which SetCooldown would call this again on each update
  // until the cooldown ends.
  ShowCooling(false);
  Flash();
  _canShake = true;
}

void GameplayEnergyDrinkButtonView::Shake() {
  // SetCooldown asks for this on every update with a ready drink, so a loop that already runs must
  // be left alone.
  if (_shaking) return;
  constexpr float seconds = 1, rest = 2, degrees = 6, swings = 5;
  core::Transform& can = _can->GetTransform();
  const auto turn = [&can](float way) {
    // Five full swings in one second. At `way` 0.05 the sine is 1 and the can leans 6 degrees; at
    // 0 and 1 it is upright, so the pause and the next loop join without a jump.
    const float angle = degrees * std::sin(way * swings * 2 * std::numbers::pi_v<float>);
    can.SetLocalRotation(core::Quaternion::AngleAxis(angle, Vector3::Forward));
  };
  _shaking = &core::Sequence::Create(*this)
                  .Append(core::Tween::Run(can, seconds, turn).Eased(Ease::Linear))
                  .Wait(rest)
                  .Looped(-1);
}

void GameplayEnergyDrinkButtonView::StopShaking() {
  _canShake = false;
  if (_shaking) _shaking->Kill();
  // Killing the loop in mid-swing would leave the can tilted.
  _can->GetTransform().SetLocalRotation({});
}

void GameplayEnergyDrinkButtonView::Update() {
  _localLock = std::max(0.f, _localLock - core::Time::Delta());
  const input::Gamepad* gamepad = foundation::GamepadInput::Current();
  // Goes through OnClick, so the cooldown and the lock hold for the gamepad too.
  if (gamepad && gamepad->WasPressed(input::GamepadButton::West)) OnClick();
}

GameplayEnergyDrinkButtonViewController::GameplayEnergyDrinkButtonViewController(
    GameplayEnergyDrinkButtonView& view, core::Transform& screen, const match::BoosterConfig& drink)
    : ViewControllerImplementation(view, screen), _cooldownSeconds(drink.Effect("cooldownTimeSec")) {}

void GameplayEnergyDrinkButtonViewController::Setup(const match::PlayerBooster& energyDrink,
                                                    std::function<void()> consume) {
  const bool left =
      GameplayBoosterPreferences::EnergyDrinkButtonPlacement() == GameplayBoosterButtonPlacement::Left;
  TView().Setup(left, std::move(consume));
  TView().SetAmount(energyDrink.InitialAmount - energyDrink.ConsumedAmount);
}

void GameplayEnergyDrinkButtonViewController::UpdateEnergyDrinkState(float cooldownSeconds,
                                                                     int32_t currentAmount) {
  if (!View()) return;
  // An empty stock counts as a full cooldown. A configured cooldown of 0 gives 0 instead of a
  // division by zero.
  const float progress = currentAmount < 1      ? 1
                         : _cooldownSeconds > 0 ? cooldownSeconds / _cooldownSeconds
                                                : 0;
  TView().SetCooldown(progress, cooldownSeconds, currentAmount);
  TView().SetAmount(currentAmount);
}

void GameplayEnergyDrinkButtonViewController::SetShown(bool shown) {
  if (View()) TView().GetObject().SetActive(shown);
}

}  // namespace presentation
