#pragma once

#include "engine/core/task.h"

namespace ui {

// Matches, as the hub sees them. Both end once the player is back; whoever asks hides the hub meanwhile.
class IHubMatches {
 public:
  virtual ~IHubMatches() = default;
  virtual core::Task<> Play(std::string tourId) = 0;  // from the search for an opponent on
  virtual bool HasPendingReplay() const = 0;          // whose link has brought the player here
  virtual core::Task<> PlayPendingReplay() = 0;
};

}  // namespace ui
