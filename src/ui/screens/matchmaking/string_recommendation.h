#pragma once

#include "configuration/card_settings.h"
#include "ui/cards/item_attribute_data.h"
#include "ui/framework/client_services.h"

namespace ui {

// A string that a player has or can buy, and what it is good for.
struct StringCandidate {
  std::string ItemId;
  ItemAttributes Skills;
};

// Which of them suits a match best, seen from what both lineups can do. Empty: none. Lineups that lack an attribute,
// and skills that no string has, are an error.
std::string RecommendStringV1(std::span<const StringCandidate> strings, const ItemAttributes& opponent,
                              const ItemAttributes& player);
std::string RecommendStringV2(std::span<const StringCandidate> strings, const ItemAttributes& opponent,
                              const ItemAttributes& player, std::string_view characterId,
                              const configuration::StringRecommendationV2Config& config);

// In the way that operators have chosen.
std::string RecommendString(const Services& services, const ItemAttributes& opponent,
                            const ItemAttributes& player, std::string_view characterId);

}  // namespace ui
