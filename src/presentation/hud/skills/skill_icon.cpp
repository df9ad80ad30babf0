/*
 * Builds a small plate with a sign and a glow, and switches its look between states. TurnOn goes
 * through Show, at once or after a delay, and Show cancels a waiting TurnOn.
 */
#include "presentation/hud/skills/skill_icon.h"

#include "engine/core/scene_object.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;
using core::Vector3;

SkillIcon& SkillIcon::Create(core::Transform& parent, std::string name, std::string_view sprite) {
  ui::Image& plate = theme::CreatePanel(parent, {Size, Size}, theme::SkillOff);
  plate.GetObject().name = std::move(name);
  plate.takesTouches = false;
  auto& icon = plate.GetObject().Add<SkillIcon>();
  icon._plate = &plate;
  icon._sign = &theme::CreateIcon(plate, sprite, 38);
  icon._ownSign = icon._sign->sprite;
  icon._glow = &theme::CreateIcon(plate, "glow", Size * 2.4f);
  icon._glow->color = theme::PaleGold.WithAlpha(0);
  return icon;
}

void SkillIcon::TurnOn(float delay, std::string_view sprite) {
  // While one waits, another TurnOn is ignored: the first delay and sprite win.
  if (_pending) return;
  // Owns a copy of the name, as the view's text may be gone when the delay ends. The sprite is set
  // after Show, which would put the icon's own sign back.
  const auto turnOn = [this, sprite = std::string(sprite)] {
    Show(State::On);
    if (!sprite.empty()) _sign->sprite = ui::Sprites::Find(sprite);
  };
  if (delay <= 0) return turnOn();
  // The tween changes nothing and serves as a timer.
  _pending = &core::Tween::Run(*this, delay, [](float) {}).OnEnd(turnOn);
}

void SkillIcon::Show(State state) {
  if (_pending) _pending->Kill();
  // Repeating a state doesn't replay the pop and glow, though it has already cancelled a waiting
  // TurnOn.
  if (std::exchange(_state, state) == state) return;
  _sign->sprite = _ownSign;
  _plate->surface = state == State::On ? theme::SkillOn : theme::SkillOff;
  _plate->color = _sign->color = core::Color::White.WithAlpha(state == State::Inactive ? 0.45f : 1);
  if (state != State::On) return;
  _plate->GetTransform().SetLocalScale(Vector3::One * 1.6f);
  core::TweenLocalScale(_plate->GetTransform(), Vector3::One, 0.45f).Eased(core::Ease::OutBack);
  _glow->color.a = 1;
  core::TweenTo(*_glow, _glow->color.a, 0, 0.7f);
}

}  // namespace presentation
