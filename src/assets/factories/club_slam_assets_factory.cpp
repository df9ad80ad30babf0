/*
 * Reads the slam's looks from its bundle and fills in plain ones where the bundle or a record
 * isn't there. The loaders ask for the bundle at each call and return copies, so a look read
 * before the bundle arrived stays plain until the caller asks again. GetClubColors is stricter: a
 * loaded list without a fitting entry or a default is an error.
 */
#include "assets/factories/club_slam_assets_factory.h"

#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"
#include "metagame/model/clubs/club_badge.h"

namespace assets {
// Has to be complete before FIELDS below, which takes pointers to its members.
struct ClubSlamPodiumCustomizations {
  std::vector<ClubSlamPodiumCustomization> Customizations;
  // If this is empty, a badge background that the list lacks makes GetClubColors throw.
  std::optional<ClubSlamPodiumCustomization> DefaultCustomization;
};
}  // namespace assets

FIELDS(assets::CourtTypeCustomization, {"courtTypeNameKey", &R::CourtTypeNameKey},
       {"courtDescriptionNameKey", &R::CourtDescriptionNameKey},
       {"courtAttributeNameKey", &R::CourtAttributeNameKey}, {"foreground", &R::Foreground},
       {"matchLogIcon", &R::MatchLogIcon}, {"lightColor", &R::LightColor}, {"darkColor", &R::DarkColor})
FIELDS(assets::CharacterBarAssets, {"normalSlotBorderColor", &R::NormalSlotBorderColor},
       {"selectedSlotBorderColor", &R::SelectedSlotBorderColor},
       {"selectedPowerGradient", &R::SelectedPowerGradient}, {"cooldownLightColor", &R::CooldownLightColor},
       {"cooldownDarkColor", &R::CooldownDarkColor}, {"characterCooldownAlpha", &R::CharacterCooldownAlpha})
FIELDS(assets::ClubSlamPodiumCustomization, {"key", &R::Key}, {"backgroundGradient", &R::BackgroundGradient})
FIELDS(assets::ClubSlamPodiumCustomizations, {"customizations", &R::Customizations},
       {"defaultCustomization", &R::DefaultCustomization})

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
  // Members not named here keep their initializers: Foreground is "slam_court_hard", MatchLogIcon
  // is "court", and the empty CourtAttributeNameKey leaves the flag without text.
  return {.CourtTypeNameKey = std::string(Courts::GetCourtLocalizationKey(court)),
          .LightColor = core::Color(0.3f, 0.7f, 1),
          .DarkColor = core::Color(0.05f, 0.25f, 0.65f)};
}

core::Gradient ClubSlamAssetsFactory::GetClubColors(std::string_view badge) const {
  constexpr core::Color gold[] = {{1, 0.88f, 0.48f}, {0.96f, 0.68f, 0.1f}};
  const auto bundle = AssetBundle();
  const auto looks =
      bundle ? bundle->LoadAsset<ClubSlamPodiumCustomizations>("ClubSlamPodiumCustomizations") : nullptr;
  // Gold covers a missing list only; the badge isn't even parsed then.
  if (!looks) return core::Gradient::EvenlySpaced(gold);
  const std::string key = metagame::ClubBadge(badge).background;
  // The first entry with the key wins. The default's own Key isn't compared.
  const auto found = std::ranges::find(looks->Customizations, key, &ClubSlamPodiumCustomization::Key);
  if (found != looks->Customizations.end()) return found->BackgroundGradient;
  if (looks->DefaultCustomization) return looks->DefaultCustomization->BackgroundGradient;
  throw core::Argument("Invalid club slam podium customization key " + key);
}

// Gives "court" while the court's record isn't available, through the fallback of
// GetCourtCustomizationForType.
std::string ClubSlamAssetsFactory::GetMatchLogImageFromTourId(std::string_view tourId) const {
  return GetCourtCustomizationForType(Courts::GetCourtFromTourId(tourId)).MatchLogIcon;
}

}  // namespace assets
