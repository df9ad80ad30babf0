/*
 * Shows the umpire's calls as large words and reuses one text object for all of them. Create puts
 * the text and its animation together on an object that starts inactive. The two public show
 * methods differ only in the place they pick; Show then sets the word and hands the place and the
 * text's size to the animation.
 */
#include "presentation/hud/messages/referee_message_vfx.h"

#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "presentation/hud/messages/word_animation.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace presentation {

using ui::RectTransform;

namespace {
constexpr core::Vector2 kSize{1000, 220};  // words are larger while they jump onto the screen
}

RefereeMessageVFX& RefereeMessageVFX::Create(core::Transform& parent) {
  RectTransform& place = RectTransform::Create("RefereeMessage", &parent);
  place.SetSize(kSize);

  core::SceneObject& object = place.GetObject();
  object.Add<ui::Group>().takesTouches = false;
  auto& call = object.Add<RefereeMessageVFX>();
  ui::theme::Lettering large = ui::theme::Title(150);
  large.style.leastScale = 0.5f;  // "second serve" is long in some languages
  call._text = &ui::theme::CreateText(place, "", large);
  call._text->GetRect().Fill();
  call._animation = &object.Add<WordAnimation>();
  object.SetActive(false);
  return call;
}

void RefereeMessageVFX::ShowMessageAnimated(const ui::LocalizedString& message) {
  // Counted down from the top edge, as y is 0 in the middle: on a canvas 1920 high, the word
  // stands at 960 − 715 = 245.
  constexpr float below = 715;  // on the far wall, where nobody plays
  Show(message, {0, ui::Canvas::ScreenSize().y / 2 - below});
}

void RefereeMessageVFX::ShowMessageAnimatedOver(const ui::LocalizedString& message, core::Vector2 point) {
  constexpr float above = 130;
  Show(message, {point.x, point.y + above});
}

void RefereeMessageVFX::Show(const ui::LocalizedString& message, core::Vector2 place) {
  // The word has to be set first, or the animation would get the size of the previous one.
  ui::Localizer::ApplyLocalization(_text.Get(), message);
  _animation->PlayAt(place, _text->Layout().Size());
}

}  // namespace presentation
