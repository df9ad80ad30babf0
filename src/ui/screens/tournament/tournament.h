#pragma once

#include "engine/core/task.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/mainhub/hub_context.h"
#include "ui/screens/tournament/tournament_view.h"

namespace ui {

class TournamentTryAgainManager;

// The tournament for which the player has signed up. It follows the standings, and leads into his matches.
class TournamentViewController final : public ViewControllerImplementation<TournamentView> {
 public:
  explicit TournamentViewController(const HubRef& hub);
  ~TournamentViewController() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void LoadView();    // the standings have come
  void UpdateView();  // time passes
  bool NoteClimb();
  void ShowClimb();
  core::Task<> Climb();
  void SetMatchCount();
  LocalizedString TimeOf(const metagame::TournamentRound& round) const;

  void OnPlay() { Play(false).Forget(); }
  void OnTryAgain();
  core::Task<> Play(bool isTryAgain);
  core::Task<> RequestMatch(bool isTryAgain);
  core::Task<bool> EnsureCoins(int32_t fee, int32_t reservedGems);  // false: he lacks some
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
  int32_t _climbsFrom = 0;  // a place that he has left since he last saw the standings; 0: none
  bool _hasEntered = false, _hasStandings = false, _isBusy = false;
  int64_t _shownSecond = 0;
};

// Has everything ready that its screens show: false when the player gives up, or when there is no tournament.
core::Task<bool> PrepareTournament(HubRef hub);
std::set<std::string> GetBundlesToDownload(const Services& services, const metagame::Tournament& tournament);
// The tournament's screen within the tab of events: of the one that he plays, or of the next. Null: there is none.
ViewController::Pointer CreateTournamentViewController(const HubRef& hub);

}  // namespace ui
