#pragma once

#include "liveops/api/wheels.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class DateCountdown;
class Image;
class PurchaseLoadingModal;
class RewardsScroller;
class WheelFace;
struct WheelLook;

// Shows what a wheel may give, side by side. The jackpot shows once, with the number of its wedges.
void ShowWheelPrizes(const Services& services, const liveops::WheelMetadata& wheel,
                     RewardsScroller& scroller);

// Announces a wheel: how it looks, its prizes, and a button that leads there.
class WheelPopupView : public PopupView {
 public:
  static WheelPopupView& Create(std::string name, std::string_view titleKey);

  core::Event<> EntryClicked;
  core::Event<> Updated;  // each frame

  void ShowWheel(const Services& services, const WheelLook& look, const liveops::WheelMetadata& wheel);
  RewardsScroller& Prizes() const { return *_scroller; }
  DateCountdown& FreeSpinTimer() const { return *_freeSpinTimer; }
  void SetDescription(const LocalizedString& description);
  void SetEntry(const LocalizedString& text, const theme::ButtonStyle& style);
  void SetPurchaseLoadingModalActive(bool active);

 protected:
  void Update() override { Updated(); }

 private:
  core::Ref<Image> _stage;
  core::Ref<RewardsScroller> _scroller;
  core::Ref<Text> _description;
  core::Ref<DateCountdown> _freeSpinTimer;
  core::Ref<AnimatedButton> _entry;
  core::Ref<PurchaseLoadingModal> _purchaseLoadingModal;
};

// The base of popups that announce a wheel. Asks for confirmation when the player wants to leave.
class WheelPopupViewController : public PopupViewController<WheelPopupView> {
 public:
  bool Plays() const { return _plays; }  // valid after closing; false if the player has left

 protected:
  WheelPopupViewController(const Services& services, std::shared_ptr<const liveops::WheelMetadata> wheel,
                           WheelPopupView& view);

  void Present() override;
  void Back() override;
  virtual void OnEntryClicked() { Play(); }
  void Play();

  const Services _services;
  const std::shared_ptr<const liveops::WheelMetadata> _wheel;

 private:
  void ShowTime();
  core::Task<> ShowWheel();

  bool _wasShown = false, _plays = false;
};

class WheelFreePopupViewController final : public WheelPopupViewController {
 public:
  WheelFreePopupViewController(const Services& services, std::shared_ptr<const liveops::WheelMetadata> wheel);
};

// Sells a spin, unless the player has one.
class WheelPremiumPopupViewController final : public WheelPopupViewController {
 public:
  WheelPremiumPopupViewController(const Services& services,
                                  std::shared_ptr<const liveops::WheelMetadata> wheel);
  void Destroy() override;

 private:
  void OnEntryClicked() override;
  core::Task<> PurchaseTicket();

  core::CancelSource _leaving;
  bool _isBuying = false;
};

// Asks whether the player really wants to leave. A free spin is lost then.
class WheelLeavePopupView : public PopupView {
 public:
  static WheelLeavePopupView& Create(bool isFree);

  core::Event<> OnQuit, OnKeepPlaying;
  core::Event<> Updated;  // each frame
  RewardsScroller& Prizes() const { return *_scroller; }
  DateCountdown& FreeSpinTimer() const { return *_freeSpinTimer; }

 protected:
  void Update() override { Updated(); }

 private:
  core::Ref<RewardsScroller> _scroller;
  core::Ref<DateCountdown> _freeSpinTimer;
};

class WheelLeavePopupViewController final : public PopupViewController<WheelLeavePopupView> {
 public:
  WheelLeavePopupViewController(const Services& services,
                                std::shared_ptr<const liveops::WheelMetadata> wheel);

  core::Event<> OnConfirmLeave;  // raised once the popup has closed

 private:
  void ShowTime();
  void OnConfirmLeaveClicked();
  static core::Task<> DiscardFreeTicket(Services services,
                                        std::shared_ptr<const liveops::WheelMetadata> wheel);

  const Services _services;
  const std::shared_ptr<const liveops::WheelMetadata> _wheel;
};

}  // namespace ui
