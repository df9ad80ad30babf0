#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/events/event_menu.h"

namespace metagame {
class MetagameMinigameCache;
}

namespace ui {

class DateCountdown;
class IWalletViewController;
class PurchaseLoadingModal;
class RewardHandler;
struct TicketSales;

// What the event screens of minigames have in common: the time left, the tickets, and the way into a match.
// Derived views create these widgets in their own look.
class MinigameMenuView : public ScreenView {
 public:
  core::Event<> PlayClicked, TicketsClicked;

  void SetTimer(int64_t seconds);
  void SetTicketsOnSale(bool areOnSale);
  void SetPlayerTokenCount(int32_t tickets);
  void SetTokenCost(int32_t tickets);
  void ShowLoading();
  void HideLoading();

 protected:
  core::Ref<DateCountdown> _countdown;
  core::Ref<Text> _tickets, _cost;
  core::Ref<AnimatedButton> _ticketsButton;
  core::Ref<core::SceneObject> _plus;
  core::Ref<PurchaseLoadingModal> _loadingModal;
};

class MinigameMenuViewController : public ScreenViewController<MinigameMenuView>,
                                   public IEventMenuViewController {
 public:
  void Destroy() override;

 protected:
  MinigameMenuViewController(MinigameMenuView& view, const Services& services,
                             std::shared_ptr<IWalletViewController> wallet,
                             std::shared_ptr<metagame::MetagameMinigameCache> event,
                             const TicketSales& ticketSales);
  void Present() override;
  void Dismiss() override { _observing.clear(); }

  virtual void Enter(bool /*returnsToMatch*/) {}  // called once, when the menu first shows
  virtual void ShowTickets();
  virtual bool IsMatchRunning() const = 0;  // true if the player has left a match that still runs
  virtual core::Task<> Rejoin() = 0;

  bool CanPlay(std::string_view missingTicketsKey) const;  // if not, tells the player why
  using Minigame = core::Task<> (*)(core::Ref<ViewController> menu, Services services);
  core::Task<> Play(Minigame minigame);  // ends only if no match starts; otherwise this menu is destroyed
  metagame::MetagameMinigameCache& Event() const { return *_event; }

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::shared_ptr<RewardHandler> _rewards;
  std::vector<core::Connection> _observing;  // while the menu shows
  core::CancelSource _closing;
  bool _isBusy = false;

 private:
  void OpenBuyTickets();
  core::Task<> UpdateEventTimerAsync();

  const std::shared_ptr<metagame::MetagameMinigameCache> _event;
  const TicketSales& _ticketSales;
  bool _hasEntered = false;
};

}  // namespace ui
