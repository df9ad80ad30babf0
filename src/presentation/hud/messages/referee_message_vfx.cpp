#include "presentation/hud/messages/referee_message_vfx.h"

#include "engine/ui/enclosures.h"
#include "presentation/hud/messages/word_animation.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace presentation {

using ui::RectTransform;

RefereeMessageVFX& RefereeMessageVFX::Create(core::Transform& parent) {
  constexpr float below = 715, height = 220, size = 150;  // on the far wall, where nobody plays
  RectTransform& place = RectTransform::Create("RefereeMessage", &parent);
  place.SetAnchors({0, 1}, {1, 1});
  place.SetOffsets({0, -below - height / 2}, {0, -below + height / 2});

  core::SceneObject& object = place.GetObject();
  object.Add<ui::Group>().takesTouches = false;
  auto& call = object.Add<RefereeMessageVFX>();
  call._text = &ui::theme::CreateText(place, "", ui::theme::Title(size));
  call._text->GetRect().Fill(70, 0, 70, 0);
  call._animation = &object.Add<WordAnimation>();
  object.SetActive(false);
  return call;
}

void RefereeMessageVFX::ShowMessageAnimated(const ui::LocalizedString& message) {
  ui::Localizer::ApplyLocalization(_text.Get(), message);
  _animation->Play();
}

}  // namespace presentation
