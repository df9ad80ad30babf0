/*
 * Shows up to three champions of an academy level as one group. Create lays out a picture for each
 * position, and SetFeaturedCharacters fills or hides these pictures, so the same view can be given
 * another level later. Both find a picture by the number of its GachaCharacterPosition.
 */
#include "ui/screens/gacha/featured_characters.h"

#include "assets/factories/item_assets_factory.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

using core::Vector2;
using metagame::GachaCharacterPosition;

GachaFeaturedCharactersView& GachaFeaturedCharactersView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("FeaturedCharacters", &parent.transform);
  rect.SetSize(Size);
  auto& view = rect.GetObject().Add<GachaFeaturedCharactersView>();
  constexpr CharacterPicture::Framing bust{1, 1.98f};
  const auto champion = [&](GachaCharacterPosition position, Vector2 at, Vector2 size) {
    view._pictures[size_t(position)] = &theme::Place(CharacterPicture::Create(rect, size, bust), at, size);
  };
  champion(GachaCharacterPosition::MiddleCharacter, {0, 0}, {1400, 870});
  // The side pictures are shorter and sit lower, so that all three end on one line: 95 + 680 / 2
  // is 435, which is also half of the middle picture's 870.
  champion(GachaCharacterPosition::LeftCharacter, {-280, -95}, {1100, 680});
  champion(GachaCharacterPosition::RightCharacter, {280, -95}, {1100, 680});
  return view;
}

void GachaFeaturedCharactersView::SetFeaturedCharacters(const Services& services,
                                                        const metagame::GachaLevel& level) {
  for (size_t i = 0; i < _pictures.size(); ++i) {
    // The cast requires the three positions to have the values 0 to 2.
    const std::string id = level.GetFeaturedCharacterId(static_cast<GachaCharacterPosition>(i));
    // This is set in both directions, so a picture that was hidden for one level comes back for
    // the next.
    _pictures[i]->GetObject().SetActive(!id.empty());
    if (id.empty()) continue;
    assets::Look look = services->ItemAssets->GetLook(std::array{id}, "");
    look.LeftHanded = i == size_t(GachaCharacterPosition::RightCharacter);  // rackets point outwards
    const bool isMiddle = i == size_t(GachaCharacterPosition::MiddleCharacter);
    look.Stance = isMiddle ? assets::MenuStance::RacketInHands : assets::MenuStance::HandOnHip;
    _pictures[i]->Setup(look);
  }
}

}  // namespace ui
