#pragma once

#include "engine/core/task.h"
#include "match/model/pop_a_barrel_match_data.h"
#include "metagame/model/rewards/reward_base.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class IWalletViewController;

struct PopABarrelMatchSummary {
  metagame::RewardList Loot;
  float PenaltyPercentage = 0;  // the share that bombs take, to tell the player; 0: not shown
  int32_t EarnedXp = 0, TotalXp = 0;
  std::optional<match::GoldenClockOptions> GoldenClock;  // none: no more time can be bought
};

// Shows what the player won in a match, and what more time would cost.
class PopABarrelMatchSummaryPopup : public PopupView {
 public:
  static PopABarrelMatchSummaryPopup& Create(const Services& services, const PopABarrelMatchSummary& match);

  core::Event<> CollectClicked;
  core::Event<int32_t> ClockClicked;  // the number of extra rounds

  void SetInteractable(bool interactable);

  static std::string TimeText(float seconds);  // "1", "1:30"

 private:
  void AddLoot(const Services& services, const metagame::RewardList& loot);
  void AddPoints(int32_t earnedXp, int32_t totalXp);
  void AddClocks(const match::GoldenClockOptions& clocks);

  core::Ref<Group> _buttons;
};

// Closes once the player has bought more time. If the player collects the rewards instead, the popup covers
// the match until the match closes.
class PopABarrelMatchSummaryViewController final : public PopupViewController<PopABarrelMatchSummaryPopup> {
 public:
  // `prolong` asks the back end for a match with extra rounds.
  using Prolong = std::function<core::Task<>(int32_t extraRounds)>;
  PopABarrelMatchSummaryViewController(const Services& services, const PopABarrelMatchSummary& match,
                                       std::shared_ptr<IWalletViewController> wallet, Prolong prolong);

  // Ends once the player has collected or bought more time. Cancelled if the popup is destroyed before.
  core::Task<> Decided() const { return _decided.GetTask(); }

 protected:
  void Present() override;
  void Back() override {}  // nobody leaves by mistake

 private:
  void OnCollectClick();
  void OnClockClick(int32_t extraRounds) { BuyExtraRounds(extraRounds).Forget(); }
  core::Task<> BuyExtraRounds(int32_t extraRounds);

  const Services _services;
  const std::optional<match::GoldenClockOptions> _clocks;
  const std::shared_ptr<IWalletViewController> _wallet;
  const Prolong _prolong;
  const core::CompletionSource<> _decided;
  double _clicksCountFrom = 0;
};

std::shared_ptr<PopABarrelMatchSummaryViewController> CreatePopABarrelMatchSummaryViewController(
    const Services& services, const PopABarrelMatchSummary& match,
    PopABarrelMatchSummaryViewController::Prolong prolong);

}  // namespace ui
