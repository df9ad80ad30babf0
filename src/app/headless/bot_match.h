#pragma once

namespace app {

// Options of a match between two bots.
struct BotMatchOptions {
  int32_t Seed = 1;
  int32_t Points = 7;
  std::string Level = "medium";
  std::string OpponentLevel;  // empty: same as Level
  bool Json = false;          // print each event as a line of JSON
};

struct BotMatchResult {
  int32_t Winner = 0;  // 1 or 2; 0 when the match was cancelled
  int32_t Score1 = 0, Score2 = 0;
  std::vector<int32_t> RallyLengths;  // strokes
  int32_t Winners = 0;                // points won by a ball that landed in; the others are errors
  int32_t ServeFaults = 0;
  int32_t Ticks = 0;
};

// Plays the match as fast as the machine can. Prints its events to `out`, unless that is null.
BotMatchResult PlayBotMatch(const BotMatchOptions& options, std::ostream* out);

}  // namespace app
