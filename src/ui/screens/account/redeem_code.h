/*
 * Declares the popup for entering a code and the popup that shows its reward, each as a view with
 * a controller. The views raise events and know nothing of the server or the wallet. The code
 * popup's controller owns the whole sequence and opens the reward popup itself.
 */
#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class Image;
class InputField;
class IWalletViewController;
class PurchaseLoadingModal;

// Lets the player enter a code for a reward.
class RedeemCodeView : public PopupView {
 public:
  static RedeemCodeView& Create();

  // Carries the code already trimmed and in capitals.
  core::Event<const std::string&> RedeemClicked;

  void ShowLoading();
  void HideLoading();

 protected:
  void Update() override;

 private:
  void OnRedeemCodeValueChanged(const std::string& value);
  void OnRedeemCodeClick();

  core::Ref<InputField> _redeemCodeInputField;
  // Can be pressed only while the field holds something other than blanks.
  core::Ref<AnimatedButton> _redeemCodeButton;
  core::Ref<PurchaseLoadingModal> _loading;
};

class RedeemCodeViewController final : public PopupViewController<RedeemCodeView> {
 public:
  RedeemCodeViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Present() override;

 private:
  void OnRedeemCodeClicked(const std::string& code) { Redeem(code).Forget(); }
  // Started without being awaited, so it has to deal with a failed request itself.
  core::Task<> Redeem(std::string code);
  core::Task<> ShowReward(int32_t coins, int32_t gems);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
};

// Shows the reward for a code.
class RedeemCodeRewardView : public PopupView {
 public:
  static RedeemCodeRewardView& Create();

  core::Event<> CollectClicked;

  void SetupForCoins(int32_t coins);
  void SetupForGems(int32_t gems);

 private:
  core::Ref<Image> _image;
  core::Ref<Text> _amount;
};

class RedeemCodeRewardViewController final : public PopupViewController<RedeemCodeRewardView> {
 public:
  // Expects both amounts, but shows the coins only if there are no gems.
  RedeemCodeRewardViewController(int32_t coins, int32_t gems);

 private:
  void OnCollect() { Close(); }
  void Back() override {}  // the reward must be collected
};

std::shared_ptr<RedeemCodeViewController> CreateRedeemCodeViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
