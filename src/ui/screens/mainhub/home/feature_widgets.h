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

// A feature as its tile on the home screen shows it: each function says how it stands now. What a state looks like
// stands in the tile's data, by the state's name.
struct FeatureWidget {
  std::string_view Name;
  bool (*ShouldShow)(const HubContext& hub);
  std::string (*StateName)(const HubContext& hub);
  LocalizedString (*Text)(const HubContext& hub);
  core::Task<> (*Open)(const HubContext& hub);
  float (*Progress)(const HubContext& hub) = nullptr;     // null: it has none
  WidgetBadge (*Badge)(const HubContext& hub) = nullptr;  // null: none
};

const FeatureWidget& FindFeatureWidget(std::string_view name);  // or core::Argument

// Whether the player's place leads him up or down.
BadgeType EvaluatePromotionAndDemotion(const metagame::LeagueRanking& ranking);

}  // namespace ui
