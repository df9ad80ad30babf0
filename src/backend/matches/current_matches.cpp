#include "backend/matches/current_matches.h"

namespace backend {

// A server that died tells nothing.
static constexpr int64_t kLongestMatch = 3600;

void CurrentMatches::Enter(const std::string& playerId, const json::Value& match, bool allowsAllStrings) {
  const int64_t now = _clock.Steady();
  _matches[playerId] = {match, now, allowsAllStrings};
  if (!match.Contains("matchId")) return;
  std::erase_if(_running, [&](const auto& entry) { return now - entry.second.since > kLongestMatch; });
  Running& running = _running[match["matchId"].Text()];
  running.since = now;
  running.players.insert(playerId);
}

void CurrentMatches::End(const std::string& matchId, bool wasForfeited) {
  if (wasForfeited) {
    const int64_t now = _clock.Steady();
    std::erase_if(_forfeited, [&](const auto& entry) { return now - entry.second > kLongestMatch; });
    _forfeited[matchId] = now;
  }
  const auto running = _running.extract(matchId);
  if (!running) return;
  for (const std::string& player : running.mapped().players)
    if (const auto current = _matches.find(player);
        current != _matches.end() && current->second.match["matchId"] == json::Value(matchId))
      _matches.erase(current);
}

const CurrentMatches::Match* CurrentMatches::Find(const std::string& playerId) const {
  const auto found = _matches.find(playerId);
  return found == _matches.end() || _clock.Steady() - found->second.since > kLongestMatch ? nullptr
                                                                                          : &found->second;
}

int64_t CurrentMatches::SecondsOf(const std::string& playerId) const {
  const Match* current = Find(playerId);
  return current ? _clock.Steady() - current->since : 0;
}

bool CurrentMatches::AllowsAllStrings(const std::string& playerId) const {
  const Match* current = Find(playerId);
  return !current || current->allowsAllStrings;
}

bool CurrentMatches::Runs(const std::string& matchId) const {
  const auto found = _running.find(matchId);
  return found != _running.end() && _clock.Steady() - found->second.since <= kLongestMatch;
}

json::Value CurrentMatches::Of(const std::string& playerId) const {
  const Match* current = Find(playerId);
  return current ? current->match : json::Object();
}

}  // namespace backend
