/*
 * Turns device-ads.json into settings each time Read is called, so edits count from the next read,
 * and gives the defaults if there is no such file.
 */
#include "liveops/deviceads/fake_ads_settings.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"

FIELDS(liveops::FakeAdsSettings, {"rewarded", &R::rewarded, json::Optional},
       {"interstitial", &R::interstitial, json::Optional}, {"seconds", &R::seconds, json::Optional},
       {"logLevel", &R::logLevel, json::Optional}, {"offerwall", &R::offerwall, json::Optional},
       {"offerwallConnection", &R::offerwallConnection, json::Optional})

namespace liveops {

FakeAdsSettings FakeAdsSettings::Read() {
  const auto file = core::Folders::Data() / "device-ads.json";
  try {
    return std::filesystem::exists(file) ? json::Read<FakeAdsSettings>(json::ParseFile(file))
                                         : FakeAdsSettings();
  } catch (const core::Error& error) {
    logging::Error(error, "Ads fail until {file} can be read", {file.string()});
    // A file that exists but can't be read makes ads fail visibly instead of using the defaults;
    // seconds, logLevel and offerwallConnection still keep theirs.
    return {.rewarded = "failed", .interstitial = "failed", .offerwall = "failed"};
  }
}

}  // namespace liveops
