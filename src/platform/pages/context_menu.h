#pragma once

#include "platform/pages/selection_handler.h"

namespace platform {

// Shows the menu for the word, picture or link under the mouse. `word` and `link` may be null.
void ShowContextMenu(HtmlDocument& page, SelectionHandler& selection, PageControl& parent,
                     const CssPlacedWord* word, const CssBox* link);

}  // namespace platform
