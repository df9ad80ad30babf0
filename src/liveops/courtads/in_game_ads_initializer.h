#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"

namespace analytics {
class RudaraAnalytics;
}
namespace assets {
class IAssetBundleLibrary;
}
namespace configuration {
struct GadsmeConfiguration;
class IRuntimeConfiguration;
}  // namespace configuration
namespace foundation {
enum class GDPRConsentStatus : int32_t;
}
namespace presentation {
class GadsmePlacement;
}

namespace liveops {

// Starts the library for ads around the court, if operators have enabled it, and reports its ads to
// analytics. The library keeps running when this object is gone.
class InGameAdsInitializer : public core::Object {
 public:
  static constexpr const char* kBoards = "courtboardsassetbundle";

  InGameAdsInitializer(std::shared_ptr<assets::IAssetBundleLibrary> bundles,
                       std::shared_ptr<analytics::RudaraAnalytics> analytics)
      : _bundles(std::move(bundles)), _analytics(std::move(analytics)) {}

  // A device with little memory has no ads on its courts until the next login.
  void InitializeInGameAds(configuration::IRuntimeConfiguration& configuration,
                           std::optional<int32_t> memoryInMegabytes);

 private:
  core::Task<> Initialize(configuration::GadsmeConfiguration settings);
  static void ApplyConsent(foundation::GDPRConsentStatus status);
  void OnContentLoaded(const presentation::GadsmePlacement& placement);
  void OnNoAd(const presentation::GadsmePlacement& placement);
  void OnImpression(const presentation::GadsmePlacement& placement);

  const std::shared_ptr<assets::IAssetBundleLibrary> _bundles;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  core::Connection _consent;
};

}  // namespace liveops
