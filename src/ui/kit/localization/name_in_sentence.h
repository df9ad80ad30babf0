#pragma once

namespace ui {

// A player's or a club's name as it may fill a hole of the game's texts: what looks like a tag in it would be one there.
// Where a name stands alone it keeps all its letters, and its widget has SetTags(false).
inline std::string NameInSentence(std::string name) {
  std::erase_if(name, [](char c) { return c == '<' || c == '>'; });
  return name;
}

}  // namespace ui
