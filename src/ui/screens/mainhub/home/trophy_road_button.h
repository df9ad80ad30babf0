#pragma once

#include "ui/kit/press_guard.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace assets {
class CircularLoaderView;
class TrophyRoadAssetsFactory;
struct TrophyRoadTourAssets;
}  // namespace assets

namespace metagame {
struct TourConfig;
}

namespace ui {

class Bar;
class Image;
class PlayerPictureView;
class RectTransform;
class Text;

// Where the player stands on the trophy road, with his picture before it.
class TrophyRoadButton final : public HomePart {
 public:
  TrophyRoadButton(const HubRef& hub, MainMenuView& home);
  void Present() override;

 private:
  const metagame::TourConfig& CurrentTour() const;
  void Setup();
  void UpdateProgress();
  void SetupProfilePicture();
  core::Task<> LoadTrophyRoadBundle();
  void ToggleLoading(bool isLoading);
  void ApplyCustomization();
  void ApplyColors(const std::shared_ptr<const assets::TrophyRoadTourAssets>& colors);
  void EnterTrophyRoad();
  void OpenProfile();

  const std::shared_ptr<assets::TrophyRoadAssetsFactory> _assets;
  core::Ref<RectTransform> _trophyRoadContent;  // all but the loader
  core::Ref<assets::CircularLoaderView> _circularLoaderView;
  core::Ref<Image> _ground, _newsBadge;
  core::Ref<PlayerPictureView> _picture;
  core::Ref<Text> _tourInfo, _trophyAmount;
  core::Ref<Bar> _progress;
  core::Connection _customization;
  bool _isLoading = false;
  const PressGuard _opening;
};

}  // namespace ui
