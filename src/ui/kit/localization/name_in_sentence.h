#pragma once

namespace ui {

// Prepares a player's or club's name for a placeholder in one of the game's texts, where < and > would form
// tags. A name that stands alone is shown unchanged, in a widget with SetTags(false).
inline std::string NameInSentence(std::string name) {
  std::erase_if(name, [](char c) { return c == '<' || c == '>'; });
  return name;
}

}  // namespace ui
