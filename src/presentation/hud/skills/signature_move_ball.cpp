/*
 * Animates the ball of a signature move through grey, burst and idle states. SMActivation shrinks
 * the grey ball, then colours it and calls Burst, whose fading light starts SMIdleMotion when it
 * ends. SMDeactivation takes the ball back to grey and to its resting pose. The main motions share
 * _animationSequence, and each kills the one before it; the burst's tweens run outside of it, so
 * the code that follows them has to check the state again.
 */
#include "presentation/hud/skills/signature_move_ball.h"

#include "engine/core/scene_object.h"
#include "presentation/hud/skills/signature_move_stacks.h"
#include "ui/kit/grayscale.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;
using core::Color;
using core::Ease;
using core::Quaternion;
using core::Sequence;
using core::Transform;
using core::Tween;
using core::Vector3;

namespace {

// Angle in degrees at which the lines lie on a grey ball, both when it is created and after
// SMDeactivation.
constexpr float kRestingAngle = 25;

float Angle(const Transform& transform) { return transform.LocalRotation().EulerAngles().z; }
void SetAngle(Transform& transform, float degrees) {
  transform.SetLocalRotation(Quaternion::AngleAxis(degrees, Vector3::Forward));
}
// Turns an image by `degrees` from the angle that it has at the start.
Tween& Turn(ui::Image& image, float degrees, float seconds) {
  return Tween::Run(image, seconds, [&image, degrees, from = std::optional<float>()](float way) mutable {
    // The angle is read on the first step, not when the tween is built, because the image may turn
    // in between. It is kept after that, so each step is measured from the same start and rounding
    // doesn't add up.
    if (!from) from = Angle(image.GetTransform());
    SetAngle(image.GetTransform(), *from + degrees * way);
  });
}

}  // namespace

SignatureMoveRudaraBallHudAnimations& SignatureMoveRudaraBallHudAnimations::Create(Transform& parent) {
  auto& rect = ui::RectTransform::Create("rudaraBall", &parent);
  rect.SetSize({Size, Size});
  auto& ball = rect.GetObject().Add<SignatureMoveRudaraBallHudAnimations>();
  ball._glow = &theme::CreateIcon(ball, "glow", Size * 1.9f);
  ball._shine01 = &theme::CreateIcon(ball, "rays", Size * 1.9f);
  ball._shine02 = &theme::CreateIcon(ball, "rays", Size * 1.5f);
  ball._rudaraBall = &theme::CreateIcon(ball, "signature_ball", Size);
  ball._rudaraBallLines = &theme::CreateIcon(ball, "signature_ball_lines", Size);
  ball._explosion = &theme::CreateIcon(ball, "rays", Size * 3);
  ball._shineActivation = &theme::CreateIcon(ball, "glow", Size * 2);
  for (const auto& light : {ball._glow, ball._shine01, ball._shine02}) light->color = theme::PaleGold;
  SetAngle(ball._rudaraBallLines->GetTransform(), kRestingAngle);
  // _isColored starts as true, so this call isn't skipped as a repeat and really makes the ball
  // grey and hides its lights.
  ball.SetColored(false);
  ball._explosion->GetObject().SetActive(false);
  ball._shineActivation->GetObject().SetActive(false);
  return ball;
}

void SignatureMoveRudaraBallHudAnimations::SetColored(bool colored) {
  if (std::exchange(_isColored, colored) == colored) return;
  for (const auto& image : {_rudaraBall, _rudaraBallLines})
    image->material = colored ? nullptr : ui::Grayscale();
  for (const auto& light : {_glow, _shine01, _shine02}) light->GetObject().SetActive(colored);
}

// Stops only the shared sequence. Tweens started by Burst go on, along with the callback that they
// end with.
void SignatureMoveRudaraBallHudAnimations::KillAnimations() {
  if (_animationSequence) _animationSequence->Kill();
}

