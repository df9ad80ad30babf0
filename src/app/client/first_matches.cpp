/*
 * Remembers in the preferences how far a beginner has come and picks the next match accordingly.
 * AdaptToProgress reads that progress before a match, and OnPlayed raises it afterwards.
 */
#include "app/client/first_matches.h"

#include "engine/core/enumeration.h"
#include "engine/core/preferences.h"

namespace app {

namespace {

constexpr std::string_view kReached = "FirstMatches";
constexpr const char* kWeakest = "supereasy";

// The order matters: OnPlayed compares the values, and their numbers are what the preferences
// store.
ENUM(Reached, int32_t, Nothing, Coached, Won)

Reached ReachedSoFar() { return Reached(core::Preferences::GetInt(kReached)); }

}  // namespace

PlayedMatchOptions FirstMatches::AdaptToProgress(PlayedMatchOptions match) {
  const bool isChosen = match.FindMatch || match.Practice || match.Drills || match.Barrels ||
                        match.FreeKick || match.Bullseye || match.FirstLesson || !match.BotLevel.empty() ||
                        match.Seed;
  if (isChosen || match.PlaysItself || match.Lesson != MatchLesson::None) return match;
  if (ReachedSoFar() == Reached::Nothing) match.Lesson = MatchLesson::Coach;
  if (ReachedSoFar() == Reached::Coached) match.BotLevel = kWeakest;
  return match;
}

void FirstMatches::OnPlayed(const PlayedMatchOptions& match, bool isWon) {
  if (match.PlaysItself) return;
  // The coached match counts even when lost. Any other defeat yields Nothing, which never exceeds
  // the stored progress, so nothing is written and the weakest bot stays.
  const Reached reached = match.Lesson == MatchLesson::Coach ? Reached::Coached
                          : isWon                            ? Reached::Won
                                                             : Reached::Nothing;
  if (reached <= ReachedSoFar()) return;
  core::Preferences::SetInt(kReached, int32_t(reached));
  core::Preferences::Save();
}

}  // namespace app
