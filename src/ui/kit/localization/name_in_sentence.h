#pragma once

namespace ui {

// Prepares a player's or club's name for a placeholder in one of the game's texts. There < and > would form
// tags, and an Arabic name in an English text, or the other way round, would change the order of the words
// around it. A name that stands alone is shown unchanged, in a widget with SetTags(false).
std::string NameInSentence(std::string name);

}  // namespace ui
