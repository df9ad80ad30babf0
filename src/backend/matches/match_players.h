#pragma once

#include "backend/services.h"
#include "backend/turns.h"

namespace protos {
class TeamPlayer;
}

namespace backend {

struct MatchKind;

// Somebody who wants to play, and the rules of their match.
struct Seeker {
  const MatchKind* kind = nullptr;
  std::string playerId, accessToken;
  Crowd crowd;
  std::string tour, region, code;  // players with the same code play together
  int64_t since = 0;               // in milliseconds, by the steady time
  bool isTryAgain = false;         // of a tournament's match
  int32_t levelCap = 0;            // of cards, as players see them; 0: none
  int32_t pointsPerGoal = 0;       // above 0 they play football
  bool allowAllStrings = true;     // else all play with the simplest string
  std::string character;           // plays this match; empty: the active deck's
  int32_t rematchCount = 0;
  bool wantsBot = false;   // doesn't wait for people
  bool isWelcome = false;  // tries a welcome-back present, and should win
  bool isBusy = false;     // the player's last match still runs
  bool isDue = false;      // for the next free room
  bool takesBot = false;   // rather than wait longer for people
  json::Value terms;       // how the result will count: see KeepTerms
  std::string club;        // in the clubs' slam, whose members don't meet
};

// Whether this is one of a new player's first matches, which are against easy bots and begin at once.
bool IsNewcomersMatch(const MatchKind& kind, const Player& player, const Services& services);

// Returns the player as match servers get to know them, with what they may use in this match.
protos::TeamPlayer DescribePlayer(const Seeker& seeker, Services& services);
// Makes a bot from somebody in the population who has about as many trophies as the player, whom `opponent`
// describes.
protos::TeamPlayer MakeBot(const Seeker& seeker, const protos::TeamPlayer& opponent, Services& services);

}  // namespace backend
