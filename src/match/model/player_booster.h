/*
 * Holds a booster's id with its initial and consumed amounts.
 */
#pragma once

namespace match {

struct PlayerBooster {
  std::string BoosterId;
  int32_t InitialAmount = 0, ConsumedAmount = 0;

  bool operator==(const PlayerBooster&) const = default;
};

}  // namespace match
