#pragma once

#include "platform/pages/native_popup_renderer.h"

namespace ui {

// Operators' pages, with the fonts and buttons of the game's own screens.
platform::PageLooks GamePageLooks();

}  // namespace ui
