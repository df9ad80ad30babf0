#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"
#include "ui/screens/mainhub/main_hub_view.h"

namespace metagame {
struct MetagameBagPrize;
}

namespace ui {

class AccountConflicts;
class HubLinks;
class HubUpkeep;
struct BagData;

// In the order of their buttons.
ENUM(MainHubTab, int32_t, Social, Shop, MainMenu, Champions, Events)

// Where players are between matches: five tabs over the arena of their tour, with their coins and gems above.
// It shows one screen at a time over itself; others wait for their turn.
class MainHubViewController final : public TabBarViewController<MainHubView> {
 public:
  MainHubViewController(const Services& services, std::shared_ptr<presentation::MatchArt> art);
  ~MainHubViewController() override;

  core::Event<MainHubTab> TabIndexChanged;
  core::Event<> OnDismiss;
  HubRef Context() const;

  // Tabs. Some wait until all characters are downloaded; `onShown` runs once the tab shows.
  void Show(int32_t index) override { Show(MainHubTab(index)); }
  void Show(MainHubTab tab, std::function<void()> onShown = nullptr);
  MainHubTabBarItemView& TabItem(MainHubTab tab) const {
    return TView().TabBar().GetItemViewAtIndex(int32_t(tab));
  }
  bool IsShown(MainHubTab tab) const { return ShownIndex() == int32_t(tab); }

  bool IsAnyTabPending() const { return _pendingTab.has_value(); }

  // Screens over the hub. A screen that is presented while another one shows waits until that has closed.
  void PresentViewController(Pointer viewController) override;
  bool DequeueViewController(const Pointer& viewController);  // false if it neither shows nor waits
  void HoldViewControllers(bool held);  // true: all wait, while an opponent is searched for
  const std::deque<Pointer>& EnqueuedViewControllers() const { return _enqueuedViewControllers; }

  // What is visible of the hub.
  void ToggleVisibility(bool visible, bool animate = false);  // everything, for instance for a match
  void DisplayScreens(bool visible);                          // tabs, buttons and money, but not the arena
  // Opens a bag while the hub's own widgets are hidden. Coins and gems then fly from `origin` to the wallet.
  core::Task<> ShowBagOpening(BagData bag, std::function<core::Task<metagame::MetagameBagPrize>()> collect,
                              core::Vector2 origin);

  bool AreRemoteCharactersReady() const;
  // Downloads missing characters behind a popup. Returns false if they aren't available now, or the player
  // doesn't want to wait.
  core::Task<bool> EnsureRemoteCharactersReadyAsync();
  core::Task<bool> EnsureRemoteCharactersReadyAsync(std::span<const std::string> characterIds);  // only these

  void SetBackKeyOverride(std::function<void()> onBackKey) { _backKeyOverride = std::move(onBackKey); }
  void OnApplicationBackKeyPressed() override;
  void Destroy() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void AddTab(MainHubTab tab);
  void ShowTab(MainHubTab tab);
  void EnterTab(MainHubTab tab);
  core::Task<> ShowPendingTabAfterRemoteCharacters();
  void SetupWallet();
  void GoToNextPlace();
  void OnTabSelected(int32_t index);
  void OnAllRemoteCharactersReady();
  void OnDismissed(ViewController&) { PresentEnqueuedViewController(); }
  void PresentEnqueuedViewController();

  void OnUpdate();

  const std::shared_ptr<HubContext> _context;
  std::shared_ptr<HubUpkeep> _upkeep;
  std::shared_ptr<HubLinks> _links;
  std::shared_ptr<AccountConflicts> _accounts;
  core::CancelSource _cancel;
  std::deque<Pointer> _enqueuedViewControllers;
  bool _holdsViewControllers = false;
  struct PendingTab {
    MainHubTab Tab;
    std::function<void()> OnShown;
  };
  std::optional<PendingTab> _pendingTab;  // waits for characters
  std::function<void()> _backKeyOverride;
};

std::shared_ptr<MainHubViewController> CreateMainHubViewController(
    const Services& services, std::shared_ptr<presentation::MatchArt> art);

// Shows `ground`, a screen on which popups will open, once no other screen is in its way. Wait for the task
// before opening the popups, or they end up below the ground. Returns false, and destroys the ground, if the
// player has left the hub or something has closed the ground meanwhile.
core::Task<bool> PresentGround(HubRef hub, ViewController::Pointer ground);

}  // namespace ui
