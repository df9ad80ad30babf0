#include "presentation/hud/messages/stroke_type_indicator_vfx.h"

#include "engine/ui/enclosures.h"
#include "presentation/hud/messages/word_animation.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace presentation {

using ui::RectTransform;

namespace {
// The names of plain strokes are small, as players see the stroke anyway. Those of skills are larger. The
// outcome of a practice shot is largest, as players read it while they look at the far end of the court.
constexpr float kNewsSize = 70, kNewsSeconds = 0.9f, kPlainSize = kNewsSize / 2, kPlainSeconds = 0.2f,
                kOutcomeSize = 2 * kNewsSize;
}  // namespace

StrokeTypeIndicatorVFX& StrokeTypeIndicatorVFX::Create(core::Transform& parent) {
  RectTransform& place = RectTransform::Create("StrokeTypeMessage", &parent);
  place.SetSize({560, 150});
  place.SetOffset({0, -110});

  core::SceneObject& object = place.GetObject();
  object.Add<ui::Group>().takesTouches = false;
  auto& word = object.Add<StrokeTypeIndicatorVFX>();
  word._text = &ui::theme::CreateText(place, "", ui::theme::Title(kNewsSize));
  word._rainbowTextEffect = &word._text->GetObject().Add<RainbowTextEffect>();
  word._animation = &object.Add<WordAnimation>();
  word._animation->rise = 30;
  object.SetActive(false);
  return word;
}

void StrokeTypeIndicatorVFX::ShowMessageAnimated(const ui::LocalizedString& message, bool hasSkill,
                                                 bool showPlus) {
  Show(message, hasSkill ? kNewsSize : kPlainSize, hasSkill && showPlus);
  if (hasSkill)
    _rainbowTextEffect->PlayEffect();
  else
    _rainbowTextEffect->ResetEffect();
}

void StrokeTypeIndicatorVFX::ShowMessageAnimated(const ui::LocalizedString& message,
                                                 RainbowTextEffect::ColorMode colorMode, bool showPlus) {
  onRight = true;  // the ball machine's next ball makes the player run to the left
  Show(message, kOutcomeSize, showPlus);
  _rainbowTextEffect->colorMode = colorMode;
  _rainbowTextEffect->PlayEffect();
}

void StrokeTypeIndicatorVFX::Show(const ui::LocalizedString& message, float size, bool withPlus) {
  _text->SetSize(size);
  ui::Localizer::ApplyLocalization(
      _text.Get(), withPlus ? ui::LocalizedString("+" + message.Text, message.Language) : message);
  _animation->restSeconds = size == kPlainSize ? kPlainSeconds : kNewsSeconds;
  _animation->PlayBesidePlayer(_text->Layout().Size(), onRight, size == kOutcomeSize);
}

}  // namespace presentation
