#include "assets/factories/club_slam_assets_factory.h"

#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"

FIELDS(assets::CourtTypeCustomization, {"courtTypeNameKey", &R::CourtTypeNameKey},
       {"courtDescriptionNameKey", &R::CourtDescriptionNameKey}, {"foreground", &R::Foreground},
       {"matchLogIcon", &R::MatchLogIcon}, {"lightColor", &R::LightColor}, {"darkColor", &R::DarkColor})
FIELDS(assets::CharacterBarAssets, {"normalSlotBorderColor", &R::NormalSlotBorderColor},
       {"selectedSlotBorderColor", &R::SelectedSlotBorderColor},
       {"cooldownLightColor", &R::CooldownLightColor}, {"cooldownDarkColor", &R::CooldownDarkColor},
       {"characterCooldownAlpha", &R::CharacterCooldownAlpha})

namespace assets {

using Courts = metagame::ClubSlamCourtExtensions;

CharacterBarAssets ClubSlamAssetsFactory::LoadCharacterBarAssets() const {
  const auto bundle = AssetBundle();
  const auto found = bundle ? bundle->LoadAsset<CharacterBarAssets>("CharacterBarAssets") : nullptr;
  return found ? *found : CharacterBarAssets();
}

CourtTypeCustomization ClubSlamAssetsFactory::GetCourtCustomizationForType(
    metagame::ClubSlamCourt court) const {
  const auto bundle = AssetBundle();
  const auto found =
      bundle ? bundle->LoadAsset<CourtTypeCustomization>(Courts::GetAssetName(court)) : nullptr;
  if (found) return *found;
  return {.CourtTypeNameKey = std::string(Courts::GetCourtLocalizationKey(court)),
          .LightColor = core::Color(0.3f, 0.7f, 1),
          .DarkColor = core::Color(0.05f, 0.25f, 0.65f)};
}

std::string ClubSlamAssetsFactory::GetMatchLogImageFromTourId(std::string_view tourId) const {
  return GetCourtCustomizationForType(Courts::GetCourtFromTourId(tourId)).MatchLogIcon;
}

}  // namespace assets
