#include "metagame/model/items/player_item_info.h"

#include "engine/core/fields.h"

using enum json::Mark;

FIELDS(metagame::PlayerItemInfo, {"id", &R::ItemId, Optional}, {"quantity", &R::CopiesOwned},
       {"level", &R::Level}, {"equipped", &R::Equipped}, {"new", &R::IsNew},
       {"favoritedAt", &R::FavoritedAt, Optional},
       {"lastDismissedGemBadgeLevel", &R::LastDismissedGemBadgeLevel, Optional})

namespace metagame {

void PlayerItemInfo::Unequip() {
  Equipped = false;
  if (CopiesOwned < 1) FavoritedAt.reset();
}

}  // namespace metagame
