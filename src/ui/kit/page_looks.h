#pragma once

#include "platform/pages/native_popup_renderer.h"
#include "ui/kit/page_fonts.h"

namespace ui {

// Operators' pages, with the fonts and buttons of the game's own screens.
platform::PageLooks GamePageLooks();
PageFonts& GamePageFonts();  // of those that flow

}  // namespace ui
