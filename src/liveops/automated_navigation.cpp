/*
 * Opens the first listed place whose category and target both equal the requested ones; without a
 * match, as before SetNavigations has been called, it only logs a warning.
 */
#include "liveops/automated_navigation.h"

#include "engine/core/log.h"

namespace liveops {

void AutomatedNavigation::Execute(const metagame::NavigationData& data) {
  // Places are asked for anew on each call, not remembered.
  const auto found = std::ranges::find_if(_navigationRequests, [&](const auto& request) {
    const metagame::NavigationData place = request->GetNavigationData();
    return place.Category == data.Category && place.Target == data.Target;
  });
  if (found == _navigationRequests.end())
    return logging::Warning("Nothing opens: there is no place {category}?target={target}",
                            {data.Category, data.Target});
  const std::shared_ptr<INavigationRequest> request = *found;  // a copy: navigating may replace the list
  request->Navigate(data.Target);
}

}  // namespace liveops
