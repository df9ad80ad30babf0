#pragma once

namespace ui {

// This machine's font files for characters that none of the game's fonts has. Those that were added first are
// tried first. Texts that were shown before stay as they are.
struct FontFallbacks {
  static void Clear();
  // Calls `add` at the first character that needs a fallback, because looking for files takes time.
  static void AddWhenNeeded(void (*add)());
  // `spacing` is additional room behind each character, in units of the font size.
  static void Add(std::string path, float spacing = 0);
};

}  // namespace ui
