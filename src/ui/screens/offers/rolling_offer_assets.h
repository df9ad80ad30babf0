#pragma once

#include "assets/factories/remote_bundle_assets_factory.h"
#include "metagame/model/asset.h"

namespace ui {

// The look and the titles of a rolling offer, whose metadata refers to this record by name.
struct RollingOfferTheme {
  // Names of OfferAssets in the same bundle, one for each step. After the last one, they start again.
  std::vector<std::string> Milestones{"RollingOfferBlueMilestone", "RollingOfferGreenMilestone",
                                      "RollingOfferPurpleMilestone"};
  std::string MainHubIcon = "gift";
  std::string PopupView;  // a popup in rolling_offer_popup.cpp; unknown names give the usual one
  std::string HomeTitleKey, StoreTitleKey;  // empty: the offer's own titles
};

// The looks of rolling offers. They must be downloaded first.
class RollingOfferAssetsFactory : public assets::RemoteBundleAssetsFactory {
 public:
  static constexpr const char* kBundleName = "rollingofferassetbundle";
  explicit RollingOfferAssetsFactory(std::shared_ptr<assets::IAssetBundleLibrary> library);

  // Returns the usual theme if there is none with that name.
  RollingOfferTheme GetTheme(const metagame::Asset& customization) const;
  // Returns the look of a step. If that is missing, returns the usual look for this place in the chain.
  metagame::Asset GetCustomizationFor(const metagame::Asset& customization, int32_t milestone) const;
  // Logs a fault in a theme only once, because screens ask for the looks again and again.
  static void ReportOnce(const std::string& message);
};

}  // namespace ui
