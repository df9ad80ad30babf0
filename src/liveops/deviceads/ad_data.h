#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "engine/core/ordered_map.h"

namespace liveops {

// The values are the ads library's own numbers.
ENUM(AdType, int32_t, Rewarded, Interstitial, Banner)
ENUM(MediationId, int32_t, LevelPlay, Max, X3M, OrvMediation, Headless, NoMediation)
ENUM(AdStrategy, int32_t, Default, BackToBackAds, SwapAd, BannerAdjusted, DurationAdjusted)
ENUM(AdNetwork, int32_t, AdColony, ALMediation, AppLovin, AppLovinExchange, APS, BidMachine, BigoAds,
     ChartBoost, DirectDeals, DTExchange, Facebook, Fyber, Admob, HyprMX, InMobi, InMobiNative, IronSource,
     Liftoff, Mintegral, MobileFux, Moloco, Ogury, Pangle, Scalemonk, Smaao, SuperAwesome, TapJoy, Tencent,
     Un, UnityAds, Verve, Vungle, Yandex, Unknown)

using AdParameters = core::OrderedMap<std::string, std::string>;

struct AdError {
  int32_t Code = 0;
  std::string Message;
};

// An ad that was loaded, shown or counted.
struct OrvAdInfo {
  liveops::MediationId MediationId = liveops::MediationId::LevelPlay;
  double BidFloor = 0;
  std::string AdNetworkName;
  liveops::AdNetwork AdNetwork = liveops::AdNetwork::AdColony;
  double Revenue = 0;
  std::string Precision, AdUnitId;
  AdParameters InternalParams;
  liveops::AdType AdType = liveops::AdType::Rewarded;
  std::optional<liveops::AdType> ServedAdType;  // set if another type was shown instead
  std::string CreativeId;
};

// Where a banner is and how large, in points and in pixels. `Creative` is the size of its picture.
struct BannerAdSize {
  struct Dimensions {
    double Width = 0, Height = 0;
    int32_t WidthPx = 0, HeightPx = 0;
  };
  struct Place {
    double X = 0, Y = 0;
    int32_t XPx = 0, YPx = 0;
  };
  Dimensions Creative, Displayed;
  Place Offset;
};

// One moment in which an ad could be shown, and what came of it.
struct AdOpportunityData {
  liveops::MediationId MediationId = liveops::MediationId::Headless;
  double Revenue = 0;
  std::string PlacementId;
  AdType PlacementAdType = AdType::Rewarded;
  std::string OpportunityId;
  AdStrategy ImpressionStrategy = AdStrategy::Default;
  std::vector<OrvAdInfo> CachedInterstitialAdInfos, CachedRewardedAdInfos, DisplayedAdInfos;
};

// Parse the library's texts, and never fail: bad numbers become 0, ads with too few fields are left out.
std::vector<OrvAdInfo> ParseAdInfoList(std::string_view text);  // one ad per line; fields separated by "|"
AdStrategy ParseStrategy(std::string_view text);

// What the library uses to choose ads for a player.
struct OrvAdsMetadata {
  using Value = std::variant<bool, int64_t, double, std::string>;

  bool PayingUser = false;
  int32_t IapTotalSpendUSDCents = 0;
  std::string PlayerFunnelStep;
  std::optional<core::DateTime> PlayerCreationDate;
  std::string SegmentName;
  AdParameters PlayerSegment;
  core::OrderedMap<std::string, Value> CustomValues;

  // In the library's format; empty if there is nothing.
  std::string CreationDateText() const;
  std::string PlayerSegmentText() const;
  std::string CustomValuesText() const;
};

}  // namespace liveops
