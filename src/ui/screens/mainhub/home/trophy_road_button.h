#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace assets {
class TrophyRoadAssetsFactory;
}

namespace ui {

class Bar;
class Image;
class Text;

// Where the player stands on the trophy road, with his picture before it.
class TrophyRoadButton final : public HomePart {
 public:
  TrophyRoadButton(const HubRef& hub, MainMenuView& home);
  void Present() override;

 private:
  void Setup();
  void UpdateProgress();
  core::Task<> LoadTrophyRoadBundle();
  void ApplyColors();
  void EnterTrophyRoad();

  const std::shared_ptr<assets::TrophyRoadAssetsFactory> _assets;
  core::Ref<Image> _ground, _picture, _newsBadge;
  core::Ref<Text> _tourInfo, _trophyAmount;
  core::Ref<Bar> _progress;
};

}  // namespace ui
