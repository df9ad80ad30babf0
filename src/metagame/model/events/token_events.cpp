/*
 * Decides from the remote settings, and for some events also from a tour that the player must have
 * reached, whether they may enter.
 */
#include "metagame/model/events/token_events.h"

#include "configuration/runtime_configuration.h"

namespace metagame {

bool MayEnterEvent(std::string_view tokenKind, const configuration::RemoteConfiguration& settings,
                   const HasReachedTour& hasReached) {
  if (tokenKind == "pop_a_barrel") return settings.PopABarrelConfiguration.PopABarrelEnabled;
  if (tokenKind == "free_kick") return settings.FreeKickConfiguration.Enabled;
  // Unknown kinds end here as false. The tour is asked for only if the event is switched on.
  return tokenKind == "gacha_academy" && settings.GachaConfiguration.Enabled &&
         hasReached(settings.GachaConfiguration.TourIdToUnlock);
}

bool IsTowerOpen(const configuration::RemoteConfiguration& settings, const HasReachedTour& hasReached) {
  return settings.TowerOfFortuneConfiguration.Enabled &&
         hasReached(settings.TowerOfFortuneConfiguration.MinimumTourId);
}

}  // namespace metagame
