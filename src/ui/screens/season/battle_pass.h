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
  virtual void UpdateCount() = 0;  // Tab->SetupNotification

  core::Ref<BattlePassViewController> Pass;
  core::Ref<BattlePassTabCellView> Tab;
};
template <class T>
class BattlePassTab : public TabBarItemViewController<T>, public IBattlePassTab {
 public:
  using TabBarItemViewController<T>::TabBarItemViewController;
};

// The battle pass of the season that runs, or of the last one, whose rewards are offered once more.
class BattlePassViewController final : public TabBarViewController<BattlePassView> {
 public:
  enum class TabOption : int32_t { Rewards, Challenges };
  using Season = std::shared_ptr<metagame::PlayerSeason>;

  // Without a wallet it shows none.
  BattlePassViewController(const Services& services, Season season,
                           std::shared_ptr<IWalletViewController> wallet, TabOption initialTab);
  ~BattlePassViewController() override;

  core::Event<> Closed;  // once

  // `event` names it in statistics; an empty one: it isn't in any.
  template <class T>
  void AddTab(std::shared_ptr<T> tab, std::string event) {
    tab->Pass = this;
    tab->Tab = &TView().AddTab(tab->GetName());
    _events.push_back(std::move(event));
    _tabs.push_back(tab);
    AddViewController(std::move(tab));
  }
  void SetupPendingSeason();  // its rewards, and a way past them

  const Season& GetSeason() const { return _season; }
  assets::AssetPromise<const SeasonAssets>& Look() const { return *_look; }
  void BuyProPass(const std::string& location);  // which statistics name
  void Close();

  // Points that fly here.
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
// Of the season before. Money flies to the wallet all the same.
std::shared_ptr<BattlePassViewController> CreatePendingSeasonBattlePassViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
