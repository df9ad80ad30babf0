#pragma once

#include "match/assembly/client/client_match.h"
#include "metagame/requests/replay_request_handler.h"
#include "ui/framework/client_services.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/matchmaking/match_search.h"

namespace match {
class MetagamePauseScope;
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

// The matches and replays for which players leave the hub. Lives as long as the player's session.
class HubMatches final : public core::Object, public ui::IHubMatches {
 public:
  explicit HubMatches(const ui::Services& services, bool playsItself = false);
  ~HubMatches() override;

  core::Task<> Play(ui::MatchSearch search) override;
  core::Task<> Play(Elsewhere elsewhere) override;
  core::Task<> Rejoin(json::Value match) override;
  core::Task<> PlayFirstOpponent() override;
  core::Task<> PlayCoach();  // for developers: no screen leads there
  bool IsAway() const override { return _elsewhere != nullptr; }
  void OnHome() override;
  core::Task<> NextReturnHome() override { return _wayHome.GetTask(); }

  const std::shared_ptr<ui::OnlineMatch>& Match() const { return _match; }  // null if there is none

 private:
  core::Task<> Go(Elsewhere elsewhere);
  core::Task<> LeaveHub();
  core::Task<> LeaveHubFor(const Elsewhere& elsewhere);
  void DestroyPlayed();

  struct Entry {
    match::ClientMatch::Settings Match;
    ui::MatchTerms Terms;
  };
  using Search = std::optional<ui::MatchSearch>;
  core::Task<> FindMatchAndRestoreString(ui::MatchSearch search);
  core::Task<> FindMatch(ui::MatchSearch search);
  core::Task<> PlaySeries(Search search, json::Value running);
  core::Task<Search> PlayOnce(Search search, json::Value running);
  static core::Task<Entry> Return(ui::Services services, json::Value running);

  class ReplayLinks;
  core::Task<> ListenToReplayLinks();
  core::Task<> WatchReplay(std::string url, std::string ownerId, std::function<void()> fail,
                           metagame::PostReplayScreen next);
  core::Task<bool> PrepareReplay(match::MatchData match);

  const ui::Services _services;
  const bool _playsItself;
  const std::shared_ptr<ReplayLinks> _links;
  bool _isHubOpen = false;
  core::CompletionSource<> _wayHome;
  json::Value _notRejoinedMatchId;           // id of a match that Rejoin no longer tries to join
  std::weak_ptr<ui::MatchFrame> _searching;  // shows the running search
  std::shared_ptr<ui::OnlineMatch> _match;
  std::unique_ptr<AutoPlayer> _autoPlayer;
  std::shared_ptr<ReplayPlayer> _replay;
  std::unique_ptr<match::MetagamePauseScope> _replayPause;  // while a replay is shown
  std::vector<core::Connection> _replayEvents;
  Elsewhere _elsewhere;  // null while the player is in the hub
  const core::Connection _developersMatch;
};

// Lets the players of each session play matches.
void ProvideMatches(session::RootServices& root, bool playsItself);

}  // namespace app
