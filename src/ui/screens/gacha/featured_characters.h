#pragma once

#include "metagame/model/events/gacha.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class CharacterPicture;

// The champions whose shards a level of the academy promises: one in front, the two others behind.
class GachaFeaturedCharactersView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1500, 870};
  static GachaFeaturedCharactersView& Create(theme::Parent parent);

  void SetFeaturedCharacters(const Services& services, const metagame::GachaLevel& level);

 private:
  std::array<core::Ref<CharacterPicture>, 3> _pictures;  // by GachaCharacterPosition
};

}  // namespace ui
