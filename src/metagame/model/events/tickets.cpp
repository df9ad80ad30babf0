/*
 * Holds the player's tickets in batches sorted by expiration, and tells how many are left and when
 * the next batch ends. Both of these queries first drop what has expired by the clock, so they
 * change the object.
 */
#include "metagame/model/events/tickets.h"

#include "engine/core/json.h"
#include "engine/core/text.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"

namespace metagame {

TicketData::TicketData(const json::Value& answer) {
  const json::Value& data = answer["data"];
  const json::Value& expirations = data["expirations"];
  if (!expirations.IsNull())
    for (const auto& [date, quantity] : expirations.Members())
      _tickets.push_back({foundation::SecondsSinceStringDate(date), static_cast<int32_t>(quantity.Int())});
  // GetNextTicket takes the front batch as the next to expire. Erasing keeps this order, so
  // sorting once is enough.
  std::ranges::stable_sort(_tickets, {}, &Ticket::Expiration);
  const std::string next = json::ToText(data["nextUpdate"]);
  // Without a date the field keeps its maximum, and DataExpired stays false.
  if (!core::IsBlank(next)) NextTicketUpdate = foundation::SecondsSinceStringDate(next);
}

bool TicketData::DataExpired(const foundation::IClock& clock) const {
  return clock.Now() >= NextTicketUpdate;
}

void TicketData::ClearExpiredTickets(const foundation::IClock& clock) {
  // A ticket with expiration 100 is already gone when the clock shows 100.
  std::erase_if(_tickets, [now = clock.Now()](const Ticket& ticket) { return ticket.Expiration <= now; });
}

int64_t TicketData::GetNextTicket(const foundation::IClock& clock) {
  ClearExpiredTickets(clock);
  return _tickets.empty() ? 0 : _tickets.front().Expiration;
}

int32_t TicketData::GetTotalTickets(const foundation::IClock& clock) {
  ClearExpiredTickets(clock);
  int32_t total = 0;
  for (const Ticket& ticket : _tickets) total += ticket.Quantity;
  return total;
}

TicketKind TicketData::GetTicketKind(std::string_view ticketName) {
  if (ticketName == "free_entry_perk") return TicketKind::FreeEntryTicket;
  throw core::Argument("Unknown ticket kind: " + std::string(ticketName));
}

}  // namespace metagame
