#pragma once

#include "app/client/played_match.h"

namespace app {

struct MatchWindowOptions {
  PlayedMatchOptions Match;
  std::string Replay;             // watched instead of playing: a file, an address or a match's id
  bool FromSecondSide = false;    // shows the replay as its second player saw it
  bool QuitsAfterReplay = false;  // quits when the replay ends, without showing its result
  std::string Link;               // the link that opened the game
  int32_t Notification = 0;       // the id of the notification that opened the game
  std::filesystem::path Frames;   // the folder for pictures; empty: opens a window
  double FirstFrame = 0, Seconds = 0, EverySeconds = 0.5;  // of the pictures; Seconds 0: to the match's end
  int FrameRate = 60;  // how many frames a second the game shows while pictures are saved
  int Width = 540, Height = 1170;
};

// True if `replay` is a web address or a match's id, not a file, so that loading it takes online services.
bool IsOnlineReplay(const std::string& replay);

// Prepares everything that screens need. Without `language`, uses the player's.
void PrepareScreens(int width, int height, std::optional<std::string> language = std::nullopt);
// Plays or shows a match in a window until it is closed. Throws core::InvalidOperation when there is no
// display, and core::Argument if the chosen replay can't be had.
void PlayInWindow(const MatchWindowOptions& options);
// Plays or shows a match off screen, and saves frames of it as pictures. Throws core::Argument if the chosen
// replay can't be had.
void SaveFrames(const MatchWindowOptions& options);

}  // namespace app
