/*
 * Shows the stack count of a signature move on a small plate that slides in and out beside the
 * ball. StacksMotionIn starts at zero, Roll exchanges the number for a new one, and
 * StacksMotionOut ends by hiding the object and telling the ball to deactivate. Two text objects
 * take part in a roll, but between rolls only _currentStack is visible. Plate and number have
 * separate sequences, so a roll can run while the plate moves.
 */
#include "presentation/hud/skills/signature_move_stacks.h"

#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"
#include "presentation/hud/skills/signature_move_ball.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;
using core::Ease;
using core::Sequence;
using core::Transform;
using core::Tween;
using core::Vector3;

namespace {

constexpr int kTextPercentageSize = 15;
constexpr float kBase = 75, kStroke = 100, kContent = -100, kNumber = 85;  // offsets of the hidden parts

void Scale(ui::Text& text, float scale) { text.GetTransform().SetLocalScale({scale, scale, 1}); }

}  // namespace

SignatureMoveStacksHudAnimations& SignatureMoveStacksHudAnimations::Create(
    Transform& parent, SignatureMoveRudaraBallHudAnimations& ball, bool contentRight) {
  auto& rect = ui::RectTransform::Create("stacks", &parent);
  rect.SetSize({Width, Height});
  // Cuts off the plate while it is slid out of its place.
  rect.GetObject().Add<ui::RectMask>();
  auto& stacks = rect.GetObject().Add<SignatureMoveStacksHudAnimations>();
  stacks._ball = &ball;
  // Mirrors each horizontal offset: the plate's 75 becomes -75 when the content is on the right.
  stacks._side = contentRight ? -1.f : 1.f;

  ui::Image& base = theme::CreatePanel(stacks, {Width, Height}, theme::HudChip);
  base.GetObject().Add<ui::RectMask>();  // digits only show on their plate, wherever it is
  ui::Image& stroke = theme::CreatePanel(
      base, {Width, Height}, ui::Surface(core::Color::Clear, 12).Border(3, theme::Pale.WithAlpha(0.5f)));
  stacks._stacksBase = &base.GetRect();
  stacks._stacksStroke = &stroke.GetRect();
  auto& content = ui::RectTransform::Create("content", &base.GetTransform());
  content.SetSize({Width, Height});
  stacks._internalContent = &content;
  // Both numbers are made alike and in the same place, because they pass for one another at the
  // end of a roll.
  for (auto text :
       {&SignatureMoveStacksHudAnimations::_currentStack, &SignatureMoveStacksHudAnimations::_nextStack}) {
    ui::Text& number = theme::CreateText(content, "", theme::Strong(theme::PaleGold, 36));
    theme::Place(number, {}, {Width, Height});
    stacks.*text = &number;
  }
  stacks._nextStack->GetObject().SetActive(false);
  base.GetObject().SetActive(false);
  return stacks;
}

std::string SignatureMoveStacksHudAnimations::Written(int32_t value) const {
  // Single digits get a leading zero, so 7 becomes 07 while 12 and negative values stay as they
  // are. A percentage adds a smaller % sign.
  const std::string digits = (value >= 0 && value < 10 ? "0" : "") + std::to_string(value);
  return _isPercentage ? digits + "<size=" + std::to_string(kTextPercentageSize) + ">%</size>" : digits;
}

Tween& SignatureMoveStacksHudAnimations::Slide(Transform& part, float x, float seconds, Ease ease) const {
  // Only x is animated. The height is read when the tween is built, and stays at that value for
  // the whole slide.
  return core::TweenLocalPosition(part, {_side * x, part.LocalPosition().y, 0}, seconds).Eased(ease);
}

void SignatureMoveStacksHudAnimations::KillAnimations() {
  for (const auto& running : {_stackAnimationSequence, _stackNumberAnimationSequence})
    if (running) running->Kill();
}

