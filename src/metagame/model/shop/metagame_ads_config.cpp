/*
 * Keeps, for each ad placement, its rate limit and prizes, and looks them up by placement and
 * tour. UpdateConfig rebuilds the whole map from JSON, while UpdatePrizeConfig overrides the
 * prizes of one entry already in it, so overrides must be applied after UpdateConfig and are lost
 * at the next one. The getters go through Of and PrizesOf, which fall back to empty or default
 * prizes, and mostly return references into the map that the next UpdateConfig invalidates.
 */
#include "metagame/model/shop/metagame_ads_config.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "metagame/model/items/metagame_boosters_config.h"

namespace metagame {
namespace {

// Mirrors the nesting of the JSON. Just the default segment is read.
struct Segments {
  AdsPrizeSegment Default;
};
struct AdConfigObject {
  CompoundRateLimiter compoundRateLimiter;
  Segments prizeSegments;
};

}  // namespace
}  // namespace metagame

FIELDS(metagame::CompoundRateLimiter, {"limit", &R::limit}, {"namespace", &R::Namespace}, {"ttl", &R::ttl})
FIELDS(metagame::AdsPrize, {"chance", &R::chance}, {"value", &R::value}, {"limit", &R::limit})
FIELDS(metagame::FreeStringsAdsPrizeDesc, {"id", &R::Id}, {"quantity", &R::Quantity})
FIELDS(metagame::AdsPrizes::Bag, {"subType", &R::SubType}, {"quantity", &R::Quantity})
FIELDS(metagame::AdsPrizes::EndMatchResult, {"win", &R::win}, {"lose", &R::lose})
FIELDS(metagame::AdsPrizes, {"currency", &R::currency}, {"strings", &R::strings},
       {"wildcards", &R::wildcards}, {"bag", &R::bag}, {"endMatchResult", &R::endMatchResult})
FIELDS(metagame::AdsPrizeSegment, {"default", &R::Default}, {"perTour", &R::perTour})
FIELDS(metagame::Segments, {"default", &R::Default})
FIELDS(metagame::AdConfigObject, {"compoundRateLimiter", &R::compoundRateLimiter},
       {"prizeSegments", &R::prizeSegments})

