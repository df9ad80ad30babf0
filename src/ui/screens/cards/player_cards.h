#pragma once

#include "ui/cards/consumable_card_view.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"

namespace metagame {
class Deck;
struct PlayerItemInfo;
}  // namespace metagame

// What cards show about items that somebody owns. A screen adds what only it knows: a badge, a click.
//
//   ItemCardView::Create(grid).Setup(ItemCardKind::DeckInternal, PlayerCard(_services, itemId));
namespace ui {

// The card as the player owns it. A card that they don't own appears at its first level. A champion with two
// forms changes between them.
ItemCardInfo PlayerCard(const Services& services, const std::string& itemId);
// The card as it plays in `deck`, whose champion's level caps it. A champion appears in the form that plays.
ItemCardInfo DeckCard(const Services& services, const metagame::Deck& deck, metagame::ItemType type);
// Shows on a card the level cap that its champion sets. None: there is no cap.
void SetCharacterCap(const Services& services, ItemCardInfo& card, std::optional<int32_t> cap);
// A card of any player. A champion appears in the form that `owned` names.
ItemCardInfo MakeCardInfo(const Services& services, const metagame::PlayerItemInfo& owned);

ConsumableCardInfo PlayerString(const Services& services, const std::string& itemId);
ConsumableCardInfo StringOf(const Services& services, const metagame::PlayerItemInfo& owned);  // any player's

}  // namespace ui
