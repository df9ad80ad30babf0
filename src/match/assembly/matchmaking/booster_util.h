#pragma once

namespace metagame {
class MetagameBoostersConfig;
class MetagameTourConfigs;
}  // namespace metagame

namespace match {

struct MatchData;

namespace BoosterUtil {

// Whether the match has a button for energy drinks. `enabled`: boosters are on for everybody.
bool ShouldDisplayEnergyDrink(const MatchData& match, const metagame::MetagameBoostersConfig& boosters,
                              const metagame::MetagameTourConfigs& tours, bool enabled);

}  // namespace BoosterUtil
}  // namespace match
