#include "backend/matches/current_matches.h"

namespace backend {

// A server that died tells nothing.
static constexpr int64_t kLongestMatch = 3600;

void CurrentMatches::Enter(const std::string& playerId, const json::Value& match, bool allowsAllStrings) {
  _matches[playerId] = {match, _clock.Now(), allowsAllStrings};
  if (!match.Contains("matchId")) return;
  std::erase_if(_running, [&](const auto& entry) { return _clock.Now() - entry.second > kLongestMatch; });
  _running[match["matchId"].Text()] = _clock.Now();
}

void CurrentMatches::End(const std::string& matchId, bool wasForfeited) {
  _running.erase(matchId);
  if (wasForfeited) {
    std::erase_if(_forfeited, [&](const auto& entry) { return _clock.Now() - entry.second > kLongestMatch; });
    _forfeited[matchId] = _clock.Now();
  }
  std::erase_if(_matches,
                [&](const auto& entry) { return entry.second.match["matchId"] == json::Value(matchId); });
}

const CurrentMatches::Match* CurrentMatches::Find(const std::string& playerId) const {
  const auto found = _matches.find(playerId);
  return found == _matches.end() || _clock.Now() - found->second.since > kLongestMatch ? nullptr
                                                                                       : &found->second;
}

int64_t CurrentMatches::SecondsOf(const std::string& playerId) const {
  const Match* current = Find(playerId);
  return current ? _clock.Now() - current->since : 0;
}

bool CurrentMatches::AllowsAllStrings(const std::string& playerId) const {
  const Match* current = Find(playerId);
  return !current || current->allowsAllStrings;
}

bool CurrentMatches::Runs(const std::string& matchId) const {
  const auto found = _running.find(matchId);
  return found != _running.end() && _clock.Now() - found->second <= kLongestMatch;
}

json::Value CurrentMatches::Of(const std::string& playerId) const {
  const Match* current = Find(playerId);
  return current ? current->match : json::Object();
}

}  // namespace backend
