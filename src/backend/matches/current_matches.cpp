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

// Meetings in tournaments count for longer: a final is decided by few matches, so not even one may be a gift.
int64_t CurrentMatches::Meeting::Period() const { return isOfTournament ? 2 * 86'400 : 86'400; }

void CurrentMatches::CountMeeting(const std::string& matchId, bool isOfTournament) {
  const auto running = _running.find(matchId);
  if (running == _running.end() || running->second.players.size() != 2) return;  // the opponent is a bot
  ForgetOldMeetings();
  _meetings[running->second.players].push_back({_clock.Steady(), isOfTournament});
}

// Looks through all of them once an hour, as there may be very many.
void CurrentMatches::ForgetOldMeetings() {
  const int64_t now = _clock.Steady();
  if (now < _nextForgetting) return;
  _nextForgetting = now + 3600;
  for (auto& [players, met] : _meetings)
    std::erase_if(met, [&](const Meeting& one) { return now - one.when >= one.Period(); });
  std::erase_if(_meetings, [](const auto& pair) { return pair.second.empty(); });
}

// Outside of tournaments the limit is high: where few people play, the same two may meet all evening.
bool CurrentMatches::HaveMetTooOften(const std::string& playerId, const std::string& opponentId,
                                     bool inTournament) const {
  const auto met = _meetings.find({playerId, opponentId});
  if (met == _meetings.end()) return false;
  const auto counts = [&](const Meeting& one) {
    return one.isOfTournament == inTournament && _clock.Steady() - one.when < one.Period();
  };
  return std::ranges::count_if(met->second, counts) >= (inTournament ? 1 : 20);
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
