/*
 * Keeps the muted ids in a set in memory and mirrors them in the device's preferences as a JSON
 * array. The constructor loads the array once, Process and IsMuted then consult just the set, and
 * each real change writes the whole set back.
 */
#include "platform/chat/muted_players.h"

#include "engine/core/preferences.h"

namespace platform {

MutedPlayersMiddleware::MutedPlayersMiddleware(std::shared_ptr<IPlatformLogger> logger,
                                               const std::string& gameId, const std::string& playerId)
    : _logger(std::move(logger)), _storageKey("chat_muted_players_" + gameId + "_" + playerId) {
  try {
    // A player with nothing stored gets "[]", and so an empty set. The key holds both game and
    // player, so accounts on one device have separate lists.
    const json::Value stored = json::Parse(core::Preferences::GetText(_storageKey, "[]"), _storageKey);
    if (stored.IsNull()) return;
    for (const json::Value& id : stored.Items()) _mutedPlayerIds.insert(id.Text());
    _logger->LogDebug("Loaded {0} muted players from storage", {_mutedPlayerIds.size()});
  } catch (const core::Error& error) {
    _logger->LogWarning(error, "Failed to load muted players");
  }
}

bool MutedPlayersMiddleware::Process(ChatMessage& message) {
  if (!IsMuted(message.PlayerId)) return true;
  _logger->LogInfo("Message from muted player '{0}' was filtered out", {message.PlayerId});
  return false;
}

void MutedPlayersMiddleware::Mute(const std::string& playerId) {
  // `second` is false if the id was already there, so muting twice neither logs nor writes again.
  if (!_mutedPlayerIds.insert(playerId).second) return;
  _logger->LogInfo("Player {0} has been muted", {playerId});
  Save();
}

void MutedPlayersMiddleware::Unmute(const std::string& playerId) {
  if (_mutedPlayerIds.erase(playerId) == 0) return;
  _logger->LogInfo("Player {0} has been unmuted", {playerId});
  Save();
}

void MutedPlayersMiddleware::Save() const {
  json::Value ids = json::Array();
  for (const std::string& id : _mutedPlayerIds) ids.Add(id);
  core::Preferences::SetText(_storageKey, json::Write(ids));
  core::Preferences::Save();
}

}  // namespace platform
