#pragma once

namespace ui {

// Font files of this machine, for characters that no font of the game's has: the first that was added goes first. Texts
// that were shown before stay as they are.
struct FontFallbacks {
  static void Clear();
  // Calls it for the first such character: looking for files takes time.
  static void AddWhenNeeded(void (*add)());
  // With more room behind each character, in units of the font size.
  static void Add(std::string path, float spacing = 0);
};

}  // namespace ui
