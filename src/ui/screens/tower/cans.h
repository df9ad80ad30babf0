#pragma once

#include "engine/core/task.h"
#include "ui/screens/tower/tower_assets.h"
#include "ui/theme/widgets.h"

namespace ui {

// The floor on which the player stands: a large can, from which the cards come.
class TowerOfFortuneCanView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{360, 430};
  static TowerOfFortuneCanView& Create(theme::Parent parent);

  void Setup(const TowerOfFortuneFloorLook& look, int32_t floor);  // shows a closed can
  // Each task ends with its animation, which a higher `speed` shortens.
  core::Task<> PlayLevelChangeIn(float speed);
  core::Task<> PlayLevelChangeOut(float speed);
  core::Task<> PlayCanOpening(float speed);  // ends when the cards fly out; the lid flies on

  core::Vector3 CardSpawnPosition() const;  // in the canvases' world coordinates

 private:
  core::Ref<Image> _can, _lid;
  core::Ref<Text> _number;
  std::shared_ptr<Sprite> _open;
};

// All floors above the player's, the next one at the bottom.
class TowerOfFortuneLevelsScrollView : public core::Behaviour {
 public:
  static TowerOfFortuneLevelsScrollView& Create(theme::Parent parent);  // fills the parent

  void Setup(std::span<const metagame::TowerOfFortuneFloor> floors, int32_t currentFloor,
             const TowerOfFortuneAssetsFactory& assets);
  void PlayEntryAnimation();
  core::Task<> TransitionNextLevel(float speed);  // the next floor's can leaves, the others come down

 private:
  core::Ref<ScrollView> _scroll;
  std::vector<core::Ref<RectTransform>> _cans;  // begins with the next floor's can
};

}  // namespace ui
