#include "metagame/shop/rolling_offer.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"
#include "net/metagame/request_options.h"
#include "platform/modules/logger.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace {

struct Milestone {
  std::string id;
  int32_t maxPurchases = 1, purchaseCount = 0;
  json::Value packInfo;
};
struct Chain {
  std::string id, start, end;
  json::Value metadata = json::Object();
  std::vector<Milestone> milestones;
};

}  // namespace

using json::Optional;

FIELDS(Milestone, {"id", &R::id, Optional}, {"maxPurchases", &R::maxPurchases, Optional},
       {"purchaseCount", &R::purchaseCount, Optional}, {"packInfo", &R::packInfo})
FIELDS(Chain, {"id", &R::id, Optional}, {"start", &R::start, Optional}, {"end", &R::end, Optional},
       {"metadata", &R::metadata, Optional}, {"milestones", &R::milestones, Optional})

namespace metagame {

namespace {

using platform::Logger;

constexpr std::string_view Bundle = "rollingofferassetbundle.unity3d";
constexpr OfferMetadata::Defaults Defaults{.HomeTitleKey = "rolling_offer_title",
                                           .StoreTitleKey = "rolling_offer_title"};

// Looks of other bundles aren't made for these offers. Each one is reported once.
Asset ThemeAssetFrom(const Asset& asset) {
  if (!asset.Empty() && asset.Bundle == Bundle) return asset;
  static std::set<std::pair<std::string, std::string>> reported;
  if (!asset.Empty() && reported.emplace(asset.Bundle, asset.Name).second) {
    const std::string message = "Rolling offer customization is not in " + std::string(Bundle) + ": " +
                                asset.Name + " - " + asset.Bundle;
    Logger::LogError(message);
    platform::ObservabilityToolsWrapper::Log(message);
  }
  return {std::string(Defaults.Bundle), ""};
}

std::string EventID(const std::string& offerId) { return "rolling_offer-" + offerId; }

}  // namespace

RollingOffer::RollingOffer(const json::Value& data, const foundation::IClock& clock) {
  const Chain chain = json::Read<Chain>(data, json::Complete, "rolling offer");
  const auto now = core::DateTime::FromUnixSeconds(clock.Now());
  Id = chain.id;
  Start = foundation::ParseStringDateWithDefault(chain.start, now).UnixSeconds();
  End = foundation::ParseStringDateWithDefault(chain.end, now + std::chrono::seconds(1)).UnixSeconds();
  Metadata = OfferMetadata::Read(chain.metadata, Defaults);
  Metadata.Customization.ContentType = OfferContentType::RollingOffer;
  Metadata.Customization.Asset = ThemeAssetFrom(Metadata.Customization.Asset);
  for (const Milestone& milestone : chain.milestones) {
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

int32_t RollingOffer::PurchaseCount() const {
  const auto last = std::find_if(Milestones.rbegin(), Milestones.rend(),
                                 [](const Offer& milestone) { return milestone.PurchaseCount > 0; });
  return static_cast<int32_t>(Milestones.rend() - last);
}

const Offer* RollingOffer::GetCurrentMilestone() const {
  const auto current = std::ranges::find_if(Milestones, [](const Offer& offer) { return !offer.SoldOut(); });
  return current == Milestones.end() ? nullptr : &*current;
}

bool RollingOffer::SetClaimed(std::string_view milestoneId) {
  const auto milestone = std::ranges::find(Milestones, milestoneId, &Offer::Id);
  if (milestone == Milestones.end()) return false;
  ++milestone->PurchaseCount;
  return true;
}

int64_t RollingOffer::RemainingTime(const foundation::IClock& clock) const {
  return std::max<int64_t>(0, End - clock.Now());
}

void MetagameRollingOfferCache::UpdateCache(const json::Value& data) {
  _offers.clear();
  if (data.IsNull()) return;
  const json::Value offers = data["offers"].IsArray() ? data["offers"] : json::Array({data});
  for (const json::Value& offer : offers.Items()) try {
      if (offer.IsObject()) _offers.push_back(std::make_shared<RollingOffer>(offer, *_checks.clock));
    } catch (const core::Error& error) {
      Logger::LogError(error, "Skipping a rolling offer (id={0})", {json::ToText(offer["id"])});
    }
}

std::vector<std::shared_ptr<RollingOffer>> MetagameRollingOfferCache::GetPrioritizedOffersByHook(
    HookType hook) const {
  std::vector<std::shared_ptr<RollingOffer>> shown;
  std::ranges::copy_if(_offers, std::back_inserter(shown), [&](const auto& offer) {
    return offer->Metadata.HasHook(hook) && offer->RemainingTime(*_checks.clock) > 0 && !offer->SoldOut() &&
           std::ranges::all_of(offer->Milestones, [&](const Offer& milestone) {
             return _checks.HasAvailableRewardItems(milestone.Reward());
           });
  });
  std::ranges::stable_sort(shown, std::greater(), [](const auto& offer) { return offer->Metadata.Priority; });
  return shown;
}

bool MetagameRollingOfferCache::HasSeen(const std::string& offerId) const {
  return !offerId.empty() && _seen->HasSeen(EventID(offerId));
}

void MetagameRollingOfferCache::MarkSeen(const std::string& offerId, bool seen) {
  if (!offerId.empty()) _seen->MarkSeen(EventID(offerId), seen);
}

core::Task<json::Value> MetagameRollingOfferClient::Fetch() {
  json::Value wish = json::Object();
  if (!_player->AccessToken().empty()) wish.Set("accessToken", _player->AccessToken());
  return _queue->RequestAsync("metagame.rollingOfferHandler.fetchRollingOffers", wish);
}

core::Task<std::string> MetagameRollingOfferClient::Purchase(const std::string& rollingOfferId,
                                                             const std::string& milestoneId) {
  json::Value wish = json::Object();
  if (!_player->AccessToken().empty())
    wish = json::Object({{"AccessToken", _player->AccessToken()},
                         {"RollingOfferID", rollingOfferId},
                         {"milestoneID", milestoneId}});
  // Whatever goes wrong, whoever asked loads the chain anew.
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.rollingOfferHandler.purchaseRollingOffer", wish, net::kMayFail),
      [](const json::Value& answer) { return json::ToText(answer["unlocked_milestone_id"]); });
}

}  // namespace metagame
