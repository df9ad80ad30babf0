#pragma once

#include "engine/core/task.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/mainhub/hub_context.h"
#include "ui/screens/tournament/tournament_view.h"

namespace ui {

class TournamentTryAgainManager;

// The tournament for which the player has signed up. Follows the standings, and starts the player's matches.
class TournamentViewController final : public ViewControllerImplementation<TournamentView> {
 public:
  explicit TournamentViewController(const HubRef& hub);
  ~TournamentViewController() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void RequestStandings();
  void LoadView();    // called for new standings
  void UpdateView();  // called every frame
  bool NoteClimb();
  void ShowClimb();
  core::Task<> Climb();
  void SetMatchCount();
  LocalizedString TimeOf(const metagame::TournamentRound& round) const;

  void OnPlay() { Play(false).Forget(); }
  void OnTryAgain();
  core::Task<> Play(bool isTryAgain);
  core::Task<> RequestMatch(bool isTryAgain);
  // Lets the player pay missing coins with gems, of which `reservedGems` are kept for the match. Returns
  // false if the player can't or won't pay.
  core::Task<bool> EnsureCoins(int32_t fee, int32_t reservedGems);
  bool IsForGems() const;
  void ShowTryAgainByMatchIfNeeded();

  void ShowDeckSelector();
  void ShowRules();
  void ShowProfile(const metagame::TournamentPlayerEntry& entry);
  void ShowReward(const metagame::TournamentReward& reward);
  void ShowRanking();
  void ShowPrizes();
  void OpenFaqTournamentRules();

  const HubRef _hub;
  const Services _services;
  const std::shared_ptr<metagame::PlayerTournament> _tournament;
  const std::shared_ptr<metagame::TournamentBracket> _bracket;
  const metagame::TournamentLeague _league;
  const int32_t _capLevel;
  const TournamentAssetsPromise _look;
  const std::shared_ptr<TournamentTryAgainManager> _tryAgain;
  std::vector<core::Connection> _observing;
  int32_t _climbsFrom = 0;  // the player's worst place since they last saw the standings; 0: no climb to show
  bool _hasEntered = false, _hasStandings = false, _isBusy = false;
  int64_t _shownSecond = 0;
};

// Loads everything that a tournament's screens need. Returns false if the player gives up or there is none.
core::Task<bool> PrepareTournament(HubRef hub);
std::set<std::string> GetBundlesToDownload(const Services& services, const metagame::Tournament& tournament);
// Creates the screen for the hub's tab of events: for the tournament that the player has entered, or else for
// the next one. Returns null if there is none.
ViewController::Pointer CreateTournamentViewController(const HubRef& hub);

}  // namespace ui
