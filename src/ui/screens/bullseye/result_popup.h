#pragma once

#include "engine/core/task.h"
#include "match/netcode/messages/bullseye_messages.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class BullseyePrizeStrip;
class IWalletViewController;
class MetagameAudioCollection;

// An offer to continue a run.
struct BullseyeContinueOption {
  int32_t ExtraRounds = 0, HardCurrencyCost = 0;
  int32_t Balls() const { return ExtraRounds * 3; }
};

// Shows the result of a run, and offers more balls for gems.
class SuperBullseyeInGamePopupView : public PopupView {
 public:
  static SuperBullseyeInGamePopupView& Create(const Services& services,
                                              const match::BullseyeEndMatchMessage& end);

  core::Event<> LeaveClicked, ViewPrizesClicked;
  core::Event<const BullseyeContinueOption&> ContinueClicked;

  void CountScore(std::shared_ptr<const MetagameAudioCollection> sounds);
  void SetInteractable(bool interactable);

 private:
  void AddOption(RectTransform& row, const BullseyeContinueOption& option);

  int32_t _finalScore = 0;
  core::Ref<Text> _scoreLabel;
  core::Ref<BullseyePrizeStrip> _goals;
  core::Ref<Group> _buttons;
};

class SuperBullseyeInGamePopupViewController final
    : public PopupViewController<SuperBullseyeInGamePopupView> {
 public:
  // Continues the run with the option's extra rounds.
  using Continue = std::function<core::Task<>(const BullseyeContinueOption& option)>;
  SuperBullseyeInGamePopupViewController(const Services& services, match::BullseyeEndMatchMessage end,
                                         std::shared_ptr<IWalletViewController> wallet, Continue goOn);

  core::Event<> Left;  // the listener gives the prize, then closes the popup

 protected:
  void Present() override;
  void Back() override;

 private:
  void OnLeave();
  bool Begin();  // called before each choice; false if the choice must be ignored
  void OnContinue(const BullseyeContinueOption& option) { TrySpendGemsAndContinue(option).Forget(); }
  core::Task<> TrySpendGemsAndContinue(BullseyeContinueOption option);
  void ViewPrizes();

  const Services _services;
  const match::BullseyeEndMatchMessage _end;
  const std::shared_ptr<IWalletViewController> _wallet;
  const Continue _continue;
  double _clicksCountFrom = 0;
  bool _isBusy = false;  // leaving, or paying to go on
};

std::shared_ptr<SuperBullseyeInGamePopupViewController> CreateSuperBullseyeInGamePopupViewController(
    const Services& services, const match::BullseyeEndMatchMessage& end,
    SuperBullseyeInGamePopupViewController::Continue goOn);

}  // namespace ui
