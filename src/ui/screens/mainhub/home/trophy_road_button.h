#pragma once

#include "ui/kit/press_guard.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace assets {
class CircularLoaderView;
class TrophyRoadAssetsFactory;
}  // namespace assets

namespace ui {

class Image;
class RoadProgressView;

// Leads to the trophy road. The player's picture on it leads to the profile.
class TrophyRoadButton final : public HomePart {
 public:
  TrophyRoadButton(const HubRef& hub, MainMenuView& home);
  void Present() override;

 private:
  bool IsFallback() const;  // operators have switched the road off
  void Setup();
  void SetupProfilePicture();
  core::Task<> LoadTrophyRoadBundle();
  void ToggleLoading(bool isLoading);
  void EnterTrophyRoad();
  void OpenProfile();

  const std::shared_ptr<assets::TrophyRoadAssetsFactory> _assets;
  core::Ref<RoadProgressView> _road;
  core::Ref<assets::CircularLoaderView> _circularLoaderView;
  core::Ref<Image> _newsBadge;
  bool _isLoading = false;
  const PressGuard _opening;
};

}  // namespace ui
