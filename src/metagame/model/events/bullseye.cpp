/*
 * Works out from the clock and an event's stored times which phase a bullseye event is in, and
 * maps the blitz structs to their JSON keys. The methods keep no state and change nothing, so an
 * answer holds just for the moment of the call.
 */
#include "metagame/model/events/bullseye.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"

FIELDS(metagame::BlitzLeague, {"name", &R::Name}, {"type", &R::Type}, {"entryCost", &R::EntryCost},
       {"reward", &R::Reward})
FIELDS(metagame::BlitzData, {"id", &R::Id}, {"tourID", &R::TourID}, {"blitzLeague", &R::BlitzLeague})
FIELDS(metagame::BlitzSignUpData, {"league", &R::League})

namespace metagame {

// Tickets extend a begun run: with CloseTime 100 and EndTime 200, at 150 it is active with one
// ticket and inactive with none.
bool BullseyeExtensions::IsActive(const Bullseye& bullseye, const Clock& clock) {
  const int64_t now = clock.Now();
  return bullseye.Active && bullseye.OpenTime <= now &&
         (now < bullseye.CloseTime || (now < bullseye.EndTime && bullseye.Tickets > 0));
}

// Unlike IsActive, this counts from StartTime, ignores Active and includes the second of each
// limit itself.
bool BullseyeExtensions::IsAvailable(const Bullseye& bullseye, const Clock& clock) {
  const int64_t now = clock.Now();
  return bullseye.StartTime <= now &&
         (now <= bullseye.CloseTime || (now <= bullseye.EndTime && bullseye.Tickets > 0));
}

bool BullseyeExtensions::IsLastHours(const Bullseye& bullseye, const Clock& clock, int32_t lastHours) {
  const int64_t now = clock.Now();
  // Widening lastHours first keeps the product from overflowing 32 bits.
  return now >= bullseye.CloseTime - int64_t{lastHours} * 3600 && now <= bullseye.EndTime;
}

bool BullseyeExtensions::EventCanStart(const Bullseye& bullseye, const Clock& clock) {
  return !bullseye.Active && bullseye.OpenTime <= clock.Now() && clock.Now() < bullseye.CloseTime;
}

int64_t BullseyeExtensions::EventTeaserTimeLeft(const Bullseye& bullseye, const Clock& clock) {
  return bullseye.OpenTime - clock.Now();
}
int64_t BullseyeExtensions::EventTimeLeft(const Bullseye& bullseye, const Clock& clock) {
  return bullseye.CloseTime - clock.Now();
}
int64_t BullseyeExtensions::TicketExpireTimeLeft(const Bullseye& bullseye, const Clock& clock) {
  return bullseye.EndTime - clock.Now();
}

}  // namespace metagame
