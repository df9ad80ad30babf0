#include "ui/screens/offers/rolling_offer_assets.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"

using json::Optional;

FIELDS(ui::RollingOfferTheme, {"Milestones", &R::Milestones, Optional},
       {"MainHubIcon", &R::MainHubIcon, Optional}, {"HomeTitleKey", &R::HomeTitleKey, Optional},
       {"StoreTitleKey", &R::StoreTitleKey, Optional})

namespace ui {

RollingOfferAssetsFactory::RollingOfferAssetsFactory(std::shared_ptr<assets::IAssetBundleLibrary> library)
    : RemoteBundleAssetsFactory(std::move(library), {kBundleName}) {}

RollingOfferTheme RollingOfferAssetsFactory::GetTheme(const metagame::Asset& customization) const {
  const auto bundle = AssetBundle();
  const auto theme =
      bundle && !customization.Empty() ? bundle->LoadAsset<RollingOfferTheme>(customization.Name) : nullptr;
  return theme && !theme->Milestones.empty() ? *theme : RollingOfferTheme();
}

metagame::Asset RollingOfferAssetsFactory::GetCustomizationFor(const metagame::Asset& customization,
                                                               int32_t milestone) const {
  const std::vector<std::string> looks = GetTheme(customization).Milestones;
  return {AssetBundleName(), looks[size_t(milestone) % looks.size()]};
}

}  // namespace ui
