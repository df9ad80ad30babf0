#pragma once

#include "match/netcode/replay/replay.h"

namespace match {

// How a replay is shown to the player whose replay it is: from his own side of the court.
struct ReplayView {
  std::string ShownPlayerId;
  bool IsFlipped = false;

  static ReplayView For(const MatchData& match, std::string_view replayOwnerId) {
    // Somebody who didn't play sees the first player, from the other side.
    const bool isSecond = match.P2.PlayerId == replayOwnerId && match.P1.PlayerId != replayOwnerId;
    return {isSecond ? match.P2.PlayerId : match.P1.PlayerId, match.P1.PlayerId != replayOwnerId};
  }
};

// What must be there before a replay can be shown.
inline std::vector<std::string> ReplayEquippedItemIds(const MatchData& match) {
  std::vector<std::string> ids;
  for (const PlayerGameplayProfile* profile : match.Profiles())
    for (const PlayerItem& item : profile->EquippedItems) ids.push_back(item.Id);
  return ids;
}

}  // namespace match
