#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "metagame/model/rewards/reward_origin.h"
#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/events/event_menu.h"

namespace assets {
struct Look;
}
namespace metagame {
class MetagameFreeKickCache;
class MetagameFreeKickPassCache;
}  // namespace metagame

namespace ui {

class AnimatedButton;
class CharacterPicture;
class DateCountdown;
class FreeKickPassPanelView;
class IWalletViewController;
class PurchaseLoadingModal;
class RewardHandler;
class TrackPrizeDataFactory;
struct FreeKickPassAssets;
struct SeasonAssets;
struct TrackItemData;

// The event's own screen: how long it goes on, its pass, and the way into a match.
class FreeKickMainMenuView : public ScreenView {
 public:
  static FreeKickMainMenuView& Create();

  core::Event<> PlayClicked, TutorialClicked, BuyTicketsClicked;

  FreeKickPassPanelView& PassPanel() const { return *_passPanel; }
  void SetupKicker(const assets::Look& look);
  void ApplyAssets(const FreeKickPassAssets& look);
  void SetTimer(int64_t seconds);
  void SetEntryOverActive(bool isOver);  // nobody plays any more
  void SetTicketsOnSale(bool areOnSale);
  void SetPlayerTokenCount(int32_t tickets);
  void SetTokenCost(int32_t tickets);
  void ShowLoading();
  void HideLoading();

 private:
  core::Ref<DateCountdown> _dateCountdown;
  core::Ref<core::SceneObject> _entryOverPanel, _plus;
  core::Ref<CharacterPicture> _kicker;
  core::Ref<Image> _header, _otherKicker;
  core::Ref<Text> _playerTicketCountText, _ticketCostText;
  core::Ref<AnimatedButton> _playButton, _tutorialButton, _buyTicketsButton;
  core::Ref<FreeKickPassPanelView> _passPanel;
  core::Ref<PurchaseLoadingModal> _loadingModal;
};

class FreeKickMainMenuViewController final : public ScreenViewController<FreeKickMainMenuView>,
                                             public IEventMenuViewController {
 public:
  FreeKickMainMenuViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

  void Destroy() override;

 protected:
  void Present() override;
  void Dismiss() override { _observing.clear(); }

 private:
  using Way = core::Task<> (*)(core::Ref<ViewController> menu, Services services);

  void HandlePlayClicked();
  void HandleReplayTutorialClicked();
  core::Task<> Leave(Way way);
  void OpenBuyTickets();
  void OnBuyPassClicked();
  void ShowPurchaseFeedback();

  void ShowTickets();
  void ShowPass();
  void OnPassProgressShown();
  void OnPassCellTapped(const TrackItemData& item, bool isPaid);
  core::Task<> SendPassClaim(bool isPaid);
  core::Task<> UpdateEventTimerAsync();
  void SayAloud(std::string_view key) const;
  metagame::MetagameFreeKickCache& Event() const;
  metagame::MetagameFreeKickPassCache& Pass() const;

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::shared_ptr<RewardHandler> _rewards;
  const std::shared_ptr<const TrackPrizeDataFactory> _prizes;
  std::shared_ptr<const SeasonAssets> _look;
  std::vector<core::Connection> _observing;
  core::Connection _looking;
  core::CancelSource _closing;
  bool _hasEntered = false, _isBusy = false, _isClaiming = false;
  std::optional<int32_t> _animatedScore;  // to which the bar rises before his eyes
};

// Null while there is no such event.
std::shared_ptr<FreeKickMainMenuViewController> CreateFreeKickMainMenuViewController(
    const Services& services);
void OpenFreeKick(ViewController& over, const Services& services);

}  // namespace ui