namespace metagame {
namespace {

// Fails to compile, naming the placement, if the placement has no name.
template <MetagameAdPlacement placement>
constexpr std::string_view kNameOf = MetagameAdPlacementExtension::GetDescription(placement);

// Forces kNameOf to be evaluated for every value in the sequence at compile time. A placement
// missing from kNames would reach ThrowNoName, which can't run in a constant expression.
template <int32_t... placements>
constexpr bool HaveNames(std::integer_sequence<int32_t, placements...>) {
  return (!kNameOf<MetagameAdPlacement(placements)>.empty() && ...);
}
// The sequence stops just before Unknown, so Unknown needs no name, and a placement declared after
// it would escape this check.
static_assert(HaveNames(std::make_integer_sequence<int32_t, int32_t(MetagameAdPlacement::Unknown)>()));

}  // namespace

MetagameAdPlacement MetagameAdPlacementExtension::GetMetagameAdPlacement(std::string_view name) {
  for (const auto& [placement, known] : kNames)
    if (known == name) return placement;
  logging::Error("Cannot find adPlacement string {name}, unsupported value type", {name});
  return MetagameAdPlacement::Unknown;
}

void MetagameAdPlacementExtension::ThrowNoName(MetagameAdPlacement placement) {
  throw core::Argument("Cannot find adPlacement enum " + std::to_string(static_cast<int32_t>(placement)) +
                       ", unsupported value type");
}

void MetagameAdsConfig::UpdateConfig(const json::Value& data) {
  // Filled aside and moved in at the end, so if reading an entry throws, the current placements
  // stay as they were.
  decltype(_placements) placements;
  const json::Value& content = data.Contains("content") ? data["content"] : data;
  // Content that isn't an object leaves the new map empty, which clears all placements.
  if (content.IsObject())
    for (const auto& [name, placement] : content.Members()) {
      const auto known = MetagameAdPlacementExtension::GetMetagameAdPlacement(name);
      // Skipping a name that isn't known lets the rest of the document load.
      if (known == MetagameAdPlacement::Unknown) continue;
      auto config = json::Read<AdConfigObject>(placement, json::Lenient, "ads/" + name);
      placements[known] = {std::move(config.compoundRateLimiter), std::move(config.prizeSegments.Default)};
    }
  _placements = std::move(placements);
}

// Replaces the prizes alone; the placement's rate limiter stays.
void MetagameAdsConfig::UpdatePrizeConfig(const json::Value& prizeConfig, MetagameAdPlacement placement) {
  const auto found = _placements.find(placement);
  if (found != _placements.end())
    found->second.prizes = json::Read<AdsPrizeSegment>(prizeConfig, json::Lenient, "the prize of ads");
}

const MetagameAdsConfig::Placement& MetagameAdsConfig::Of(MetagameAdPlacement placement) const {
  // Static because callers get a reference, which must outlive this call.
  static const Placement none;
  const auto found = _placements.find(placement);
  return found == _placements.end() ? none : found->second;
}

// A tour's entry replaces the default as a whole; the two aren't merged. If the entry sets just
// `currency`, its bag is empty even when the default has one.
const AdsPrizes& MetagameAdsConfig::PrizesOf(MetagameAdPlacement placement, std::string_view tourId) const {
  const AdsPrizeSegment& prizes = Of(placement).prizes;
  const auto tour = prizes.perTour.find(tourId);
  return tour == prizes.perTour.end() ? prizes.Default : tour->second;
}

const CompoundRateLimiter& MetagameAdsConfig::RateLimiter(MetagameAdPlacement placement) const {
  return Of(placement).rateLimiter;
}

const AdsPrize& MetagameAdsConfig::FreeCoins() const {
  return PrizesOf(MetagameAdPlacement::FreeCoins).currency;
}
const FreeStringsAdsPrizeDesc& MetagameAdsConfig::FreeStrings() const {
  return PrizesOf(MetagameAdPlacement::FreeStrings).strings;
}

const AdsPrize& MetagameAdsConfig::GetEndMatchAdsConfig(std::string_view tourId, bool wonMatch) const {
  const auto& result = PrizesOf(MetagameAdPlacement::EndMatch, tourId).endMatchResult;
  return wonMatch ? result.win : result.lose;
}

// Returns no prize if a bag and wildcards are both configured, as it would be unclear which one players get.
WidgetFreeRewardPrizeDesc MetagameAdsConfig::GetWidgetFreeRewardPrize(std::string_view tourId) const {
  const AdsPrizes& prize = PrizesOf(MetagameAdPlacement::WidgetFreeReward, tourId);
  const WidgetFreeRewardPrizeDesc bag{WidgetFreeRewardKind::Bag, prize.bag.SubType, prize.bag.Quantity};
  const WidgetFreeRewardPrizeDesc wildcards{WidgetFreeRewardKind::Wildcards, prize.wildcards.Id,
                                            prize.wildcards.Quantity};
  // A valid id that isn't a wildcard doesn't count, so a valid bag still wins over it.
  const bool hasWildcards = wildcards.IsValid() && MetagameBoostersConfig::IsWildcard(wildcards.Id);
  // Equal flags mean both or neither. Past this line exactly one prize is valid, so the choice
  // below can't return an invalid one.
  if (hasWildcards == bag.IsValid()) return {};
  return hasWildcards ? wildcards : bag;
}

// Wildcards go by the name of the booster type that their Id maps to, whereas a bag's Id is used
// as it is.
std::string_view WidgetFreeRewardPrizeDesc::LootId(const MetagameBoostersConfig& boosters) const {
  return Kind == WidgetFreeRewardKind::Wildcards ? core::Name(boosters.GetBoosterType(Id)) : Id;
}

}  // namespace metagame
