#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"

namespace ui {

struct MatchSearch;

// Leads out of the hub and back, for everything that needs the whole screen. Each session has one instance,
// which exists before the first hub and after the last:
//
//   services->Matches->Play([game] { return game->RejoinMatch(); });
//
// The hub is destroyed once something else begins. When the player is back, a new one opens at
// `HubRequests->NextPlace`.
class IHubMatches {
 public:
  // The task ends when the player is to come home. The function may own whatever is played: it is kept while
  // the player is away, but not beyond the session.
  using Elsewhere = std::function<core::Task<>()>;

  virtual ~IHubMatches() = default;

  // Both complete once the player is home again, and are no-ops while the player is away. Searches begin with
  // EnterMatchmaking (match_entry.h). A cancelled search leaves the hub as it is.
  virtual core::Task<> Play(MatchSearch search) = 0;
  virtual core::Task<> Play(Elsewhere elsewhere) = 0;
  // Returns to a match that the player has left and that is still running. `match` is the back end's
  // description of it.
  virtual core::Task<> Rejoin(json::Value match) = 0;
  virtual core::Task<> PlayFirstOpponent() = 0;  // PLAY leads here until a new player has won that match

  virtual bool IsAway() const = 0;  // true from the search on

  virtual void OnHome() = 0;                  // called when a hub is shown
  virtual core::Task<> NextReturnHome() = 0;  // completes when the session must open the next hub
};

// For sample screens and tests: the player never leaves the hub.
struct NullHubMatches : IHubMatches {
  core::Task<> Play(MatchSearch search) override;
  core::Task<> Play(Elsewhere) override { return core::Task<>::Completed(); }
  core::Task<> Rejoin(json::Value) override { return core::Task<>::Completed(); }
  core::Task<> PlayFirstOpponent() override { return core::Task<>::Completed(); }
  bool IsAway() const override { return false; }
  void OnHome() override {}
  core::Task<> NextReturnHome() override { return _never.GetTask(); }

 private:
  const core::CompletionSource<> _never;
};

}  // namespace ui
