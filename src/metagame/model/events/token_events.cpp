#include "metagame/model/events/token_events.h"

#include "configuration/runtime_configuration.h"

namespace metagame {

bool IsEventOpen(std::string_view tokenKind, const configuration::RemoteConfiguration& settings,
                 const std::function<bool(std::string_view tourId)>& hasReached) {
  if (tokenKind == "pop_a_barrel") return settings.PopABarrelConfiguration.PopABarrelEnabled;
  if (tokenKind == "free_kick") return settings.FreeKickConfiguration.Enabled;
  return tokenKind == "gacha_academy" && settings.GachaConfiguration.Enabled &&
         hasReached(settings.GachaConfiguration.TourIdToUnlock);
}

}  // namespace metagame
