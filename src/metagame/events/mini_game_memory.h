#pragma once

// What this installation remembers of minigames.
namespace metagame {

namespace MiniGameHelpers {

// Whether a match of this type is running, or was left and can be joined again.
bool CanRejoinMinigameMatch(std::string_view minigameType);
void SetRejoinMinigameMatch(std::string_view minigameType, bool matchRunning);

}  // namespace MiniGameHelpers

// XP that the player has earned, but not yet seen in the event's menu.
namespace MinigamePendingXPHelper {

void ClearEventPendingXP(std::string_view eventId);
void IncrementEventPendingXP(std::string_view eventId, int32_t pendingXp);
int32_t GetEventPendingXP(std::string_view eventId);

}  // namespace MinigamePendingXPHelper

}  // namespace metagame
