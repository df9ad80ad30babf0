/*
 * Adds match id, players and app name to log entries, from copies taken at construction, so later
 * changes to the match data don't show in the logs.
 */
#pragma once

#include "engine/core/log.h"
#include "match/assembly/data/match_data.h"

namespace match {

// Names the match in everything its systems log.
class MatchEnricher final : public logging::Enricher {
 public:
  MatchEnricher(const MatchData& match, std::string_view app)
      : MatchEnricher(match.MatchId, {match.P1.PlayerId, match.P2.PlayerId}, app) {}
  MatchEnricher(std::string matchId, std::vector<std::string> players, std::string_view app)
      : _matchId(std::move(matchId)), _players(std::move(players)), _app(app) {}
  // A match id or player list that is already in the entry wins over this one, while App is set in
  // any case.
  void Enrich(logging::Properties& properties) const override {
    properties.AddIfAbsent("MatchId", _matchId);
    properties.AddIfAbsent("Players", _players);
    properties.Set("App", _app);
  }

 private:
  const std::string _matchId;
  const std::vector<std::string> _players;
  const std::string _app;
};

}  // namespace match
