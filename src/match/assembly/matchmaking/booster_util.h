#pragma once

namespace metagame {
class MetagameBoostersConfig;
class MetagameTourConfigs;
}  // namespace metagame

namespace match {

struct MatchData;

namespace BoosterUtil {

// Whether the match has a button for energy drinks. Always false unless `enabled`, the setting that turns
// boosters on.
bool ShouldDisplayEnergyDrink(const MatchData& match, const metagame::MetagameBoostersConfig& boosters,
                              const metagame::MetagameTourConfigs& tours, bool enabled);

}  // namespace BoosterUtil
}  // namespace match
