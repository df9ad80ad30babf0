#pragma once

namespace liveops {

// Controls LocalAds and Tapjoy, which replace libraries that only phones have. Read each time from a file in
// the data folder:
//
//   device-ads.json: {"rewarded": "watched", "interstitial": "shown", "seconds": 5}
struct FakeAdsSettings {
  // Ads may also be "clicked", "closed" too early, "failed", "nofill" (no ads) or "silent" (no answer).
  std::string rewarded = "watched", interstitial = "shown";
  double seconds = 5;
  std::string logLevel = "WARNING";  // of the ads library's lines

  // The offer wall's content may also be "empty" or "failed", its connection "warned" or "failed".
  std::string offerwall = "ready", offerwallConnection = "connected";

  static FakeAdsSettings Read();
};

}  // namespace liveops
