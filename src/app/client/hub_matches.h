#pragma once

#include "engine/core/json.h"
#include "match/assembly/client/client_match.h"
#include "ui/framework/client_services.h"
#include "ui/screens/mainhub/hub_matches.h"
#include "ui/screens/matchmaking/match_search.h"

namespace metagame {
enum class PostReplayScreen : int32_t;
}
namespace session {
struct RootServices;
}
namespace ui {
class MatchFrame;
class OnlineMatch;
}  // namespace ui

namespace app {

class AutoPlayer;
class ReplayPlayer;

// What the hub sends its player into.
class HubMatches final : public core::Object, public ui::IHubMatches {
 public:
  explicit HubMatches(const ui::Services& services, bool playsItself = false);
  ~HubMatches() override;

  bool IsAway() const { return _away && !_away.IsEnded(); }

  core::Task<> Play(ui::MatchSearch search) override;
  // Back into a match that he has left and that still runs. One that can't be reached is an error.
  core::Task<> Rejoin(json::Value match);
  bool HasPendingReplay() const override;
  core::Task<> PlayPendingReplay() override;

  const std::shared_ptr<ui::OnlineMatch>& Match() const { return _match; }  // null: he plays none

 private:
  core::Task<json::Value> FindRunningMatch() const;
  using Rematch = std::optional<ui::MatchSearch>;
  core::Task<> PlaySeries(ui::MatchSearch search, json::Value running);
  core::Task<Rematch> PlayOnce(ui::MatchSearch search, json::Value running);

  class ReplayLinks;
  core::Task<> PlayMatches(ui::MatchSearch search);
  core::Task<> WatchReplay(std::string url, std::string ownerId, metagame::PostReplayScreen next);

  const ui::Services _services;
  const std::shared_ptr<metagame::ExternalRequestHandler> _requests;
  const bool _playsItself;
  const std::shared_ptr<ReplayLinks> _links;
  core::Task<> _away;                        // what he plays or watches
  std::weak_ptr<ui::MatchFrame> _searching;  // in which he looks for a match
  std::shared_ptr<ui::OnlineMatch> _match;
  std::unique_ptr<AutoPlayer> _autoPlayer;
  std::shared_ptr<ReplayPlayer> _replay;
  std::vector<core::Connection> _replayEvents;
};

// Lets sessions play: from the hub, and first of all in a match that they have left.
void ProvideMatches(session::RootServices& root, bool playsItself);

}  // namespace app
