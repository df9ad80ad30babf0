#pragma once

#include "platform/pages/native_popup_renderer.h"
#include "ui/kit/page_fonts.h"

namespace ui {

// The look of operators' pages: the fonts, buttons and countdowns of the game's own screens.
platform::PageLooks GamePageLooks();
PageFonts& GamePageFonts();  // for pages drawn by PagePainter

}  // namespace ui
