#pragma once

namespace configuration {
struct RemoteConfiguration;
}

namespace metagame {

// Whether operators and the tours that he has reached let a player into the event that takes such tokens. It must run,
// too: clients know that from the event, the back end from its calendar.
using HasReachedTour = std::function<bool(std::string_view tourId)>;
bool IsEventOpen(std::string_view tokenKind, const configuration::RemoteConfiguration& settings,
                 const HasReachedTour& hasReached);
bool IsTowerOpen(const configuration::RemoteConfiguration& settings, const HasReachedTour& hasReached);

}  // namespace metagame
