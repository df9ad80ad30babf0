/*
 * Puts a label with the number of the player's tickets of one kind in a card's upper right corner,
 * such as "3x", and rewrites it when the token cache reports a change.
 */
#include "ui/screens/events/event_ticket_count.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"

namespace ui {

EventTicketCountView& EventTicketCountView::Create(RectTransform& place, const Services& services,
                                                   const std::string& kind, std::string_view icon) {
  Image& tickets = theme::CreateLabel(place, icon, "");
  theme::Pin(tickets, {1, 1}, {-100, -44}, {170, 64});
  auto& view = tickets.GetObject().Add<EventTicketCountView>();
  view._totalPlayerTickets = &theme::CaptionOf(tickets);
  // The callback refers to the view itself, so the view holds the connection.
  view._tokensChanged = services->Caches->PlayerTokensCache->AddCacheObserverCallback(
      [&view, kind](const metagame::IPlayerTokensCache& tokens) {
        view._totalPlayerTickets->SetText(std::to_string(tokens.GetAmountOf(kind)) + "x");
      });
  return view;
}

}  // namespace ui
