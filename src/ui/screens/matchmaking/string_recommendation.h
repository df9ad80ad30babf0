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

// Returns the string that suits a match best, judging by both lineups' attributes; empty if there are no
// strings. Throws if a lineup lacks an attribute, or if a string has a skill that strings can't have.
std::string RecommendStringV1(std::span<const StringCandidate> strings, const ItemAttributes& opponent,
                              const ItemAttributes& player);
std::string RecommendStringV2(std::span<const StringCandidate> strings, const ItemAttributes& opponent,
                              const ItemAttributes& player, std::string_view characterId,
                              const configuration::StringRecommendationV2Config& config);

// Uses the version that operators have chosen.
std::string RecommendString(const Services& services, const ItemAttributes& opponent,
                            const ItemAttributes& player, std::string_view characterId);

}  // namespace ui
