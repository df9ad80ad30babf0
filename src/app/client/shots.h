#pragma once

namespace app {

struct ShotOptions {
  std::string Name;  // of a screen, "court" for the match alone, or "all"
  std::string Language = "en";
  int Width = 540, Height = 1170;
};

// Writes pictures of screens as they show over a match, for those who work on them. Needs no display, and
// leaves the player's preferences alone.
std::vector<std::filesystem::path> TakeShots(const ShotOptions& options);

}  // namespace app
