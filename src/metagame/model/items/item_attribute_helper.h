#pragma once

#include "match/model/attribute_identifier_type.h"
#include "match/model/player_item.h"

namespace match {
struct PhysicsAttributes;
struct StrokeAttributes;
}  // namespace match

namespace metagame {

class ItemConfig;
class ItemConfigCollection;
class MetagameAttributesConfig;
struct AttributeConfiguration;
struct ItemLevelResult;

// The values that players see of cards and lineups: speed, stamina, serve, volley, forehand, backhand.
namespace ItemAttributeHelper {

using match::AttributeIdentifierType;
inline constexpr std::array RelevantAttributes = {
    AttributeIdentifierType::SPEED,  AttributeIdentifierType::STAMINA,  AttributeIdentifierType::SERVE,
    AttributeIdentifierType::VOLLEY, AttributeIdentifierType::FOREHAND, AttributeIdentifierType::BACKHAND};
using Values = std::array<float, RelevantAttributes.size()>;  // whole numbers

Values GetItemAttributesValue(const ItemConfig& item, int32_t level, const MetagameAttributesConfig& config);
Values GetItemAttributesValue(const ItemLevelResult& level, const MetagameAttributesConfig& config);
// What a racket string adds to this lineup.
Values GetConsumableAttributesValue(const ItemConfig& string, const match::PhysicsAttributes& deckPhysics,
                                    const MetagameAttributesConfig& config);

// The part of the lineup's physics that comes from the string.
match::StrokeAttributes RelativeAttributes(const ItemConfig& string,
                                           const match::PhysicsAttributes& deckPhysics,
                                           AttributeIdentifierType type);

// The values of a whole lineup, whose cards were combined into `deckPhysics`.
Values GetDeckAttributesValue(const match::PhysicsAttributes& deckPhysics,
                              const MetagameAttributesConfig& config);

int32_t GetAttributeValue(match::StrokeAttributes physics, const AttributeConfiguration& configuration,
                          float increment);
double Polynomial(double x, std::span<const double> constants);

// The values of all cards of a lineup except strings.
Values GetGearValues(std::span<const match::PlayerItem> items, const ItemConfigCollection& itemConfigs,
                     const MetagameAttributesConfig& config);

// The sum of all values of a lineup. If two cards have the same type, only the first counts.
float GetDeckPower(std::span<const match::PlayerItem> items, const ItemConfigCollection& itemConfigs,
                   const MetagameAttributesConfig& config);

}  // namespace ItemAttributeHelper
}  // namespace metagame
