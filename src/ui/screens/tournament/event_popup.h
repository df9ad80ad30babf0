/*
 * Declares a tournament's announcement popup as a view that only displays and raises events, and a
 * controller that owns the data and decides what happens. The controller hands league and look to
 * the view and turns its two events into closing the popup or showing a prize.
 */
#pragma once

#include "metagame/model/leagues/tournament.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/tournament/tournament_assets.h"

namespace ui {

class IWalletViewController;
class Image;
class TournamentLogoView;

// Announces a tournament that has opened: the player's league, and what the best three win there.
class TournamentEventPopupView : public PopupView {
 public:
  static TournamentEventPopupView& Create();

  core::Event<> LetsGoClicked;
  core::Event<const metagame::TournamentReward&> PrizeClicked;

  // Takes the look as a promise, which the prize cells wait for on their own; SetCustomization
  // needs it loaded.
  void Setup(const Services& services, const LocalizedString& name, const metagame::TournamentLeague& league,
             const TournamentAssetsPromise& look);
  void SetCustomization(const TournamentAssets& assets);

 private:
  core::Ref<Image> _bgGradient, _bgPicture, _league, _leagueImage;
  core::Ref<TournamentLogoView> _tournamentLogo;
  core::Ref<Text> _tournamentDescription, _leagueName;
  core::Ref<RectTransform> _cellsHolder;
};

class TournamentEventPopupViewController final : public PopupViewController<TournamentEventPopupView> {
 public:
  TournamentEventPopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                     std::shared_ptr<const metagame::Tournament> tournament,
                                     const metagame::TournamentLeague& league);

  core::Event<> GoToEventRequested;  // raised once the popup has closed, if the player wants to go there

 protected:
  void Present() override;
  void Back() override;

 private:
  void OnLetsGo();
  void CellClicked(const metagame::TournamentReward& reward);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::shared_ptr<const metagame::Tournament> _tournament;
  // A copy, so the league passed to the constructor needn't outlive the popup.
  const metagame::TournamentLeague _tournamentLeague;
  // Must stay declared after `_tournament`: members are initialised in this order, and the promise
  // is made from that tournament's asset name.
  const TournamentAssetsPromise _tournamentPromise;
};

}  // namespace ui
