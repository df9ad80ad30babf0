#pragma once

#include "engine/core/task.h"
#include "metagame/model/leagues/player_tournament.h"
#include "ui/kit/popup/popup.h"
#include "ui/kit/press_guard.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class IWalletViewController;
class TournamentScorecardView;

// Lets players replay a tournament match for gems. The new result counts. Operators choose whether players
// are asked after each match, or find a button once they have played all of them.
class TournamentTryAgainManager : public core::Object {
 public:
  explicit TournamentTryAgainManager(const HubRef& hub) : _hub(hub) {}

  bool IsDefaultTryAgainButtonEnabled(const metagame::TournamentBracket& bracket) const;
  bool ShowWaitingResultsForTryAgain(const metagame::TournamentBracket& bracket) const;
  bool CanShowTryAgainAfterMatchPopup(const metagame::TournamentBracket& bracket) const;
  // Returns true if the player wants to try again, and false if not or if there is nothing to offer.
  core::Task<bool> ShowTryAgainAfterMatchPopupIfNeeded(
      std::shared_ptr<metagame::PlayerTournament> tournament);

  static constexpr const char* ShopLocation = "TournamentContinueMatch";

 private:
  static std::string SeenEventName(const metagame::TournamentBracket& bracket);
  bool IsAskedAfterMatches() const;

  const HubRef _hub;
  bool _isAsking = false;
};

// Shown after a match: its result, and what another try costs. A second page explains how that works.
class TryAgainAfterMatchPopupView : public PopupView {
 public:
  static TryAgainAfterMatchPopupView& Create(const metagame::MatchResultSimplified& result, int32_t gems);

  core::Event<> ConfirmClicked;

  void ShowInfoContent() { ShowPage(/*isInfo=*/true); }
  void ShowMainContent() { ShowPage(/*isInfo=*/false); }
  bool IsInfoShown() const { return _infoContent.front()->IsActiveSelf(); }

 private:
  void ShowPage(bool isInfo);

  core::Event<> _backClicked;
  std::vector<core::Ref<core::SceneObject>> _mainContent, _infoContent;
};
class TryAgainAfterMatchPopupViewController final : public PopupViewController<TryAgainAfterMatchPopupView> {
 public:
  TryAgainAfterMatchPopupViewController(const Services& services,
                                        std::shared_ptr<IWalletViewController> wallet,
                                        const metagame::MatchResultSimplified& result, int32_t gems);
  bool IsConfirmed() const { return _isConfirmed; }  // valid once the popup has closed

 protected:
  void Back() override;

 private:
  void OnConfirm();
  core::Task<> Confirm();  // offers gems first if the player has too few

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const int32_t _gems;
  const PressGuard _confirming;
  bool _isConfirmed = false;
};

// For players who have played all matches of a round: their results, and which one another try would replace.
class TournamentTryAgainView : public PopupView {
 public:
  static TournamentTryAgainView& Create(int32_t gems);

  core::Event<> TryAgainClicked;
  TournamentScorecardView& Scorecard() const { return *_scorecardView; }

 private:
  core::Ref<TournamentScorecardView> _scorecardView;
};
class TournamentTryAgainViewController final : public PopupViewController<TournamentTryAgainView> {
 public:
  TournamentTryAgainViewController(const Services& services, const metagame::PlayerTournament& tournament,
                                   std::shared_ptr<metagame::TournamentBracket> bracket);

  core::Event<int32_t> TryAgain;  // passes the price in gems

 private:
  void OnTryAgain();

  const std::shared_ptr<metagame::TournamentBracket> _bracket;
  const int32_t _cost;
};

}  // namespace ui
