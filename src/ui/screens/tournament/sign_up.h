#pragma once

#include "engine/core/task.h"
#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/mainhub/hub_context.h"
#include "ui/screens/tournament/tournament_screen.h"

namespace ui {

class TournamentBlockerView;
class TournamentLeagueSelectorView;
class TournamentRewardPaginatorScroller;

// The next tournament: in which league the player can take part, what that costs and what there is to win.
class TournamentSignUpView : public TournamentScreenView {
 public:
  static TournamentSignUpView& Create();

  core::Event<> SignUpClicked;

  TournamentLeagueSelectorView& LeagueSelector() const { return *_leagueSelector; }
  TournamentBlockerView& BlockedLeague() const { return *_blockedLeague; }
  TournamentRewardPaginatorScroller& Prizes() const { return *_prizes; }

  void SetEntry(const metagame::TournamentLeague& league, bool isForGems, int32_t capLevel);
  void SetTime(const LocalizedString& text);
  void SetTimeToOpenRegistration(const LocalizedString& text);  // of the next tournament
  void SetState(metagame::TournamentState state);  // in place of the button, while nobody can sign up
  void SetSignUpEnabled(bool enabled);

 private:
  struct Amount {
    core::Ref<Image> icon;
    core::Ref<Text> text;
  };
  void BuildPanel();
  void BuildFoot();
  void OnRound(metagame::TournamentRoundType round);

  core::Ref<TournamentLeagueSelectorView> _leagueSelector;
  core::Ref<TournamentBlockerView> _blockedLeague;
  core::Ref<TournamentRewardPaginatorScroller> _prizes;
  Amount _entryFee, _matchFee, _matchReward;
  core::Ref<Text> _capLevel, _textRewardsDisclaimer, _timeLeft, _timeToOpenRegistration, _stateText;
  core::Ref<AnimatedButton> _signUpButton;
  core::Ref<Image> _signUpPayment;  // on the button
  core::Ref<core::SceneObject> _statePanel;
};

// Leads the player from the choice of a league into the tournament.
class TournamentSignUpViewController final : public ViewControllerImplementation<TournamentSignUpView> {
 public:
  explicit TournamentSignUpViewController(const HubRef& hub);

  // Does what a touch on the button does. The tournament's own popups may add to `metadata`, which is sent to
  // the back end.
  core::Task<> RequestSignUp(metagame::PlayerTournamentMetadata metadata);

 protected:
  void Present() override;

 private:
  void UpdateView();
  LocalizedString TimeOf(const metagame::TournamentRound& round) const;
  void SelectLeague(const std::string& type);
  void UpdateLeague(const metagame::TournamentLeague& league);
  std::vector<LocalizedString> GetBlockedLeagueText(const metagame::TournamentLeague& league) const;
  void OnSignUp() { RequestSignUp({}).Forget(); }
  core::Task<> SignUp(metagame::PlayerTournamentMetadata metadata);
  core::Task<bool> Confirm();
  // Returns false if the player can pay as usual, true if gems must replace missing coins, and none if the
  // player can't or won't pay.
  core::Task<std::optional<bool>> CheckPayment();
  LocalizedString GetTournamentEntryMessage() const;
  void ShowReward(const metagame::TournamentReward& reward);
  void ShowRules();

  const HubRef _hub;
  const Services _services;
  const std::shared_ptr<const metagame::Tournament> _tournament;
  const TournamentAssetsPromise _look;
  const metagame::TournamentLeague* _selectedLeague = nullptr;  // owned by _tournament
  bool _canEnter = false, _waitingForSignUp = false;
  int64_t _shownSecond = 0;
};

// Returns the league that suits the player best, or null if all leagues are closed to everybody.
const metagame::TournamentLeague* SuggestLeague(const Services& services,
                                                const metagame::Tournament& tournament);

}  // namespace ui
