/*
 * Stores a rejoin flag for each minigame type and a sum of XP for each event in the preferences.
 * Each change is saved at once, so it doesn't depend on the game being closed properly.
 */
#include "metagame/events/mini_game_memory.h"

#include "engine/core/preferences.h"

namespace metagame {

using core::Preferences;

// These keys are already stored on devices, so changing a prefix would make the game forget the
// values.
static std::string BuildRunningKey(std::string_view minigameType) {
  return "MinigameMatchRunning::" + std::string(minigameType);
}
static std::string BuildPendingEventXPKey(std::string_view eventId) {
  return "minigame_pending_xp::" + std::string(eventId);
}

bool MiniGameHelpers::CanRejoinMinigameMatch(std::string_view minigameType) {
  return Preferences::GetInt(BuildRunningKey(minigameType)) == 1;
}

void MiniGameHelpers::SetRejoinMinigameMatch(std::string_view minigameType, bool matchRunning) {
  Preferences::SetInt(BuildRunningKey(minigameType), matchRunning ? 1 : 0);
  Preferences::Save();
}

void MinigamePendingXPHelper::ClearEventPendingXP(std::string_view eventId) {
  Preferences::Delete(BuildPendingEventXPKey(eventId));
  Preferences::Save();
}

void MinigamePendingXPHelper::IncrementEventPendingXP(std::string_view eventId, int32_t pendingXp) {
  // Adds to what is stored: 30 pending and 20 more give 50.
  Preferences::SetInt(BuildPendingEventXPKey(eventId), GetEventPendingXP(eventId) + pendingXp);
  Preferences::Save();
}

int32_t MinigamePendingXPHelper::GetEventPendingXP(std::string_view eventId) {
  return Preferences::GetInt(BuildPendingEventXPKey(eventId));
}

}  // namespace metagame