void SignatureMoveStacksHudAnimations::StacksMotionIn(bool isPercentage) {
  // Has to come before Written below, which reads it; later rolls use it too.
  _isPercentage = isPercentage;
  if (_stackAnimationSequence) _stackAnimationSequence->Kill();
  Transform& number = _currentStack->GetTransform();
  // The number lies in the content and the content in the plate, so their offsets add up: it
  // starts at 75 - 100 + 85 = 60, times the side.
  _stacksBase->SetLocalPosition({_side * kBase, 0, 0});
  _stacksStroke->SetLocalPosition({_side * kStroke, 0, 0});
  _internalContent->SetLocalPosition({_side * kContent, 0, 0});
  number.SetLocalPosition({_side * kNumber, 0, 0});
  _stacksBase->GetObject().SetActive(true);
  _nextStack->GetObject().SetActive(false);
  _currentStack->SetText(Written(0));
  Scale(*_currentStack, 2);
  // The slides overlap, and the last one ends after 0.7 seconds. The tween of length 0 at 0.55
  // makes the number jump from double to normal size while it still moves.
  _stackAnimationSequence = &Sequence::Create(*this)
                                 .Insert(0, Slide(*_stacksBase, 0, 0.4f, Ease::OutCirc))
                                 .Insert(0.05, Slide(*_stacksStroke, 0, 0.45f, Ease::OutCirc))
                                 .Insert(0.2, Slide(*_internalContent, 0, 0.46f, Ease::OutCubic))
                                 .Insert(0.3, Slide(number, 0, 0.4f, Ease::OutCubic))
                                 .Insert(0.55, core::TweenLocalScale(number, Vector3::One, 0));
}

void SignatureMoveStacksHudAnimations::StacksMotionOut() {
  constexpr float atLeast = 1;
  if (_stackAnimationSequence) _stackAnimationSequence->Kill();
  // The slides are over after 0.55 seconds, but the wait stretches the sequence to a full second,
  // and only then does OnEnd run.
  _stackAnimationSequence =
      &Sequence::Create(*this)
           .Wait(atLeast)
           .Insert(0, Slide(*_internalContent, kContent, 0.35f, Ease::InCubic))
           .Insert(0.1, Slide(_currentStack->GetTransform(), kNumber, 0.35f, Ease::InCubic))
           .Insert(0.1, Slide(*_stacksStroke, kStroke, 0.45f, Ease::InCubic))
           .Insert(0.2, Slide(*_stacksBase, kBase, 0.35f, Ease::InCubic))
           .OnEnd([this] {
             GetObject().SetActive(false);  // its neighbours close up
             // The ball turns grey only now, after the plate has gone.
             if (_ball) _ball->SMDeactivation();
           });
}

// `from` is the height at which the new number starts, and its sign gives the direction: with 40,
// the new one moves from 40 to 0 while the old one moves from 0 to -40.
void SignatureMoveStacksHudAnimations::Roll(int32_t stackValue, float stackDelay, float from) {
  constexpr float seconds = 0.7f, settles = 0.4f, large = 1.5f;
  if (_stackNumberAnimationSequence) _stackNumberAnimationSequence->Kill();
  Transform &current = _currentStack->GetTransform(), &next = _nextStack->GetTransform();
  next.SetLocalPosition({0, from, 0});
  _nextStack->GetObject().SetActive(true);
  _nextStack->SetText(Written(stackValue));
  // Run by OnStart, so the visible number keeps its size during the delay.
  const auto enlarge = [this] {
    Scale(*_currentStack, large);
    Scale(*_nextStack, large);
  };
  // With a delay of 0.5, both numbers move from 0.5 to 1.2 seconds, and the new one jumps back to
  // normal size at 0.9.
  _stackNumberAnimationSequence =
      &Sequence::Create(*this)
           .Insert(stackDelay, core::TweenLocalPosition(current, {0, -from, 0}, seconds)
                                   .Eased(Ease::InOutQuint)
                                   .OnStart(enlarge))
           .Insert(stackDelay, core::TweenLocalPosition(next, {}, seconds).Eased(Ease::InOutQuint))
           .Insert(stackDelay + settles, core::TweenLocalScale(next, Vector3::One, 0))
           .OnEnd([this, stackValue] {
             // _currentStack takes over the value at the spot where _nextStack has stopped. The
             // exchange can't be seen, and _nextStack is free for the next roll.
             _currentStack->SetText(Written(stackValue));
             _currentStack->GetTransform().SetLocalPosition({});
             Scale(*_currentStack, 1);
             _nextStack->GetObject().SetActive(false);
           });
}

}  // namespace presentation
