#pragma once

#include "metagame/tower/tower_of_fortune.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace assets {
class SpritePromiseImageWrapper;
}

namespace ui {

// A prize of the tower: on a card, in the loot, or among the announced ones.
class TowerOfFortuneRewardView : public core::Behaviour {
 public:
  // Fills its parent, which may be of any size.
  static TowerOfFortuneRewardView& Create(theme::Parent parent);
  ~TowerOfFortuneRewardView() override;

  void Setup(const Services& services, const std::string& id, int64_t amount);  // 0: no amount is shown
  void SetupCard(const Services& services, const std::string& id,
                 int64_t amount);  // in its colours, with its name
  void Gild(bool isBest);          // for prizes of the premium entry; call after Setup

 private:
  void Show(const Services& services, const std::string& id, int64_t amount, bool isCard);

  core::Ref<Image> _ground, _picture, _strip;
  core::Ref<Text> _name, _amount;
  std::unique_ptr<assets::SpritePromiseImageWrapper> _sprite;
};

// Returns the loot in its order: gems first, coins last, and rare cards before common ones.
std::vector<std::pair<std::string, int64_t>> SortTowerRewards(
    const Services& services, const metagame::TowerOfFortunePlayerStatus::Amounts& rewards);

}  // namespace ui
