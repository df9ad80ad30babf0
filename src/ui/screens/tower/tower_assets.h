#pragma once

#include "assets/factories/remote_bundle_assets_factory.h"
#include "engine/core/color.h"
#include "metagame/tower/tower_of_fortune.h"

namespace ui {

class Sprite;

// How the floors of a kind look: their can, and the backs of their cards.
struct TowerOfFortuneFloorLook {
  core::Color Lid, CanLight, CanDark, CardLight, CardDark, Ball;
  bool EnableShine = false;  // on the cards' backs

  // Cans are 290 wide, without their shadow.
  std::shared_ptr<Sprite> DrawCan(float height, bool isOpen) const;
  std::shared_ptr<Sprite> DrawLid() const;
  std::shared_ptr<Sprite> DrawBall() const;
};

// The tower's own bundle.
class TowerOfFortuneAssetsFactory final : public assets::RemoteBundleAssetsFactory {
 public:
  static constexpr const char* kTowerOfFortuneBundleName = "toweroffortuneassetbundle";
  explicit TowerOfFortuneAssetsFactory(std::shared_ptr<assets::IAssetBundleLibrary> library)
      : RemoteBundleAssetsFactory(std::move(library), {kTowerOfFortuneBundleName}) {}

  TowerOfFortuneFloorLook LoadFloorLook(metagame::TowerOfFortuneFloorKind kind) const;  // needs the bundle
};

}  // namespace ui
