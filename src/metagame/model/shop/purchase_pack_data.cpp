/*
 * Reads packs from JSON, with errors that name the pack, and counts down the time of a recommended
 * gem pack.
 */
#include "metagame/model/shop/purchase_pack_data.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"

using enum json::Mark;

FIELDS(metagame::PurchasePackData, {"packId", &R::Id, Optional}, {"name", &R::NameKey, Optional},
       {"minTour", &R::MinTour, Optional}, {"buyInfo", &R::BuyInfo}, {"reward", &R::Reward},
       {"metadata", &R::Metadata, Optional})

namespace metagame {

PurchasePackData PurchasePackData::Read(const json::Value& data) {
  const std::string name = "pack " + json::ToText(data["packId"]);
  // Checked before the general read so that the error names both pack and member. A member that is
  // no object fails here too.
  for (const char* part : {"buyInfo", "reward"})
    if (!data[part].IsObject()) throw core::Format(name + ": no member " + part);
  return json::Read<PurchasePackData>(data, json::Complete, name);
}

GemUpsellData::GemUpsellData(std::shared_ptr<const PurchasePackData> pack, std::string_view endTime)
    : Pack(std::move(pack)), ValidUntil(foundation::SecondsSinceStringDate(endTime)) {}

int64_t GemUpsellData::TimeLeft(const foundation::IClock& clock) const {
  // With ValidUntil at 100 and the clock at 130 this gives 0, not -30.
  return std::max<int64_t>(0, ValidUntil - clock.Now());
}

}  // namespace metagame
