#pragma once

namespace ui {

// Lets fonts that are installed on this machine stand in where the game's own fonts lack characters, so that
// names in any script can be read.
struct FontAssetFallbackInitializer {
  // Replaces earlier fallbacks with all fonts that are known to be useful. Files are looked up when first
  // needed.
  static void GenerateAndApplyGenericFontFallbacks();

  // Adds every font file with `fontName` in its path, in any case. Returns false if there is none.
  static bool GenerateAndApplyGenericFontFallback(std::string_view fontName,
                                                  std::span<const std::string> pathToOSFonts,
                                                  std::optional<float> normalFontSpacing = std::nullopt);
};

}  // namespace ui
