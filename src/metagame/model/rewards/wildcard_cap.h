#pragma once

#include "metagame/model/items/metagame_item_info.h"

namespace json {
class Value;
}

namespace metagame {

struct WildcardCapCardConversion {
  std::string CardId;
  int32_t Qty = 0;
};

// What wildcards above the cap became: copies of a card, or coins where no card could take them.
struct WildcardCapConversion {
  std::optional<WildcardCapCardConversion> Card;
  int32_t GoldFallback = 0;

  bool IsGoldFallback() const { return !Card && GoldFallback > 0; }
};

// The back end's report of wildcards that were granted: players may hold only so many of each rarity.
struct WildcardCapResult {
  int32_t Rarity = 0;  // as the back end numbers it: WildcardCapRarity
  int32_t Granted = 0, Cap = 0, WalletBefore = 0, WalletAfter = 0, Stored = 0, Converted = 0;
  bool CapReached = false;
  std::optional<WildcardCapConversion> Conversion;

  bool HasConversion() const { return Converted > 0 && Conversion; }
};

struct WildcardCapResultParser {
  static constexpr std::string_view MetadataKey = "wildcardCapResult";

  // From a reward's metadata. A wrong report is logged and counts as none: the reward itself is good.
  static std::optional<WildcardCapResult> TryParse(const json::Value& metadata);
  static json::Value ToMetadata(const WildcardCapResult& result);

  // By booster, from the answer to whatever brought a pack: {"boostersReward": [{"boosterId", "metadata"}]}.
  using ByBooster = std::vector<std::pair<std::string, WildcardCapResult>>;
  static ByBooster FromAnswer(const json::Value& answer);
};

// Asks a player whose wildcards reached the cap to spend some.
struct WildcardCapNudgeRequest {
  std::string BoosterId;
  int32_t Rarity = 0, Cap = 0, WalletAfter = 0;
};

struct WildcardCapRarity {
  static ItemRarity FromServer(int32_t serverRarity);
  static int32_t ToServer(ItemRarity rarity);  // -1 for UNKNOWN
  static bool IsSupportedByNudge(ItemRarity rarity) { return ToServer(rarity) >= 0; }
  static bool IsSpentOnCharacter(ItemRarity rarity) { return rarity == ItemRarity::UNIQUE; }
};

}  // namespace metagame
