#pragma once

#include "assets/factories/remote_bundle_assets_factory.h"
#include "metagame/model/asset.h"

namespace ui {

// How a rolling offer looks and is called. Operators name such a record in its metadata.
struct RollingOfferTheme {
  // OfferAssets of the same bundle, for one step after the other and then anew.
  std::vector<std::string> Milestones{"RollingOfferBlueMilestone", "RollingOfferGreenMilestone",
                                      "RollingOfferPurpleMilestone"};
  std::string MainHubIcon = "gift";
  std::string PopupView;                    // one of rolling_offer_popup.cpp's; unknown: the usual one
  std::string HomeTitleKey, StoreTitleKey;  // empty: the offer's own
};

// The looks of rolling offers, which come as a download.
class RollingOfferAssetsFactory : public assets::RemoteBundleAssetsFactory {
 public:
  static constexpr const char* kBundleName = "rollingofferassetbundle";
  explicit RollingOfferAssetsFactory(std::shared_ptr<assets::IAssetBundleLibrary> library);

  // The usual one where there is none of that name.
  RollingOfferTheme GetTheme(const metagame::Asset& customization) const;
  // Of a step whose look is missing: the usual one of its place.
  metagame::Asset GetCustomizationFor(const metagame::Asset& customization, int32_t milestone) const;
  // What is wrong in a theme. Whoever shows a chain asks for its looks, again and again.
  static void ReportOnce(const std::string& message);
};

}  // namespace ui
