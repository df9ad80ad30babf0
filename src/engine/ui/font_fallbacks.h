#pragma once

namespace ui {

// Font files of this machine, for characters that no font of the game's has: the first that was added goes first. Texts
// that were shown before stay as they are.
struct FontFallbacks {
  static void Clear();
  static void AddWhenNeeded(
      void (*add)());  // calls it for the first such character: looking for files takes time
  static void Add(std::string path,
                  float spacing = 0);  // more room behind each character, in units of the font size
};

}  // namespace ui
