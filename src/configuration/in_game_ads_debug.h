#pragma once

#include "configuration/ads_settings.h"

namespace configuration {

struct RemoteConfiguration;

// The ads on courts that a developer has in place of the operators' ones. His installation remembers them.
struct InGameAdsDebug {
  bool DebugGadsme = false;  // the library logs all that it does
  bool OverrideInGameAdsSDK = false;
  InGameAdsSdks OverrideSDK = InGameAdsSdks::None;
  std::vector<std::string> OverrideTours;  // that have them; empty: those of the operators

  std::string GetTours() const;  // with spaces between them
  void SetTours(std::string_view tours);

  static InGameAdsDebug Load();
  void Store() const;
  void ApplyTo(RemoteConfiguration& remote) const;
};

}  // namespace configuration
