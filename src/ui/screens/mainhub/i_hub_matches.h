#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"

namespace ui {

struct MatchSearch;

// The way out of the hub and back, for all that needs the whole screen. There is one in each session, before the first
// hub and after the last:
//
//   services->Matches->Play([game] { return game->RejoinMatch(); });
//
// The hub ends once something else begins. When the player is back, a new one opens at `HubRequests->NextPlace`.
class IHubMatches {
 public:
  // Ends with his way home. It may hold what he plays: it lasts as long as he is away, but no longer than the session.
  using Elsewhere = std::function<core::Task<>()>;

  virtual ~IHubMatches() = default;

  // Both end once he is at home again, and do nothing while he is away. Searches begin with SetOut (match_entry.h); one
  // that is cancelled leaves the hub as it is.
  virtual core::Task<> Play(MatchSearch search) = 0;
  virtual core::Task<> Play(Elsewhere elsewhere) = 0;
  // Back into a match that he has left and that still runs, as the back end tells of it.
  virtual core::Task<> Rejoin(json::Value match) = 0;
  virtual core::Task<> PlayFirstOpponent() = 0;  // until a new player has beaten him, PLAY leads there

  virtual bool IsAway() const = 0;  // from the search on

  virtual void OnHome() = 0;               // a hub shows
  virtual core::Task<> NextWayHome() = 0;  // ends when the next one is wanted
};

// For screens that are only drawn: nobody leaves.
struct NoMatches : IHubMatches {
  core::Task<> Play(MatchSearch search) override;
  core::Task<> Play(Elsewhere) override { return core::Task<>::Completed(); }
  core::Task<> Rejoin(json::Value) override { return core::Task<>::Completed(); }
  core::Task<> PlayFirstOpponent() override { return core::Task<>::Completed(); }
  bool IsAway() const override { return false; }
  void OnHome() override {}
  core::Task<> NextWayHome() override { return _never.GetTask(); }

 private:
  const core::CompletionSource<> _never;
};

}  // namespace ui
