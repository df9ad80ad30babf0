/*
 * Builds a chain of offers from JSON and tracks how far the player has come in it. The constructor
 * reads the dates and the look of the chain first, then makes one Offer for each milestone that
 * copies the chain's titles, look and end. Progress isn't stored separately: PurchaseCount derives
 * it from the milestones' own counts, and GetCurrentMilestone and SoldOut build on that, so
 * SetClaimed needs to raise just one count.
 */
#include "metagame/model/shop/rolling_offer.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"
#include "platform/modules/logger.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace {

struct RollingMilestone {
  std::string id;
  int32_t maxPurchases = 1, purchaseCount = 0;
  json::Value packInfo;
};
struct RollingChain {
  std::string id, start, end;
  json::Value metadata = json::Object();
  std::vector<RollingMilestone> milestones;
};

}  // namespace

using json::Optional;

FIELDS(RollingMilestone, {"id", &R::id, Optional}, {"maxPurchases", &R::maxPurchases, Optional},
       {"purchaseCount", &R::purchaseCount, Optional}, {"packInfo", &R::packInfo})
FIELDS(RollingChain, {"id", &R::id, Optional}, {"start", &R::start, Optional}, {"end", &R::end, Optional},
       {"metadata", &R::metadata, Optional}, {"milestones", &R::milestones, Optional})

namespace metagame {

namespace {

using platform::Logger;

constexpr std::string_view kRollingBundle = "rollingofferassetbundle.unity3d";
constexpr OfferMetadata::Defaults kRollingDefaults{.HomeTitleKey = "rolling_offer_title",
                                                   .StoreTitleKey = "rolling_offer_title"};

// Returns the default look if the asset is in another bundle, as only kRollingBundle has looks for rolling
// offers. Logs each such asset once.
Asset ThemeAssetFrom(const Asset& asset) {
  if (!asset.Empty() && asset.Bundle == kRollingBundle) return asset;
  static std::set<std::pair<std::string, std::string>> reported;
  // An empty asset gets the default look without a log entry. For others, emplace succeeds just
  // the first time that a pair of bundle and name turns up.
  if (!asset.Empty() && reported.emplace(asset.Bundle, asset.Name).second) {
    const std::string message = "Rolling offer customization is not in " + std::string(kRollingBundle) +
                                ": " + asset.Name + " - " + asset.Bundle;
    Logger::LogError(message);
    platform::ObservabilityToolsWrapper::Log(message);
  }
  return {std::string(kRollingDefaults.Bundle), ""};
}

}  // namespace

RollingOffer::RollingOffer(const json::Value& data, const foundation::IClock& clock) {
  const auto chain = json::Read<RollingChain>(data, json::Complete, "rolling offer");
  // Read once, so that both default dates below start from the same moment.
  const auto now = core::DateTime::FromUnixSeconds(clock.Now());
  Id = chain.id;
  Start = foundation::ParseStringDateWithDefault(chain.start, now).UnixSeconds();
  // The default end is a second after the default start, so a chain that uses both defaults still
  // lasts for one second instead of none.
  End = foundation::ParseStringDateWithDefault(chain.end, now + std::chrono::seconds(1)).UnixSeconds();
  Metadata = OfferMetadata::Read(chain.metadata, kRollingDefaults);
  Metadata.Customization.ContentType = OfferContentType::RollingOffer;
  // Must come before the loop, because each milestone copies the asset that results from this
  // check.
  Metadata.Customization.Asset = ThemeAssetFrom(Metadata.Customization.Asset);
  for (const RollingMilestone& milestone : chain.milestones) {
    Offer offer;
    offer.Kind = ProductKind::RollingOffer;
    offer.Id = milestone.id;
    offer.Pack = std::make_shared<PurchasePackData>(PurchasePackData::Read(milestone.packInfo));
    offer.PurchaseCount = milestone.purchaseCount;
    offer.PurchaseLimit = milestone.maxPurchases;
    offer.ExpirationTime = End;
    offer.Metadata.Name = offer.Metadata.HomeTitle = Metadata.HomeTitle;
    offer.Metadata.StoreTitle = Metadata.StoreTitle;
    offer.Metadata.TemplateId = Metadata.TemplateId;
    offer.Metadata.Priority = 1;
    offer.Metadata.Customization.Asset = Metadata.Customization.Asset;
    offer.Metadata.Customization.ContentType = OfferContentType::RollingOffer;
    offer.Metadata.Customization.LimitedOfferNoteKey.clear();
    Milestones.push_back(std::move(offer));
  }
}

// Searches from the back for the last milestone with a purchase and returns its position, counted
// from 1. Counts of 1, 0, 1, 0 give 3, since the skipped second step counts as passed. Without
// purchases the search ends at rend() and the result is 0.
int32_t RollingOffer::PurchaseCount() const {
  const auto last = std::find_if(Milestones.rbegin(), Milestones.rend(),
                                 [](const Offer& milestone) { return milestone.PurchaseCount > 0; });
  return static_cast<int32_t>(Milestones.rend() - last);
}

// The count of passed steps is also the index of the next one: after 3 steps, Milestones[3] is
// current. SoldOut keeps the index in range and covers an empty chain. The pointer is valid as
// long as Milestones isn't changed in size.
const Offer* RollingOffer::GetCurrentMilestone() const {
  return SoldOut() ? nullptr : &Milestones[static_cast<size_t>(PurchaseCount())];
}

// Checks neither the order nor the purchase limit. Claiming a later milestone moves the chain past
// all those before it.
bool RollingOffer::SetClaimed(std::string_view milestoneId) {
  const auto milestone = std::ranges::find(Milestones, milestoneId, &Offer::Id);
  if (milestone == Milestones.end()) return false;
  ++milestone->PurchaseCount;
  return true;
}

int64_t RollingOffer::RemainingTime(const foundation::IClock& clock) const {
  return std::max<int64_t>(0, End - clock.Now());
}

}  // namespace metagame
