#pragma once

namespace configuration {
struct RemoteConfiguration;
}

namespace metagame {

using HasReachedTour = std::function<bool(std::string_view tourId)>;

// True if the operators' switches and the tours that the player has reached allow them to enter the event
// whose tokens are of `tokenKind`. Doesn't check whether the event is running: clients ask the event for
// that, the back end its calendar.
bool MayEnterEvent(std::string_view tokenKind, const configuration::RemoteConfiguration& settings,
                   const HasReachedTour& hasReached);
bool IsTowerOpen(const configuration::RemoteConfiguration& settings, const HasReachedTour& hasReached);

}  // namespace metagame
