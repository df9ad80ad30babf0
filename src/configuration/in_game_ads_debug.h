#pragma once

#include "configuration/ads_settings.h"

namespace configuration {

struct RemoteConfiguration;

// A developer's own settings for ads on courts, which replace the operators'. They are stored on the
// developer's installation.
struct InGameAdsDebug {
  bool DebugGadsme = false;  // the library logs all that it does
  bool OverrideInGameAdsSDK = false;
  InGameAdsSdks OverrideSDK = InGameAdsSdks::None;
  std::vector<std::string> OverrideTours;  // tours with ads; empty: those of the operators

  std::string GetTours() const;  // separated by spaces
  void SetTours(std::string_view tours);

  static InGameAdsDebug Load();
  void Store() const;
  void ApplyTo(RemoteConfiguration& remote) const;
};

}  // namespace configuration
