#pragma once

namespace ui::art {

// Makes every icon known to Sprites, so that screens and texts find them by name.
void ProvideIcons();

}  // namespace ui::art
