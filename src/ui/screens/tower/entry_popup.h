/*
 * Declares the tower's entry popup as a view and its controller. The view turns button presses and
 * frames into events; the controller listens to them, talks to the provider and feeds the view. An
 * owner creates the controller through the factory function and, once the popup has closed, asks
 * it whether a run has begun.
 */
#pragma once

#include "metagame/tower/tower_of_fortune_provider.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class Image;
class IWalletViewController;
class PurchaseLoadingModal;
class RectTransform;

// Shows what the tower holds, and leads there.
class TowerOfFortunePopupView : public PopupView {
 public:
  static TowerOfFortunePopupView& Create(bool isUnlocked);

  core::Event<> PlayClicked, AdsClicked, Updated;  // Updated: each frame

  void Setup(const Services& services, metagame::TowerOfFortuneProvider& provider, int64_t now);
  void SetTimeToFreeEntry(int64_t seconds);  // 0 hides the time
  void ShowLoading();
  void HideLoading();

 protected:
  void Update() override { Updated(); }

 private:
  void SetupRewards(const Services& services, const metagame::TowerOfFortuneProvider& provider);
  void SetupEntryCost(metagame::TowerOfFortuneProvider& provider, int64_t now);

  core::Ref<RectTransform> _rewards;
  core::Ref<Image> _machine;
  core::Ref<Text> _info, _timer;
  core::Ref<AnimatedButton> _play, _ads;
  core::Ref<PurchaseLoadingModal> _loading;
  bool _isUnlocked = false;
  // The seconds last shown; -1 is no valid time, so the first call takes effect.
  int64_t _shownTime = -1;
};

class TowerOfFortunePopupViewController final : public PopupViewController<TowerOfFortunePopupView> {
 public:
  // With `isUnlocked`, tells the player that there is a tower now.
  TowerOfFortunePopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                    bool isUnlocked);

  bool HasEntered() const { return _hasEntered; }  // true: the caller must open the tower

 protected:
  void Present() override;
  void Back() override;

 private:
  metagame::TowerOfFortuneProvider& Tower() const;
  void SetupView();
  core::Task<> UpdateCacheAndView();
  void OnUpdate();
  void OnPlay();
  void OnAds();
  core::Task<> Play();
  core::Task<> EnterWithAds();
  // Returns true only if the run has begun; otherwise it has shown a message.
  bool OnStarted(metagame::StartTowerOfFortuneStatus status);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  // _isBusy is set by a press and blocks further ones. _isFree holds what the last SetupView
  // found; OnUpdate compares it with the provider to notice when an entry becomes free.
  bool _isBusy = false, _hasEntered = false, _isFree = false;
};

std::shared_ptr<TowerOfFortunePopupViewController> CreateTowerOfFortunePopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, bool isUnlocked);

}  // namespace ui
