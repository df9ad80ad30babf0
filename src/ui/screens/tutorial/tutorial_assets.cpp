#include "ui/screens/tutorial/tutorial_assets.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "metagame/model/metagame_config_collection.h"

FIELDS(ui::TutorialAssets, {"characterAvatar", &R::CharacterAvatar},
       {"characterFullbody", &R::CharacterFullbody}, {"characterId", &R::CharacterId},
       {"characterNameKey", &R::CharacterNameKey}, {"characterDetailsAdjustment", &R::Adjustment},
       {"isLegend", &R::IsLegend}, {"signature", &R::Signature}, {"backgroundImage", &R::BackgroundImage},
       {"tutorialDialogTours", &R::TutorialDialogTours})

namespace ui {

std::shared_ptr<const TutorialAssets> GetTutorialAssets(const Services& services) {
  assets::IAssetBundleLibrary& library = *services->AssetBundleLibrary;
  const auto& settings = services->Configuration->RemoteConfiguration().TutorialConfiguration;
  std::shared_ptr<const TutorialAssets> coach;
  if (settings.EnableCustomization)
    if (const auto bundle = library.GetLoadedAssetBundleWrapper(settings.CustomizationBundleName))
      coach = bundle->LoadAsset<TutorialAssets>(settings.CustomizationAssetName);
  if (!coach) coach = library.BundleViewObjects()->LoadAsset<TutorialAssets>("DefaultCoachTutorialAssets");
  return coach ? coach : std::make_shared<const TutorialAssets>();
}

assets::Look LookOf(const Services& services, const TutorialAssets& coach) {
  if (const assets::Look* own = assets::Look::Find(coach.CharacterFullbody)) return *own;
  return services->ItemAssets->GetLook(std::array{coach.CharacterId}, "");
}

match::PlayerGameplayProfile ProfileOf(const Services& services, const TutorialAssets& coach) {
  match::PlayerGameplayProfile profile;
  const auto champions = services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER);
  if (assets::Look::Find(coach.CharacterFullbody))
    profile.EquippedSkin = coach.CharacterFullbody;
  else if (std::ranges::find(champions, coach.CharacterId, &metagame::ItemConfig::Id) != champions.end())
    profile.EquippedItems.push_back({.Id = coach.CharacterId});
  else
    profile.EquippedSkin = "Coach";
  return profile;
}

}  // namespace ui
