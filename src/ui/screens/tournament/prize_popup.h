#pragma once

#include "metagame/model/leagues/tournament.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/tournament/tournament_assets.h"

namespace ui {

class BagContentPanel;
class IWalletViewController;

// What one place wins in a league.
struct TournamentPrize {
  metagame::TournamentLeague League;
  metagame::TournamentReward Reward;
  TournamentAssetsPromise Look;
};

// The bag of a place, how many cards it holds, and what comes with it.
class TournamentBagContentView : public PopupView {
 public:
  static TournamentBagContentView& Create();

  void Setup(const Services& services, const TournamentPrize& prize);

 private:
  void AddReward(RectTransform& row, const assets::SpritePromise& sprite, const LocalizedString& name,
                 int32_t quantity);
  void AddItem(const Services& services, RectTransform& row, const std::string& id, int32_t quantity);

  std::vector<core::Connection> _loading;
};

class TournamentRankingBagContentViewController final : public PopupViewController<TournamentBagContentView> {
 public:
  TournamentRankingBagContentViewController(const Services& services,
                                            std::shared_ptr<IWalletViewController> wallet,
                                            const TournamentPrize& prize);

 protected:
  void Present() override;

 private:
  const std::shared_ptr<IWalletViewController> _wallet;
};

// Shows the popup on top of `over`. If the tournament's look is still loading, tells the player so instead.
void ShowTournamentPrize(ViewController& over, const Services& services,
                         std::shared_ptr<IWalletViewController> wallet, const TournamentPrize& prize);

}  // namespace ui
