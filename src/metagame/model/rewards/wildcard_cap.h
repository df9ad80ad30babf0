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

// What wildcards above the cap became: copies of a card, or coins if no card could take them.
struct WildcardCapConversion {
  std::optional<WildcardCapCardConversion> Card;
  int32_t GoldFallback = 0;

  bool IsGoldFallback() const { return !Card && GoldFallback > 0; }
};

// The back end's report on granted wildcards. Players can only hold a limited number of each rarity.
struct WildcardCapResult {
  int32_t Rarity = 0;  // the back end's number; see WildcardCapRarity
  int32_t Granted = 0, Cap = 0, WalletBefore = 0, WalletAfter = 0, Stored = 0, Converted = 0;
  bool CapReached = false;
  std::optional<WildcardCapConversion> Conversion;

  bool HasConversion() const { return Converted > 0 && Conversion; }
};

struct WildcardCapResultParser {
  static constexpr std::string_view MetadataKey = "wildcardCapResult";

  // Reads the report from a reward's metadata. A faulty report is logged and ignored, as the reward itself is
  // valid.
  static std::optional<WildcardCapResult> TryParse(const json::Value& metadata);
  static json::Value ToMetadata(const WildcardCapResult& result);

  // Reads the reports from an answer that brings a pack, by booster id: {"boostersReward": [{"boosterId",
  // "metadata"}]}.
  using ByBooster = std::vector<std::pair<std::string, WildcardCapResult>>;
  static ByBooster FromAnswer(const json::Value& answer);
};

// Asks a player whose wildcards have reached the cap to spend some.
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
