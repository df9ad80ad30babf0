#include "metagame/requests/game_center_activities.h"

#include "metagame/requests/game_link.h"

namespace metagame {

static std::optional<NavigationData> Read(std::string_view url) {
  auto rest = AfterGamePath(url, "gamecenter/");
  if (!rest) return std::nullopt;
  NavigationData place{.Category = TakeWord(*rest)};
  if (place.Category.empty() || !Take(*rest, "?") || TakeWord(*rest).empty() || !Take(*rest, "="))
    return std::nullopt;
  place.Target = TakeWord(*rest);
  return place.Target.empty() ? std::nullopt : std::optional(std::move(place));
}

bool GameCenterActivities::IsSupportedLink(const std::string& url) const {
  // A link that starts the game arrives before the configuration is loaded. It is checked again when it is
  // followed.
  const bool isOn = _configuration->Config().ActivitiesConfiguration.enabled || !_configuration->IsLoaded();
  return isOn && Read(url);
}
NavigationData GameCenterActivities::ConsumeLink(const std::string& url) {
  return Read(url).value_or(NavigationData());
}

}  // namespace metagame
