#pragma once

namespace ui {

// Makes fonts that are installed on this machine stand in for those of the game, so that names in any script can be
// read.
struct FontAssetFallbackInitializer {
  // All that the game knows to be useful, in place of those before.
  static void GenerateAndApplyGenericFontFallbacks();

  // Every file with the name in its path, in any case. False: there is none.
  static bool GenerateAndApplyGenericFontFallback(std::string_view fontName,
                                                  std::span<const std::string> pathToOSFonts,
                                                  std::optional<float> normalFontSpacing = std::nullopt);
};

}  // namespace ui
