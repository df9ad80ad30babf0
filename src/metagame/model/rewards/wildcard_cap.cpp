/*
 * Reads and writes the back end's report on capped wildcards and maps its rarity numbers to
 * ItemRarity. The field tables define the JSON form for both directions. TryParse is the common
 * way in: it serves the metadata of single rewards as well as FromAnswer, which applies it to each
 * booster of an answer.
 */
#include "metagame/model/rewards/wildcard_cap.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"

using enum json::Mark;

FIELDS(metagame::WildcardCapCardConversion, {"cardId", &R::CardId, Optional}, {"qty", &R::Qty})
FIELDS(metagame::WildcardCapConversion, {"card", &R::Card, Optional},
       {"goldFallback", &R::GoldFallback, Optional})
FIELDS(metagame::WildcardCapResult, {"rarity", &R::Rarity}, {"granted", &R::Granted}, {"cap", &R::Cap},
       {"walletBefore", &R::WalletBefore}, {"walletAfter", &R::WalletAfter}, {"stored", &R::Stored},
       {"converted", &R::Converted}, {"capReached", &R::CapReached, Optional},
       {"conversion", &R::Conversion, Optional})

namespace metagame {

std::optional<WildcardCapResult> WildcardCapResultParser::TryParse(const json::Value& metadata) {
  // An absent report, or one that is no object, is skipped without a log entry. Only an object
  // that cannot be read is logged.
  const json::Value* report = metadata.Find(MetadataKey);
  if (!report || !report->IsObject()) return {};
  try {
    return json::Read<WildcardCapResult>(*report, json::Complete, MetadataKey);
  } catch (const core::Error& error) {
    logging::Error(error,
                   "WildcardCapResultParser: malformed wildcardCapResult metadata; rendering reward without "
                   "cap conversion");
    return {};
  }
}

json::Value WildcardCapResultParser::ToMetadata(const WildcardCapResult& result) {
  // A report without a conversion is written without that key, which TryParse accepts because the
  // field is optional.
  return json::Object({{std::string(MetadataKey), json::From(result, {.omitNull = true})}});
}

// Keeps the order of the answer and does not merge: two entries with the same booster id give two
// results. Entries without a text id or a readable report are left out.
WildcardCapResultParser::ByBooster WildcardCapResultParser::FromAnswer(const json::Value& answer) {
  ByBooster results;
  const json::Value& boosters = answer["boostersReward"];
  if (!boosters.IsArray()) return results;
  for (const json::Value& booster : boosters.Items())  // an unreadable entry must not cost a player the prize
    if (const json::Value& id = booster["boosterId"]; id.IsText() && !id.Text().empty())
      if (auto result = TryParse(booster["metadata"])) results.emplace_back(id.Text(), std::move(*result));
  return results;
}

// The cast relies on ItemRarity using the same numbers from 0 to 3. So 3 is cast, while 4 and -1
// become UNKNOWN.
ItemRarity WildcardCapRarity::FromServer(int32_t serverRarity) {
  return serverRarity >= 0 && serverRarity <= 3 ? static_cast<ItemRarity>(serverRarity) : ItemRarity::UNKNOWN;
}

// Must accept the same range as FromServer, so that a supported number survives the way there and
// back.
int32_t WildcardCapRarity::ToServer(ItemRarity rarity) {
  const auto number = static_cast<int32_t>(rarity);
  return number >= 0 && number <= 3 ? number : -1;
}

}  // namespace metagame
