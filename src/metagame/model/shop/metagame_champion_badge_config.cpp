/*
 * Loads champion badges by group, tour and level, and answers which of them apply to this player.
 * UpdateConfig checks the document and converts it to the public structs, while the switch, the
 * player's group and the refuse limits are read from the runtime configuration at each call. A
 * change of group therefore takes effect without loading the badges again.
 */
#include "metagame/model/shop/metagame_champion_badge_config.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "metagame/model/shop/buy_info.h"

namespace metagame {
namespace {

struct Badge {
  int32_t hardCurrencyPerPoint = 0, level = 0, maxHardCurrency = 0, minHardCurrency = 0;
  BuyInfo buyInfo;
};
struct Badges {
  core::OrderedMap<std::string, core::OrderedMap<std::string, std::vector<Badge>>> championBadges;
  int32_t minWinCountOnboarding = 0;
  core::TimeSpan timeToExpire{};
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::Badge, {"hardCurrencyPerPoint", &R::hardCurrencyPerPoint}, {"level", &R::level},
       {"maxHardCurrency", &R::maxHardCurrency}, {"minHardCurrency", &R::minHardCurrency},
       {"buyInfo", &R::buyInfo, Optional})
FIELDS(metagame::Badges, {"championBadges", &R::championBadges},
       {"minWinCountOnboarding", &R::minWinCountOnboarding, Optional}, {"timeToExpire", &R::timeToExpire})

namespace metagame {

void MetagameChampionBadgeConfig::UpdateConfig(const json::Value& data) {
  if (data["content"].IsNull()) return;
  const auto document = json::Read<Badges>(data["content"], json::Complete, "champion_badge");
  core::OrderedMap<std::string, Tours> groups;
  // A group without tours gets no entry in `groups`, so its players fall back to "default".
  for (const auto& [group, tours] : document.championBadges)
    for (const auto& [tour, badges] : tours) {
      std::vector<ChampionBadge>& levels = groups[group][tour].Badges;
      for (const Badge& badge : badges) {
        // GetChampionBadgeForLevel uses the level's distance from the first as an index, which
        // needs levels without gaps or repeats. Levels 3, 4, 5 pass, and a request for 9 is capped
        // to 5 and finds index 2; 3, 5 or 3, 3 are rejected. The first level may be any number.
        if (!levels.empty() && badge.level != levels.back().Level + 1)
          throw core::Format("champion_badge/championBadges/" + group + "/" + tour +
                             ": levels must follow each other");
        levels.push_back({badge.hardCurrencyPerPoint, badge.level, badge.maxHardCurrency,
                          badge.minHardCurrency, badge.buyInfo.Sku});
      }
      // MinLevel and MaxLevel read the first and last badge, so an empty list must not get
      // through.
      if (levels.empty())
        throw core::Format("champion_badge/championBadges/" + group + "/" + tour + ": no badges");
    }
  // Assigned after all checks, so a rejected document leaves the previous badges in place.
  TourChampionBadgesPerGroup = std::move(groups);
  MinWinCountOnboarding = document.minWinCountOnboarding;
  ExpireTime = document.timeToExpire;
}

bool MetagameChampionBadgeConfig::Enabled() const {
  return _configuration->RemoteConfiguration().ChampionBadge.Enabled;
}
const std::string& MetagameChampionBadgeConfig::Group() const {
  return _configuration->RemoteConfiguration().ChampionBadge.Group;
}

const MetagameChampionBadgeConfig::Tours& MetagameChampionBadgeConfig::ChampionBadgesPerTour() const {
  // Returned by reference when neither the group nor "default" exists, so it has to outlive the
  // call.
  static const Tours none;
  auto group = TourChampionBadgesPerGroup.find(Group());
  if (group == TourChampionBadgesPerGroup.end()) group = TourChampionBadgesPerGroup.find("default");
  return group == TourChampionBadgesPerGroup.end() ? none : group->second;
}

// An entry of 0 means no limit, so it doesn't count as having one.
bool MetagameChampionBadgeConfig::HasAnyMaxRefuseCount() const {
  return std::ranges::any_of(_configuration->RemoteConfiguration().ChampionBadge.MaxRefuseCountPerLevel,
                             [](const auto& level) { return level.second > 0; });
}

int32_t MetagameChampionBadgeConfig::GetMaxRefuseCount(int32_t level) const {
  const auto& counts = _configuration->RemoteConfiguration().ChampionBadge.MaxRefuseCountPerLevel;
  // The map is keyed by the level as decimal text, so level 3 is looked up as "3".
  const auto found = counts.find(std::to_string(level));
  return found == counts.end() ? 0 : found->second;
}

}  // namespace metagame
