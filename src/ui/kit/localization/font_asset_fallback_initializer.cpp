/*
 * Collects the font files in the usual Linux folders and registers those whose paths contain
 * certain names as fallbacks. The work sits in a callback that is handed to FontFallbacks, and the
 * folders are searched once per run of it, with the list shared by all names. The order of the
 * names and of the sorted paths is the order in which fonts are added.
 */
#include "ui/kit/localization/font_asset_fallback_initializer.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "engine/ui/font_fallbacks.h"

namespace ui {

// Bold fonts come first, because the game's own fonts are bold.
static std::vector<std::string> PathsToOSFonts() {
  std::vector<std::string> paths;
  const char* const home = std::getenv("HOME");
  for (const std::string& folder : {std::string("/usr/share/fonts"), std::string("/usr/local/share/fonts"),
                                    std::string(home ? home : "") + "/.local/share/fonts"}) {
    std::error_code unreadable;
    constexpr auto others = std::filesystem::directory_options::skip_permission_denied;
    // A folder that is missing or can't be read sets the error code, which ends the loop for this
    // folder only.
    for (std::filesystem::recursive_directory_iterator file(folder, others, unreadable), end;
         !unreadable && file != end; file.increment(unreadable)) {
      const std::string type = core::utf8::ToLower(file->path().extension().string());
      if (type == ".ttf" || type == ".otf" || type == ".ttc") paths.push_back(file->path());
    }
  }
  // false sorts before true, so "/b/X-Bold.ttf" comes before "/a/Y.ttf"; within each group the
  // paths are alphabetical.
  std::ranges::sort(paths, {}, [](const std::string& path) {
    return std::pair(path.find("-Bold.") == std::string::npos, path);
  });
  return paths;
}

void FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallbacks() {
  FontFallbacks::AddWhenNeeded([] {
    constexpr float closer = -0.1f;  // letter spacing, as a share of the font size
    const std::vector<std::string> paths = PathsToOSFonts();
    // Must precede "NotoSans", which these paths contain as well: the files are first added with
    // the closer spacing, and only later with 0.
    GenerateAndApplyGenericFontFallback("NotoSansCJK", paths, closer);
    GenerateAndApplyGenericFontFallback("NotoNaskhArabic-Regular", paths);
    GenerateAndApplyGenericFontFallback("NotoSans", paths);  // finds one file for each of the other scripts
    GenerateAndApplyGenericFontFallback("Arial", paths);
  });
}

bool FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallback(
    std::string_view fontName, std::span<const std::string> pathToOSFonts,
    std::optional<float> normalFontSpacing) {
  // An empty name would be found in every path and add every font.
  if (core::IsBlank(fontName)) return false;
  // Views into the caller's paths, which outlive this call. They keep a path that is listed twice
  // from being added twice.
  std::set<std::string_view> added;
  for (const std::string& path : pathToOSFonts)
    if (core::FindIgnoringCase(path, fontName) != std::string::npos && added.insert(path).second)
      FontFallbacks::Add(path, normalFontSpacing.value_or(0));
  return !added.empty();
}

}  // namespace ui
