#pragma once

#include "engine/core/enumeration.h"

namespace foundation {
class IClock;
}
namespace json {
class Value;
}

namespace metagame {

ENUM(TicketKind, int32_t, Undefined, ProPassFreeEntry, GachaAcademy, FreeEntryTicket, PopABarrel, SeasonToken,
     FreeKick)

// How many tokens of one kind the player has.
struct PlayerToken {
  int32_t Amount = 0;
  std::string Kind;

  void AddTokenAmount(int32_t amount) { Amount += amount; }
  void ConsumeAmount(int32_t amount) { Amount -= amount; }  // callers check first that there are enough
};

// Tickets that expire together, at a Unix time.
struct Ticket {
  int64_t Expiration = 0;
  int32_t Quantity = 0;
};

class TicketData {
 public:
  explicit TicketData(const json::Value& data);

  int64_t NextTicketUpdate = std::numeric_limits<int64_t>::max();  // when to ask the back end again
  bool DataExpired(const foundation::IClock& clock) const;

  void ClearExpiredTickets(const foundation::IClock& clock);
  int64_t GetNextTicket(const foundation::IClock& clock);  // when the next ones expire; 0 if none are left
  int32_t GetTotalTickets(const foundation::IClock& clock);

  static TicketKind GetTicketKind(std::string_view ticketName);  // throws if unknown

 private:
  std::vector<Ticket> _tickets;  // the next to expire first
};

}  // namespace metagame
