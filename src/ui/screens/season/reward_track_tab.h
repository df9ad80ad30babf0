#pragma once

#include "ui/screens/season/battle_pass.h"

namespace ui {

// The page with the prizes of a season.
class RewardTrackTabItemView : public RegularView {
 public:
  static RewardTrackTabItemView& Create();
};

class RewardTrackTabItemViewController final : public BattlePassTab<RewardTrackTabItemView> {
 public:
  RewardTrackTabItemViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

  LocalizedString GetName() const override;
  void UpdateCount() override;

 private:
  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
};

std::shared_ptr<RewardTrackTabItemViewController> CreateRewardTrackTab(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
