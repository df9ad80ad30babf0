#pragma once

#include "assets/factories/remote_bundle_assets_factory.h"
#include "engine/core/gradient.h"
#include "metagame/model/clubs/club_slam_court.h"

namespace assets {

// How courts of one type look in the clubs' slam.
struct CourtTypeCustomization {
  std::string CourtTypeNameKey, CourtDescriptionNameKey;
  std::string CourtAttributeNameKey;  // a word or two on its flag; empty: no text
  std::string Foreground = "slam_court_hard", MatchLogIcon = "court";  // pictures
  core::Color LightColor, DarkColor;                                   // colours of the court's popup
};

// The look of the bar that shows the champions who play the slam.
struct CharacterBarAssets {
  core::Color NormalSlotBorderColor = core::Color::White;
  core::Color SelectedSlotBorderColor{1, 0.79f, 0.29f};
  core::Gradient SelectedPowerGradient =  // behind the level of the champion who plays next
      core::Gradient::EvenlySpaced(
          std::array{core::Color(0.1f, 0.5f, 0.93f), core::Color(0.06f, 0.25f, 0.68f)});
  core::Color CooldownLightColor{0.35f, 0.42f, 0.56f}, CooldownDarkColor{0.21f, 0.26f, 0.37f};
  float CharacterCooldownAlpha = 0.45f;
};

// The colours that mark the player's club among others. They match the background of its badge.
struct ClubSlamPodiumCustomization {
  std::string Key;  // the badge's background; empty in the default
  core::Gradient BackgroundGradient;
};

// Loads the slam's own bundle. Assets that operators have left out get a plain look.
class ClubSlamAssetsFactory : public RemoteBundleAssetsFactory {
 public:
  static constexpr const char* kClubSlamAssetBundleName = "clubslamassetbundle";
  explicit ClubSlamAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library)
      : RemoteBundleAssetsFactory(std::move(library), {kClubSlamAssetBundleName}) {}

  CharacterBarAssets LoadCharacterBarAssets() const;
  CourtTypeCustomization GetCourtCustomizationForType(metagame::ClubSlamCourt court) const;
  // Returns the colours for the badge's background, or gold if the list of colours isn't loaded. Throws if
  // the list has neither this background nor a default.
  core::Gradient GetClubColors(std::string_view badge) const;
  // Returns the picture's name. Throws for an unknown tour.
  std::string GetMatchLogImageFromTourId(std::string_view tourId) const;
};

}  // namespace assets
