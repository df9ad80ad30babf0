#pragma once

#include "match/assembly/local/local_match.h"
#include "match/assembly/local/onboard_local_match_configuration.h"

namespace match {

struct LocalMatchOptions {
  std::string TourId = "Tour1";
  std::optional<int32_t> Seed;   // none: each match another
  PlayerGameplayProfile Player;  // attributes follow from the items, or are average without either
  PlayerGameplayProfile Opponent;
  std::string BotLevel = "tutorial";  // how the opponent plays: a level of content/metagame/bots.json
  bool ForfeitAllowed = false;        // the player may give up
  bool IsBoss = false;                // the opponent
  std::optional<BossModeGiantComponent> Giant;  // a boss who is one
  LocalMatchReport Report;                      // none: OfflineMatchResults
};

// The bot that somebody meets in a match of their own, as strong as its level.
PlayerGameplayProfile CreateLocalOpponent(const LocalMatchContent& content, const std::string& level);

// Any match that has been described already: P1 is the player, P2 a bot as good as its BotSkill says.
std::shared_ptr<LocalMatch> HostMatch(const LocalMatchContent& content, MatchData match,
                                      LocalMatchReport report);

// The player serves first.
std::shared_ptr<LocalMatch> CreateLocalMatch(const LocalMatchContent& content, LocalMatchOptions options);

// A guided match of a new player, against the opponent that suits him. Who explains it to the player starts
// its first rally then.
std::shared_ptr<LocalMatch> CreateOnboardLocalMatch(const LocalMatchContent& content,
                                                    LocalMatchOptions options,
                                                    const OnboardLocalServerMatchConfiguration& config);
// The same to learn scoring in: the bot serves first, then both in turn.
std::shared_ptr<LocalMatch> CreateScoreTutorialMatch(const LocalMatchContent& content,
                                                     LocalMatchOptions options,
                                                     OnboardLocalServerMatchConfiguration config);
// The client's side of either: what it is made from, and what it gets before its loop starts.
ClientMatch::Settings OnboardClientSettings(const LocalMatch& match, const MatchData& data,
                                            const OnboardLocalMatchConfiguration& config);
void SetupOnboardLocalClientMatch(RudaraContexts& client, const LocalMatch& match,
                                  const OnboardLocalMatchConfiguration& config);
void StartFirstRally(const LocalMatch& match);

}  // namespace match
