#pragma once

namespace liveops {

// What the libraries do that stand in for those of phones. In the data folder, read each time:
//
//   device-ads.json: {"rewarded": "watched", "interstitial": "shown", "seconds": 5}
struct DeviceAdsPlan {
  // Ads may also be "clicked", "closed" too early or "failed", there may be none ("nofill"), or no answer ("silent").
  std::string rewarded = "watched", interstitial = "shown";
  double seconds = 5;
  std::string logLevel = "WARNING";  // of the ads library's lines

  // The offer wall's content may also be "empty" or "failed", its connection "warned" or "failed".
  std::string offerwall = "ready", offerwallConnection = "connected";

  static DeviceAdsPlan Read();
};

}  // namespace liveops
