/*
 * Picks the server of a point by comparing the score with the one remembered from the last call.
 * In the alternating rules any change of score counts as one point and advances a counter, which
 * selects the player; the random variant only reorders the list beforehand. The football rule
 * looks at which team's score rose.
 */
#include "match/simulation/config/serve_rules.h"

namespace match {

FixedAlternatedServer::FixedAlternatedServer(int32_t currentCount, int32_t lastScoreA, int32_t lastScoreB,
                                             std::vector<ServingPlayer> players)
    : _players(std::move(players)), _count(currentCount), _lastScoreA(lastScoreA), _lastScoreB(lastScoreB) {
  // With an empty list, Next would take a remainder by zero.
  if (_players.empty()) throw core::Argument("a serve rule needs players");
}

const ServingPlayer& FixedAlternatedServer::Next(int32_t scoreTeamA, int32_t scoreTeamB) {
  // GetServer and GetServerTeam both come through here, so asking again at the same score must not
  // count another point.
  if (scoreTeamA != _lastScoreA || scoreTeamB != _lastScoreB) {
    ++_count;
    _lastScoreA = scoreTeamA;
    _lastScoreB = scoreTeamB;
  }
  // With two players, counts 0 to 4 give the indices 1, 0, 0, 1, 1.
  return _players[_players.size() - 1 - (_count + 1) / 2 % _players.size()];
}

namespace {
std::vector<ServingPlayer> InDrawnOrder(int32_t seed, const std::vector<ServingPlayer>& players) {
  core::SeededRandom random(seed);
  std::vector<std::pair<double, ServingPlayer>> drawn;
  for (const ServingPlayer& player : players) drawn.emplace_back(random.NextDouble(), player);
  // Stable, so that equal keys keep the list's order and the result depends on nothing but seed
  // and list.
  std::ranges::stable_sort(drawn, {}, &std::pair<double, ServingPlayer>::first);
  std::vector<ServingPlayer> ordered;
  for (const auto& [key, player] : drawn) ordered.push_back(player);
  return ordered;
}
}  // namespace

RandomAlternatedServer::RandomAlternatedServer(int32_t seed, int32_t currentCount, int32_t lastScoreA,
                                               int32_t lastScoreB, std::vector<ServingPlayer> players)
    : FixedAlternatedServer(currentCount, lastScoreA, lastScoreB, InDrawnOrder(seed, players)) {}

FootballLostPointServer::FootballLostPointServer(int32_t seed, int32_t lastScoreA, int32_t lastScoreB,
                                                 std::vector<ServingPlayer> players)
    : _players(std::move(players)), _random(seed), _lastScoreA(lastScoreA), _lastScoreB(lastScoreB) {
  if (_players.size() != 2) throw core::Argument("the football serve rule needs two players");
}

const ServingPlayer& FootballLostPointServer::Next(int32_t scoreTeamA, int32_t scoreTeamB) {
  // A step from 2:1 to 3:1 returns the second player, so team A's player must come first in the
  // list.
  if (_lastScoreA < scoreTeamA) {
    _lastScoreA = scoreTeamA;
    return _players[1];
  }
  if (_lastScoreB < scoreTeamB) {
    _lastScoreB = scoreTeamB;
    return _players[0];
  }
  return _players[_random.NextDouble() < 0.5 ? 0 : 1];
}

}  // namespace match
