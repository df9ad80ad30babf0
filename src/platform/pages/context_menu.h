#pragma once

#include "platform/pages/selection_handler.h"

namespace platform {

// What somebody can do with the word, picture or link under his mouse. Either may be null.
void ShowContextMenu(HtmlDocument& page, SelectionHandler& selection, PageControl& parent,
                     const CssPlacedWord* word, const CssBox* link);

}  // namespace platform
