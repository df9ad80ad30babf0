#pragma once

namespace app {

// Two bots play a match as fast as the machine can, told as text.
struct BotMatchOptions {
  int32_t Seed = 1;
  int32_t Points = 7;
  std::string Level = "medium";
  std::string OpponentLevel;  // empty: the same
  bool Json = false;  // a line an event, for tools
};

struct BotMatchResult {
  int32_t Winner = 0;  // 1 or 2; 0 when the match was cancelled
  int32_t Score1 = 0, Score2 = 0;
  std::vector<int32_t> RallyLengths;  // strokes
  int32_t Winners = 0;                // points won by a ball that landed in; the others are errors
  int32_t ServeFaults = 0;
  int32_t Ticks = 0;
};

BotMatchResult PlayBotMatch(const BotMatchOptions& options, std::ostream* out);

}  // namespace app
