/*
 * Finds the theme of a rolling offer in the downloaded bundle and picks the look of each step from
 * it. GetCustomizationFor builds on GetTheme, and both fall back to the default RollingOfferTheme
 * when something is missing.
 */
#include "ui/screens/offers/rolling_offer_assets.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "platform/modules/observability_tools_wrapper.h"

using json::Optional;

FIELDS(ui::RollingOfferTheme, {"Milestones", &R::Milestones, Optional},
       {"MainHubIcon", &R::MainHubIcon, Optional}, {"PopupView", &R::PopupView, Optional},
       {"HomeTitleKey", &R::HomeTitleKey, Optional}, {"StoreTitleKey", &R::StoreTitleKey, Optional})

namespace ui {

void RollingOfferAssetsFactory::ReportOnce(const std::string& message) {
  // Shared by all factories for as long as the game runs. The whole text is the key, so the same
  // fault in another theme is still logged.
  static std::set<std::string> reported;
  if (!reported.insert(message).second) return;
  logging::Error(message);
  platform::ObservabilityToolsWrapper::Log(message);
}

RollingOfferAssetsFactory::RollingOfferAssetsFactory(std::shared_ptr<assets::IAssetBundleLibrary> library)
    : RemoteBundleAssetsFactory(std::move(library), {kBundleName}) {}

RollingOfferTheme RollingOfferAssetsFactory::GetTheme(const metagame::Asset& customization) const {
  const auto bundle = AssetBundle();
  const auto theme =
      bundle && !customization.Empty() ? bundle->LoadAsset<RollingOfferTheme>(customization.Name) : nullptr;
  // A name that isn't in the bundle gives the default quietly; only an asset of the wrong type is
  // reported.
  if (!theme && bundle && bundle->ContainsAsset(customization.Name))
    ReportOnce("Rolling offer customization is not a RollingOfferTheme: " + customization.Name + " - " +
               AssetBundleName());
  // A theme without milestones is replaced as a whole, so the modulo in GetCustomizationFor never
  // divides by zero.
  return theme && !theme->Milestones.empty() ? *theme : RollingOfferTheme();
}

metagame::Asset RollingOfferAssetsFactory::GetCustomizationFor(const metagame::Asset& customization,
                                                               int32_t milestone) const {
  const std::vector<std::string> looks = GetTheme(customization).Milestones;
  // `milestone` counts from 0. With three looks, steps 0 to 3 get looks 0, 1, 2 and 0.
  const std::string& look = looks[size_t(milestone) % looks.size()];
  const auto bundle = AssetBundle();
  if (!bundle || bundle->ContainsAsset(look)) return {AssetBundleName(), look};
  ReportOnce("Rolling offer theme '" + customization.Name +
             "' milestone asset is not in the bundle: " + look);
  const std::vector<std::string> usual = RollingOfferTheme().Milestones;
  return {AssetBundleName(), usual[size_t(milestone) % usual.size()]};
}

}  // namespace ui
