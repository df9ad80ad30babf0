#pragma once

#include "engine/core/behaviour.h"
#include "ui/framework/client_services.h"

namespace assets {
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

// The player's progress on the trophy road, with their picture in front.
class RoadProgressView : public core::Behaviour {
 public:
  static RoadProgressView& Create(RectTransform& place);  // fills it

  void Setup(const Services& services);  // call again when the road or its colours change
  void ShowFullBar();                    // if the progress is unknown
  void SetupPicture(const Services& services);

  Image& Ground() const { return *_ground; }
  RectTransform& Content() const { return *_content; }  // in front of the ground
  PlayerPictureView& Picture() const { return *_picture; }

 private:
  void ShowProgress(const Services& services, const metagame::TourConfig& tour);
  void ShowLook(const Services& services, const metagame::TourConfig& tour);
  void ApplyColors(const std::shared_ptr<const assets::TrophyRoadTourAssets>& colors);

  std::shared_ptr<assets::TrophyRoadAssetsFactory> _assets;
  core::Ref<Image> _ground;
  core::Ref<RectTransform> _content;
  core::Ref<PlayerPictureView> _picture;
  core::Ref<Text> _tourInfo, _trophyAmount;
  core::Ref<Bar> _progress;
  core::Connection _customization;
};

}  // namespace ui
