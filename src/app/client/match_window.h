#pragma once

#include "app/client/played_match.h"

namespace app {

struct MatchWindowOptions {
  PlayedMatchOptions Match;
  std::string Replay;            // a file, an address or a match's id: watched instead
  bool FromSecondSide = false;   // the replay, as its second player saw it
  bool EndsWithReplay = false;   // nobody waits for its result
  std::string Link;              // that brought the player here
  int32_t Notification = 0;      // whose tap did
  std::filesystem::path Frames;  // pictures go there, and no window opens
  double FirstFrame = 0, Seconds = 0, EverySeconds = 0.5;  // which; 0 seconds: to the match's end
  int Width = 540, Height = 1170;
};

// What every screen needs before it is made. Without a language it is the player's.
void PrepareScreens(int width, int height, std::optional<std::string> language = std::nullopt);
// Plays or shows a match in a window until it is closed. Throws core::InvalidOperation when there is no
// display.
void PlayInWindow(const MatchWindowOptions& options);
// The same off screen, frame by frame.
void SaveFrames(const MatchWindowOptions& options);

}  // namespace app
