#pragma once

#include "metagame/tower/tower_of_fortune.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class RewardsScroller;

// What the player has won in this run.
class TowerOfFortuneLootBoxView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{719, 480};
  static TowerOfFortuneLootBoxView& Create(theme::Parent parent);

  void SetupPremiumLayout();
  void UpdateFromProvider(const Services& services,
                          const metagame::TowerOfFortunePlayerStatus::Amounts& accumulatedRewards);
  void AnimateShine();
  void AnimateRewardBounce(const metagame::TowerOfFortuneReward& reward);  // scrolls to the reward, and back

 private:
  core::Ref<Image> _panel, _shine;
  core::Ref<Text> _title, _itemsCount, _empty;
  core::Ref<RewardsScroller> _scroller;
  std::vector<std::string> _rewards;  // ids, in the order shown
};

}  // namespace ui
