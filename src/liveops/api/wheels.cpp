/*
 * Turns the JSON of a wheel group into the metadata declared in the header. The JSON is first read
 * into plain answer structs, in which types are still texts and a wheel's price may be absent.
 * ToWedge and ReadGroupedWheel then turn the texts into enum values and move the rest across. The
 * constructor at the end picks out the free and the premium wheel and lets both point to one
 * shared group.
 */
#include "liveops/api/wheels.h"

#include "engine/core/fields.h"

namespace liveops {
namespace {

// The type starts out as cash. Two spellings of the price key fill the same field.
struct PriceAnswer {
  std::string type = "CURRENCY_TYPE_CASH", sku;
  double price = 0, multiplier = 1;
};
struct WedgeAnswer {
  std::string type;
  int32_t weight = 0;
  RewardMetadata reward;
};
struct WheelAnswer {
  std::string id, type;
  std::vector<WedgeAnswer> wedges;
  std::vector<std::string> tickets;
  std::optional<PriceAnswer> price;
};
struct TriggerAnswer {
  std::vector<std::string> events;
};
struct GroupAnswer : WheelGroup {
  TriggerAnswer trigger;
  std::vector<WheelAnswer> wheels;
};

}  // namespace
}  // namespace liveops
FIELDS(liveops::PriceAnswer, {"type", &R::type}, {"sku", &R::sku}, {"price_point", &R::price},
       {"PricePoint", &R::price}, {"multiplier", &R::multiplier})
FIELDS(liveops::WedgeAnswer, {"type", &R::type}, {"weight", &R::weight}, {"reward", &R::reward})
FIELDS(liveops::WheelAnswer, {"id", &R::id}, {"type", &R::type}, {"wedges", &R::wedges},
       {"tickets", &R::tickets}, {"price", &R::price})
FIELDS(liveops::TriggerAnswer, {"trigger_events", &R::events})
FIELDS(liveops::GroupAnswer, {"id", &R::Id}, {"description", &R::Description}, {"game_id", &R::GameId},
       {"name", &R::Name}, {"segment_id", &R::SegmentId}, {"manual", &R::IsPassive},
       {"free_ticket_reset_time", &R::FreeTicketResetTime}, {"metadata", &R::Metadata},
       {"trigger", &R::trigger}, {"wheels", &R::wheels})

namespace liveops {

// Returns the value that a text names: "WEDGE_TYPE_SPECIAL" is Special. Unknown texts are Unspecified.
template <class T>
static T TypeOf(std::string_view prefix, std::string_view text) {
  // Three tries suffice only while the values to be found are 0 to 2: Cash is 2 in CurrencyType,
  // so "CURRENCY_TYPE_CASH" is found, but a value added after it wouldn't be.
  for (const T type : {T(0), T(1), T(2)}) {
    std::string name(core::Name(type));
    std::ranges::transform(name, name.begin(), [](char c) { return char(std::toupper(c)); });
    if (text.starts_with(prefix) && text.substr(prefix.size()) == name) return type;
  }
  return T::Unspecified;
}

static WedgeMetadata ToWedge(WedgeAnswer answer) {
  return {TypeOf<WedgeType>("WEDGE_TYPE_", answer.type), answer.weight, std::move(answer.reward)};
}

WedgeMetadata ReadWedge(const json::Value& wedge) { return ToWedge(json::Read<WedgeAnswer>(wedge)); }

std::shared_ptr<GroupedWheelMetadata> ReadGroupedWheel(const json::Value& group) {
  auto answer = json::Read<GroupAnswer>(group, json::Lenient, "wheels");
  // Must come before the answer is handed on: only its WheelGroup part goes into the metadata, and
  // the events were read into a member outside that part.
  answer.TriggerEvents = std::move(answer.trigger.events);
  std::vector<WheelMetadata> wheels;
  for (WheelAnswer& from : answer.wheels) {
    WheelMetadata& wheel = wheels.emplace_back();
    wheel.Id = std::move(from.id);
    wheel.Type = TypeOf<WheelCategory>("WHEEL_TYPE_", from.type);
    for (WedgeAnswer& wedge : from.wedges) wheel.Wedges.push_back(ToWedge(std::move(wedge)));
    wheel.Tickets = std::move(from.tickets);
    if (from.price)
      wheel.Monetization = {TypeOf<CurrencyType>("CURRENCY_TYPE_", from.price->type), from.price->sku,
                            from.price->price, from.price->multiplier};
  }
  return std::make_shared<GroupedWheelMetadata>(std::move(answer), std::move(wheels));
}

GroupedWheelMetadata::GroupedWheelMetadata(WheelGroup group, std::vector<WheelMetadata> wheels)
    : Group(std::make_shared<WheelGroup>(std::move(group))) {
  for (WheelMetadata& wheel : wheels) {
    // Wheels of unspecified type are dropped. If two have the same type, the later one replaces
    // the earlier.
    if (!wheel.IsFree() && !wheel.IsPremium()) continue;
    auto& place = wheel.IsFree() ? FreeWheel : PremiumWheel;
    wheel.Group = Group;
    place = std::make_shared<WheelMetadata>(std::move(wheel));
  }
}

}  // namespace liveops
