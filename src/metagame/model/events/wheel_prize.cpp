/*
 * Turns a wheel's prize into a reward id or a pack of rewards, and carries a spin's order as JSON
 * text in the pack type. Bags get their id from GetRewardID in both cases, so the pack and the id
 * agree on subtype and tour.
 */
#include "metagame/model/events/wheel_prize.h"

#include "engine/core/fields.h"
#include "metagame/model/rewards/reward_config.h"
#include "platform/modules/observability_tools_wrapper.h"

FIELDS(metagame::WheelPrize, {"id", &R::Id}, {"quantity", &R::Quantity}, {"category", &R::Category})
FIELDS(metagame::WheelTicketOrder, {"WheelID", &R::WheelID}, {"TicketID", &R::TicketID},
       {"LiveopsTraceID", &R::LiveopsTraceID})

namespace metagame {

std::string WheelPrize::GetRewardID() const {
  if (Category == "coins") return std::string(RewardIds::kSoftCurrencyRewardId);
  if (Category == "gems") return std::string(RewardIds::kHardCurrencyRewardId);
  // The search is case-sensitive. A bag id with either word is returned as it is; another one is
  // taken for a subtype and completed with "Tour1".
  const bool isWhole = Id.find("match") != Id.npos || Id.find("Tour") != Id.npos;
  if (Category != "bags" || isWhole) return Id;
  return BagRewardConfig::CreateBagRewardId(BagConfigType::MatchBag, "Tour1", Id);
}

PackReward WheelPrize::AsPackReward() const {
  PackReward pack;
  if (Category == "coins") {
    pack.SoftCurrency = Quantity;
  } else if (Category == "gems") {
    pack.HardCurrency = Quantity;
  } else if (Category == "bags") {
    const std::string bag = GetRewardID();
    pack.Chests[std::string(BagRewardConfig::ExtractBagSubtype(bag))] = Quantity;
    pack.ChestsTour = BagRewardConfig::ExtractBagTourId(bag);
  } else if (Category == "strings" || Category == "cards") {
    pack.Items[Id] = Quantity;
  } else if (Category == "skins") {
    pack.Skins.push_back(Id);
  } else {
    // The error is recorded rather than thrown, so the caller gets an empty pack.
    platform::ObservabilityToolsWrapper::RecordException(
        core::Argument("Invalid Wheel Prize category packing"));
  }
  return pack;
}

std::string WheelTicketOrder::ToPackType() const { return json::Write(json::From(*this)); }

std::optional<WheelTicketOrder> WheelTicketOrder::FromPackType(std::string_view packType) {
  // Sorts out plain pack types before any parsing. Text that starts with a brace but can't be read
  // gives nullopt below.
  if (!packType.starts_with('{')) return std::nullopt;
  try {
    return json::Read<WheelTicketOrder>(json::Parse(packType), json::Complete);
  } catch (const core::Error&) {
    return std::nullopt;
  }
}

}  // namespace metagame
