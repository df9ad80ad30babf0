#pragma once

#include "ui/screens/common/wallet.h"
#include "ui/screens/season/battle_pass_view.h"

namespace metagame {
class PlayerSeason;
}

namespace ui {

class BattlePassViewController;

// A page of the battle pass.
class IBattlePassTab {
 public:
  virtual ~IBattlePassTab() = default;
  virtual LocalizedString GetName() const = 0;
  virtual void UpdateCount() = 0;  // shows on Tab how many rewards can be claimed

  core::Ref<BattlePassViewController> Pass;
  core::Ref<BattlePassTabCellView> Tab;
};
template <class T>
class BattlePassTab : public TabBarItemViewController<T>, public IBattlePassTab {
 public:
  using TabBarItemViewController<T>::TabBarItemViewController;
};

// The battle pass of the current season, or of the previous one, whose rewards are offered once more.
class BattlePassViewController final : public TabBarViewController<BattlePassView> {
 public:
  enum class TabOption : int32_t { Rewards, Challenges };
  using Season = std::shared_ptr<metagame::PlayerSeason>;

  // `wallet` may be null; then none is shown.
  BattlePassViewController(const Services& services, Season season,
                           std::shared_ptr<IWalletViewController> wallet, TabOption initialTab);
  ~BattlePassViewController() override;

  core::Event<> Closed;  // raised once

  // `event` is the tab's name in statistics. If it is empty, clicks on the tab aren't reported.
  template <class T>
  void AddTab(std::shared_ptr<T> tab, std::string event) {
    tab->Pass = this;
    tab->Tab = &TView().AddTab(tab->GetName());
    _events.push_back(std::move(event));
    _tabs.push_back(tab);
    AddViewController(std::move(tab));
  }
  void SetupPendingSeason();  // for the previous season: a button skips its unclaimed rewards

  const Season& GetSeason() const { return _season; }
  assets::AssetPromise<const SeasonAssets>& Look() const { return *_look; }
  void BuyProPass(const std::string& location);  // `location` is for statistics
  void Close();

  // For the points that fly to the progress bar.
  core::Transform& ClaimAnimationTarget() const;
  void ProgressBarAnimationStarted();
  void ProgressBarAnimation(float step);
  void ProgressBarAnimationCompleted();

  void Destroy() override;
  void OnApplicationBackKeyPressed() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void OnTab(int32_t index);
  void OnUpdate();
  void OnBuyProPass() { BuyProPass("MainScreen"); }
  void ConfirmSkipRewards();
  void SkipAndClose();
  void OnSeasonsChanged();
  void UpdateTabs();
  void UpdateView();

  const Services _services;
  Season _season;
  const std::shared_ptr<IWalletViewController> _wallet;
  const TabOption _initialTab;
  const SeasonAssetsPromise _look;
  std::vector<std::shared_ptr<IBattlePassTab>> _tabs;
  std::vector<std::string> _events;
  std::vector<core::Connection> _observing;
  bool _isPending = false, _hasEnded = false, _hasClosed = false;
};

std::shared_ptr<BattlePassViewController> CreateBattlePassViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    BattlePassViewController::TabOption initialTab = BattlePassViewController::TabOption::Rewards);
// Shows the previous season's pass without a wallet. Coins and gems still fly to `wallet`.
std::shared_ptr<BattlePassViewController> CreatePendingSeasonBattlePassViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
