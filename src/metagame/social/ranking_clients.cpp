/*
 * Requests rankings from the back end and turns the answers into LeaderboardData. Each public
 * method picks a route by whether `characterId` is empty and passes its parameters to Ask, which
 * sends the request off the queue with the caller's cancel token. Ask has the answer converted by
 * Read, which needs the local player's ID for each row. The clients keep no results, so each call
 * sends a new request.
 */
#include "metagame/social/ranking_clients.h"

#include "engine/core/utf8.h"
#include "platform/modules/logger.h"

namespace metagame {
namespace {

// Malformed rows are dropped one by one, so a single bad row doesn't cost the whole ranking. If
// `players` is no array, the list stays empty.
LeaderboardData Read(const json::Value& answer, const std::string& playerId) {
  LeaderboardData data;
  int32_t skipped = 0;
  std::string firstError;
  const auto read = [&](const json::Value& row) -> std::optional<RankingEntry> {
    try {
      if (!row.IsObject()) throw core::Format("a row is no object");
      return RankingEntry::Read(row, playerId);
    } catch (const core::Error& error) {
      // Only the first error is kept, so many bad rows give one log entry with their number.
      if (skipped++ == 0) firstError = error.what();
      return std::nullopt;
    }
  };
  const json::Value players = answer["players"];
  if (players.IsArray())
    for (const json::Value& row : players.Items())
      if (auto entry = read(row)) data.Players.push_back(std::move(*entry));
  // A null `self` is no error. A malformed one leaves Self empty and counts as skipped, like a row
  // of the list.
  if (!answer["self"].IsNull()) data.Self = read(answer["self"]);
  if (skipped > 0)
    platform::Logger::LogError("Skipped {count} malformed ranking entries: {error}", {skipped, firstError});
  return data;
}

core::Task<LeaderboardData> Ask(net::IMetagameClientQueue& queue, const IMetagamePlayerCacheReadonly& player,
                                const std::string& route, const json::Value& parameters,
                                core::CancelToken token) {
  const net::MetagameClientQueueRequestOptions options{.Cancel = std::move(token)};
  // The lambda owns a copy of the ID because it may run after this function has returned, when
  // `player` might be gone.
  return net::ReadAnswer(queue.RequestOffQueueAsync(route, parameters, options),
                         [id = player.PublicId()](const json::Value& answer) { return Read(answer, id); });
}

// The type is sent in lower case. `characterId` is left out if empty, which matches the callers'
// choice of the route without a character.
json::Value RequestParameters(RankingType type, const std::string& characterId) {
  json::Value parameters = json::Object({{"type", core::utf8::ToLower(core::Name(type))}});
  if (!characterId.empty()) parameters.Set("characterId", characterId);
  return parameters;
}

}  // namespace

core::Task<LeaderboardData> MetagameRankingClient::GetGlobalRanking(RankingType type, std::string characterId,
                                                                    core::CancelToken token) {
  return Ask(*_queue, *_playerCache,
             characterId.empty() ? "metagame.rankingHandler.getTopnGlobal"
                                 : "metagame.rankingHandler.getCharacterTopnGlobal",
             RequestParameters(type, characterId), std::move(token));
}

core::Task<LeaderboardData> MetagameRankingClient::GetGlobalRankingAroundPlayer(RankingType type,
                                                                                std::string characterId,
                                                                                core::CancelToken token) {
  return Ask(*_queue, *_playerCache,
             characterId.empty() ? "metagame.rankingHandler.getPlayersAroundPlayerGlobal"
                                 : "metagame.rankingHandler.getCharacterPlayersAroundPlayerGlobal",
             RequestParameters(type, characterId), std::move(token));
}

core::Task<LeaderboardData> MetagameLeaderboardClient::GetLeaderboard(std::string characterId,
                                                                      core::CancelToken token) {
  // These routes take no ranking type; the character is the only parameter.
  if (characterId.empty())
    return Ask(*_queue, *_playerCache, "metagame.leaderboardHandler.getTopn", json::Object(),
               std::move(token));
  return Ask(*_queue, *_playerCache, "metagame.leaderboardHandler.getCharacterTopn",
             json::Object({{"characterId", characterId}}), std::move(token));
}

}  // namespace metagame
