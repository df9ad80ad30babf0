#include "liveops/deviceads/local_ads.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "foundation/values/generators.h"
#include "liveops/device_cover.h"

namespace liveops {
namespace {

struct Plan {
  std::string rewarded = "watched", interstitial = "shown";
  double seconds = 5;
};

}  // namespace
}  // namespace liveops

FIELDS(liveops::Plan, {"rewarded", &R::rewarded, json::Optional},
       {"interstitial", &R::interstitial, json::Optional}, {"seconds", &R::seconds, json::Optional})

namespace liveops {

static Plan ReadPlan() {
  const auto file = core::Folders::Data() / "device-ads.json";
  try {
    return std::filesystem::exists(file) ? json::Read<Plan>(json::ParseFile(file)) : Plan();
  } catch (const core::Error& error) {
    logging::Error(error, "Ads fail until {file} can be read", {file.string()});
    return {.rewarded = "failed", .interstitial = "failed"};
  }
}

void LocalAds::Initialize(const std::string&, const std::string&, const std::string& playerId,
                          std::function<void()> onComplete) {
  UpdatePlayerId(playerId);
  _thread.Run(std::move(onComplete));
}

void LocalAds::SetConfigParams(const Parameters& parameters) {
  for (const auto& [name, value] : parameters) _knows[name] = value;
}

std::string LocalAds::CreateAdOpportunity(AdType, const std::string&) {
  return foundation::GuidGenerator().GenerateId();
}

void LocalAds::LogOpportunityFailed(const std::string& opportunityId, AdType, const std::string& placementId,
                                    const std::string& reason) {
  logging::Information("No ad for {placement} ({opportunity}): {reason}",
                       {placementId, opportunityId, reason});
}

bool LocalAds::CheckRewardedAdFill(const std::string&) { return ReadPlan().rewarded != "nofill"; }

void LocalAds::Show(AdType type, const std::string& placementId, const std::string& opportunityId,
                    AdCallbacks callbacks) {
  const Plan plan = ReadPlan();
  const bool isRewarded = type == AdType::Rewarded;
  const std::string outcome = isRewarded ? plan.rewarded : plan.interstitial;
  logging::Information("An ad for {placement} ({opportunity}) will be {outcome}; the player: {player}",
                       {placementId, opportunityId, outcome, json::Write(json::From(_knows))});
  if (outcome == "silent") return;
  const bool isWhole = outcome == (isRewarded ? "watched" : "shown");
  if (!isWhole && outcome != "closed")
    return _thread.Run([callbacks, outcome] {
      callbacks.Displayed(AdError{outcome == "nofill" ? 204 : 500, outcome});
      callbacks.Closed();
    });
  if (isRewarded || isWhole) _thread.Run([callbacks] { callbacks.Displayed(std::nullopt); });
  DeviceCover::Show(isWhole ? plan.seconds : plan.seconds / 2, [this, callbacks, isWhole] {
    _thread.Run([callbacks, isWhole] {
      if (isWhole) callbacks.Rewarded();
      callbacks.Closed();
    });
  });
}

}  // namespace liveops
