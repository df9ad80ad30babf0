#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"

namespace ui {

struct MatchSearch;

// Matches, as the hub sees them. Both end once the player is back; whoever asks hides the hub meanwhile.
class IHubMatches {
 public:
  virtual ~IHubMatches() = default;
  virtual core::Task<> Play(MatchSearch search) = 0;  // from the search for an opponent on

  core::Event<> ReplayRequested;              // by a link, while he is at home
  virtual bool HasPendingReplay() const = 0;  // also one whose link has brought him here
  virtual core::Task<> PlayPendingReplay() = 0;
};

}  // namespace ui
