#pragma once

#include "assets/factories/remote_bundle_assets_factory.h"
#include "engine/core/gradient.h"
#include "metagame/model/clubs/club_slam_court.h"

namespace assets {

// How courts of one kind show in the clubs' slam.
struct CourtTypeCustomization {
  std::string CourtTypeNameKey, CourtDescriptionNameKey;
  std::string CourtAttributeNameKey;  // in a word or two, on its flag; empty: nothing stands there
  std::string Foreground = "slam_court_hard", MatchLogIcon = "court";  // pictures
  core::Color LightColor, DarkColor;                                   // of its popup
};

// How champions who play the slam stand in their bar.
struct CharacterBarAssets {
  core::Color NormalSlotBorderColor = core::Color::White;
  core::Color SelectedSlotBorderColor{1, 0.79f, 0.29f};
  core::Color CooldownLightColor{0.35f, 0.42f, 0.56f}, CooldownDarkColor{0.21f, 0.26f, 0.37f};
  float CharacterCooldownAlpha = 0.45f;
};

// In which the player's club stands out among others: the colours that go with its badge's background.
struct ClubSlamPodiumCustomization {
  std::string Key;  // the background; empty for all others
  core::Gradient BackgroundGradient;
};

// The slam's own bundle. What operators left out of it looks plain.
class ClubSlamAssetsFactory : public RemoteBundleAssetsFactory {
 public:
  static constexpr const char* kClubSlamAssetBundleName = "clubslamassetbundle";
  explicit ClubSlamAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library)
      : RemoteBundleAssetsFactory(std::move(library), {kClubSlamAssetBundleName}) {}

  CharacterBarAssets LoadCharacterBarAssets() const;
  CourtTypeCustomization GetCourtCustomizationForType(metagame::ClubSlamCourt court) const;
  // Gold without the record. An error if that has colours neither for this background nor for all others.
  core::Gradient GetClubColors(std::string_view badge) const;
  // The picture's name. An error for any other tour.
  std::string GetMatchLogImageFromTourId(std::string_view tourId) const;
};

}  // namespace assets
