#include "backend/matches/current_matches.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/guard.h"
#include "engine/core/saved_file.h"

FIELDS(backend::CurrentMatches::Place, {"serverId", &R::serverId}, {"room", &R::room})
FIELDS(backend::CurrentMatches::Match, {"match", &R::match}, {"allowsAllStrings", &R::allowsAllStrings},
       {"since", &R::since}, {"until", &R::until}, {"place", &R::place, json::Optional})

namespace backend {

// In seconds. Matches end after this time, as a server that died reports nothing.
static constexpr int64_t kLongestMatch = 3600;
// For how many seconds matches still count after the back end has ended: their server may die unnoticed in
// the meantime, and after a longer stop they are over.
static constexpr int64_t kLongestAfterRestart = 300;

CurrentMatches::CurrentMatches(const Clock& clock, std::filesystem::path file)
    : _clock(clock), _file(std::move(file)) {
  core::Guarded("Reading who is in a match", [this] {
    core::ReadSavedFile(_file, [this](const json::Value& kept) {
      const int64_t now = _clock.Steady(), steadyToUnix = _clock.Now() - now;
      for (auto& [playerId, current] : json::Read<std::map<std::string, Match>>(kept)) {
        current.since -= steadyToUnix;
        current.until -= steadyToUnix;
        // If the machine's clock was set back, nobody knows how old the file is.
        const bool counts = current.until > now && current.until <= now + kLongestAfterRestart;
        if (!counts || !current.match["matchId"].IsText()) continue;
        Enter(playerId, current);
        if (current.place) _earlier[current.match["matchId"].Text()] = *current.place;
      }
    });
    std::filesystem::remove(_file);  // it would be outdated after a crash
  });
}

CurrentMatches::~CurrentMatches() {
  core::Guarded("Keeping who is in a match", [this] {
    const int64_t now = _clock.Steady(), steadyToUnix = _clock.Now() - now;
    std::map<std::string, Match> kept;
    for (const auto& [playerId, current] : _matches)
      if (current.match.Contains("matchId"))
        kept[playerId] = {current.match, current.allowsAllStrings, current.since + steadyToUnix,
                          std::min(current.until, now + kLongestAfterRestart) + steadyToUnix, current.place};
    if (!kept.empty()) core::ReplaceFile(_file, json::Write(json::From(kept)));
  });
}

void CurrentMatches::Enter(const std::string& playerId, const json::Value& match, bool allowsAllStrings,
                           const std::optional<Place>& place) {
  const int64_t now = _clock.Steady();
  Enter(playerId, Match{match, allowsAllStrings, now, now + kLongestMatch, place});
}

void CurrentMatches::Enter(const std::string& playerId, const Match& current) {
  _matches[playerId] = current;
  if (!current.match.Contains("matchId")) return;
  std::erase_if(_running, [&](const auto& entry) { return entry.second.until < _clock.Steady(); });
  Running& running = _running[current.match["matchId"].Text()];
  running.until = current.until;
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

void CurrentMatches::EndMatchesFromBeforeStart(const std::function<bool(const Place&)>& isOver) {
  std::erase_if(_earlier, [&](const auto& entry) {
    const auto& [matchId, place] = entry;
    if (Runs(matchId) && !isOver(place)) return false;
    End(matchId);
    return true;
  });
}

bool CurrentMatches::MayBeTradingWins(const std::string& playerId, const std::string& opponentId) const {
  const auto [begin, end] = _givenUp.equal_range({playerId, opponentId});
  return std::count_if(begin, end, [&](const auto& entry) {
           return _clock.Steady() - entry.second <= kLongestMatch;
         }) >= 2;
}

// Meetings in tournaments count for longer: a final is decided by few matches, so not even one may be a gift.
bool CurrentMatches::Counts(const Meeting& meeting) const {
  constexpr int64_t day = 86'400;
  return _clock.Steady() - meeting.when < (meeting.isOfTournament ? 2 * day : day);
}

// Opponents of strong players often give up. So each match that a player plays to the end makes up for one
// that was given up to them, except in tournaments.
void CurrentMatches::CountMeeting(const std::string& matchId, bool isOfTournament,
                                  const std::string& givenUpTo) {
  const auto running = _running.find(matchId);
  if (running == _running.end()) return;
  ForgetOldMeetings();
  const std::set<std::string>& players = running->second.players;
  if (players.size() == 2) {  // otherwise the opponent is a bot
    const Meeting meeting{_clock.Steady(), isOfTournament};
    _meetings[players].push_back(meeting);
    if (!givenUpTo.empty()) _meetings[{givenUpTo}].push_back(meeting);
  }
  if (!givenUpTo.empty()) return;
  for (const std::string& player : players)
    if (const auto won = _meetings.find({player}); won != _meetings.end()) {
      const auto oldest = std::ranges::find_if(
          won->second, [&](const Meeting& meeting) { return !meeting.isOfTournament && Counts(meeting); });
      if (oldest != won->second.end()) won->second.erase(oldest);
    }
}

// Looks through all of them once an hour, as there may be very many.
void CurrentMatches::ForgetOldMeetings() {
  const int64_t now = _clock.Steady();
  if (now < _nextForgetting) return;
  _nextForgetting = now + 3600;
  for (auto& [players, met] : _meetings)
    std::erase_if(met, [&](const Meeting& meeting) { return !Counts(meeting); });
  std::erase_if(_meetings, [](const auto& entry) { return entry.second.empty(); });
}

// Outside of tournaments the limits are high: where few people play, the same two may meet all evening, and
// people lose their connection.
bool CurrentMatches::MayBeHelpedToWin(const std::string& playerId, const std::string& opponentId,
                                      bool inTournament) const {
  const auto count = [&](const std::set<std::string>& players) {
    const auto met = _meetings.find(players);
    return met == _meetings.end() ? 0 : std::ranges::count_if(met->second, [&](const Meeting& meeting) {
      return meeting.isOfTournament == inTournament && Counts(meeting);
    });
  };
  constexpr int64_t most = 20;
  return count({playerId, opponentId}) >= (inTournament ? 1 : most) ||
         std::max(count({playerId}), count({opponentId})) >= (inTournament ? 2 : most);
}

const CurrentMatches::Match* CurrentMatches::Find(const std::string& playerId) const {
  const auto found = _matches.find(playerId);
  return found == _matches.end() || found->second.until < _clock.Steady() ? nullptr : &found->second;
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
  return found != _running.end() && found->second.until >= _clock.Steady();
}

json::Value CurrentMatches::Of(const std::string& playerId) const {
  const Match* current = Find(playerId);
  return current ? current->match : json::Object();
}

}  // namespace backend