void SignatureMoveRudaraBallHudAnimations::SMActivation(bool stackable, bool isPercentage) {
  constexpr float gather = 0.35f;
  KillAnimations();
  SetColored(false);
  _animationSequence =
      &Sequence::Create(*this)
           .Append(core::TweenLocalScale(GetTransform(), {0.5f, 0.5f, 1}, gather).Eased(Ease::InBack))
           .Call([this, stackable, isPercentage] {
             SetColored(true);
             Burst();
             if (stackable && _stacks) _stacks->StacksMotionIn(isPercentage);
           })
           .Append(core::TweenLocalScale(GetTransform(), Vector3::One, gather).Eased(Ease::OutBack, 2.4f));
}

// Isn't stopped with the ball's other animations, so that the ball always begins to turn after the burst.
void SignatureMoveRudaraBallHudAnimations::Burst() {
  constexpr float shine = 0.5f, fade = 0.25f;
  for (const auto& light : {_shineActivation, _explosion}) {
    // SMDeactivation hides these two lights and the last burst left them transparent, so object,
    // colour and scale are all set anew.
    light->GetObject().SetActive(true);
    light->color = Color::White;
    light->GetTransform().SetLocalScale(Vector3::One * (light == _explosion ? 0.5f : 1));
    core::TweenLocalScale(light->GetTransform(), {1.5f, 1.5f, 1}, shine).Eased(Ease::OutCubic);
  }
  core::TweenTo(*_explosion, _explosion->color.a, 0, shine);
  // The idle motion hangs on this shorter fade of 0.25 seconds, while the explosion goes on fading
  // for 0.5.
  core::TweenTo(*_shineActivation, _shineActivation->color.a, 0, fade).OnEnd([this] { SMIdleMotion(); });
}

void SignatureMoveRudaraBallHudAnimations::SMIdleMotion() {
  // The move may have ended during the burst. Its callback still arrives then, and a grey ball
  // must not begin to turn.
  if (!_isColored) return;
  constexpr float round = 3.3f;
  KillAnimations();
  const auto breathe = [](ui::Image& light, float from, float to) -> Tween& {
    return Tween::Run(light, round,
                      [&light, from, to](float way) {
                        // The cosine goes from `from` to `to` and back within one round: for 1 and
                        // 0.6, the scale is 0.8 at a quarter, 0.6 at half and 1 again at the end.
                        const float scale =
                            core::Lerp(from, to, 0.5f - 0.5f * std::cos(way * 2 * std::numbers::pi_v<float>));
                        light.GetTransform().SetLocalScale({scale, scale, 1});
                      })
        .Eased(Ease::Linear);
  };
  // Each part makes a whole turn and each scale returns to its start, so the endless loop has no
  // visible seam. The two sets of rays turn against each other.
  _animationSequence = &Sequence::Create(*this)
                            .Append(Turn(*_rudaraBallLines, -360, round).Eased(Ease::Linear))
                            .Join(Turn(*_shine01, 360, round).Eased(Ease::Linear))
                            .Join(breathe(*_shine01, 1, 0.6f))
                            .Join(Turn(*_shine02, -360, round).Eased(Ease::Linear))
                            .Join(breathe(*_shine02, 0.7f, 1))
                            .Join(Turn(*_glow, -360, round).Eased(Ease::InOutSine))
                            .Looped(-1);
}

void SignatureMoveRudaraBallHudAnimations::SMDeactivation() {
  constexpr float settle = 0.65f, grow = 0.35f;
  KillAnimations();
  SetColored(false);
  // Burst's lights aren't part of the killed sequence, so they are switched off by hand.
  _shineActivation->GetObject().SetActive(false);
  _explosion->GetObject().SetActive(false);
  // The turn that is missing to the resting angle: lines at 85 degrees turn by -60 to end at 25.
  const float way = kRestingAngle - Angle(_rudaraBallLines->GetTransform());
  // The ball is scaled as well, since a killed activation may have left it shrunken.
  _animationSequence =
      &Sequence::Create(*this)
           .Append(core::TweenLocalScale(GetTransform(), Vector3::One, grow).Eased(Ease::OutCubic))
           .Join(Turn(*_rudaraBallLines, way, settle).Eased(Ease::OutCubic));
}

}  // namespace presentation
