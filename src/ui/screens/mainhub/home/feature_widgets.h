#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/task.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/mainhub/hub_context.h"

namespace metagame {
struct LeagueRanking;
}

namespace ui {

enum class BadgeType : uint8_t { None, NotificationText, Promotion, Demotion };
struct WidgetBadge {
  BadgeType Type = BadgeType::None;
  std::string Text;
};

// A feature that has a tile on the home screen. The functions return its current state. How a state looks is
// defined in the tile's data, under the state's name.
struct FeatureWidget {
  std::string_view Name;
  bool (*ShouldShow)(const HubContext& hub);
  std::string (*StateName)(const HubContext& hub);
  LocalizedString (*Text)(const HubContext& hub);
  core::Task<> (*Open)(const HubContext& hub);
  float (*Progress)(const HubContext& hub) = nullptr;     // null: no progress bar
  WidgetBadge (*Badge)(const HubContext& hub) = nullptr;  // null: no badge
};

const FeatureWidget& FindFeatureWidget(std::string_view name);  // throws core::Argument if unknown

// Tells whether the player's current place leads to promotion or demotion.
BadgeType EvaluatePromotionAndDemotion(const metagame::LeagueRanking& ranking);

}  // namespace ui
