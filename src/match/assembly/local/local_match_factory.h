#pragma once

#include "match/assembly/local/local_match.h"
#include "match/assembly/local/onboard_local_match_configuration.h"

namespace match {

struct LocalMatchOptions {
  std::string TourId = "Tour1";
  std::optional<int32_t> Seed;   // if not set, a new one for each match
  PlayerGameplayProfile Player;  // attributes are computed from the items, or average without any
  PlayerGameplayProfile Opponent;
  std::string BotLevel = "tutorial";  // how the opponent plays: a level of content/metagame/bots.json
  bool ForfeitAllowed = false;        // the player may give up
  bool IsBoss = false;                // the opponent is a boss
  std::optional<BossModeGiantComponent> Giant;  // set if the boss is a giant
  LocalMatchReport Report;                      // null: OfflineMatchResults
};

// Creates the bot that opposes the player in a local match. Its strength depends on `level`.
PlayerGameplayProfile CreateLocalOpponent(const LocalMatchContent& content, const std::string& level);

// Hosts any match that has been described already: P1 is the player, P2 a bot as good as its BotSkill says.
std::shared_ptr<LocalMatch> HostMatch(const LocalMatchContent& content, MatchData match,
                                      LocalMatchReport report);

// The player serves first.
std::shared_ptr<LocalMatch> CreateLocalMatch(const LocalMatchContent& content, LocalMatchOptions options);

// A guided match for a new player, against a suitable opponent. It waits for StartFirstRally, which whoever
// explains the match to the player must call.
std::shared_ptr<LocalMatch> CreateOnboardLocalMatch(const LocalMatchContent& content,
                                                    LocalMatchOptions options,
                                                    const OnboardLocalServerMatchConfiguration& config);
// The same, for learning how points are scored: the bot serves first, then both take turns.
std::shared_ptr<LocalMatch> CreateScoreTutorialMatch(const LocalMatchContent& content,
                                                     LocalMatchOptions options,
                                                     OnboardLocalServerMatchConfiguration config);
// The client's side of these matches: its settings, and what it needs before its loop starts.
ClientMatch::Settings OnboardClientSettings(const LocalMatch& match, const MatchData& data,
                                            const OnboardLocalMatchConfiguration& config);
void SetupOnboardLocalClientMatch(RudaraContexts& client, const LocalMatch& match,
                                  const OnboardLocalMatchConfiguration& config);
void StartFirstRally(const LocalMatch& match);

}  // namespace match
