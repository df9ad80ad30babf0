#pragma once

namespace app {

struct ShotOptions {
  // What to draw: a screen, a folder of screens, "court" for a match without screens, "all" for everything,
  // or a bag such as "gold_bag".
  std::string Name;
  std::string Language = "en";
  int Width = 540, Height = 1170;
  std::string Player = "seasoned_player";  // the document with the player's possessions
  std::optional<float> Seconds;            // after opening; nullopt: the screen's usual time
};

// Writes pictures of screens, for those who work on them, and for each folder one with all of its screens.
// Needs no display, and leaves the player's preferences alone.
std::vector<std::filesystem::path> TakeShots(const ShotOptions& options);

}  // namespace app
