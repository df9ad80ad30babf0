#pragma once

#include "ui/cards/consumable_card_view.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"

namespace metagame {
class Deck;
struct PlayerItemInfo;
}  // namespace metagame

// What cards show of the things that somebody has. A screen adds what only it knows: a badge, a click.
//
//   ItemCardView::Create(grid).Setup(ItemCardKind::DeckInternal, PlayerCard(_services, itemId));
namespace ui {

// As this player has it. Of one that he doesn't have: as it would be new.
ItemCardInfo PlayerCard(const Services& services, const std::string& itemId);
// As it plays in a lineup, under the cap that its champion's level sets.
ItemCardInfo DeckCard(const Services& services, const metagame::Deck& deck, metagame::ItemType type);
// The cap that a champion's level sets, as it shows on a card. None: there is no cap.
void SetCharacterCap(const Services& services, ItemCardInfo& card, std::optional<int32_t> cap);
// Anybody's.
ItemCardInfo CardOf(const Services& services, const metagame::PlayerItemInfo& owned);

ConsumableCardInfo PlayerString(const Services& services, const std::string& itemId);
ConsumableCardInfo StringOf(const Services& services, const metagame::PlayerItemInfo& owned);  // anybody's

}  // namespace ui
