#include "presentation/hud/messages/stroke_type_indicator_vfx.h"

#include "engine/ui/enclosures.h"
#include "presentation/hud/messages/word_animation.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace presentation {

using ui::RectTransform;

StrokeTypeIndicatorVFX& StrokeTypeIndicatorVFX::Create(core::Transform& parent) {
  RectTransform& place = RectTransform::Create("StrokeTypeMessage", &parent);
  place.SetSize({560, 150});
  place.SetOffset({0, 50});

  core::SceneObject& object = place.GetObject();
  object.Add<ui::Group>().takesTouches = false;
  auto& word = object.Add<StrokeTypeIndicatorVFX>();
  word._text = &ui::theme::CreateText(place, "", ui::theme::Title(70));
  word._rainbowTextEffect = &word._text->GetObject().Add<RainbowTextEffect>();
  word._animation = &object.Add<WordAnimation>();
  word._animation->rise = 30;
  object.SetActive(false);
  return word;
}

void StrokeTypeIndicatorVFX::ShowMessageAnimated(const ui::LocalizedString& message, bool hasSkill,
                                                 bool showPlus) {
  _animation->Play();
  Write(message, hasSkill && showPlus);
  if (hasSkill)
    _rainbowTextEffect->PlayEffect();
  else
    _rainbowTextEffect->ResetEffect();
}

void StrokeTypeIndicatorVFX::ShowMessageAnimated(const ui::LocalizedString& message,
                                                 RainbowTextEffect::ColorMode colorMode, bool showPlus) {
  _animation->Play();
  Write(message, showPlus);
  _rainbowTextEffect->colorMode = colorMode;
  _rainbowTextEffect->PlayEffect();
}

void StrokeTypeIndicatorVFX::Write(const ui::LocalizedString& message, bool withPlus) {
  ui::Localizer::ApplyLocalization(
      _text.Get(), withPlus ? ui::LocalizedString("+" + message.Text, message.Language) : message);
}

}  // namespace presentation
