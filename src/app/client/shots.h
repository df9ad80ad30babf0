#pragma once

namespace app {

struct ShotOptions {
  std::string Name;  // of a screen or a folder of them, "court" for a match alone, or "all"
  std::string Language = "en";
  int Width = 540, Height = 1170;
  std::string Player = "seasoned_player";  // the document that says what he has
  std::optional<float> Seconds;            // after which to draw, in place of those in the list
};

// Writes pictures of screens, for those who work on them, and for each folder one with all of its screens.
// Needs no display, and leaves the player's preferences alone.
std::vector<std::filesystem::path> TakeShots(const ShotOptions& options);

}  // namespace app
