#include "backend/matches/current_matches.h"

namespace backend {

// In seconds. Matches end after this time, as a server that died reports nothing.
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
  const auto running = _running.extract(matchId);
  if (wasForfeited) {
    const int64_t now = _clock.Steady();
    const auto isOld = [&](const auto& entry) { return now - entry.second > kLongestMatch; };
    std::erase_if(_forfeited, isOld);
    std::erase_if(_givenUp, isOld);
    _forfeited[matchId] = now;
    if (running) _givenUp.emplace(running.mapped().players, now);
  }
  if (!running) return;
  for (const std::string& player : running.mapped().players)
    if (const auto current = _matches.find(player);
        current != _matches.end() && current->second.match["matchId"] == json::Value(matchId))
      _matches.erase(current);
}

bool CurrentMatches::MayBeTradingWins(const std::string& playerId, const std::string& opponentId) const {
  const auto [begin, end] = _givenUp.equal_range({playerId, opponentId});
  return std::count_if(begin, end, [&](const auto& entry) {
           return _clock.Steady() - entry.second <= kLongestMatch;
         }) >= 2;
}

const CurrentMatches::Match* CurrentMatches::Find(const std::string& playerId) const {
  const auto found = _matches.find(playerId);
  return found == _matches.end() || _clock.Steady() - found->second.since > kLongestMatch ? nullptr
                                                                                          : &found->second;
}

int64_t CurrentMatches::SecondsInMatch(const std::string& playerId) const {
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
