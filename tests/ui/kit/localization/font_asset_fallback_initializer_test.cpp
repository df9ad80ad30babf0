/*
 * Checks that generic fallback fonts supply letters which the game's own font may lack, and how a
 * font file is chosen by name. Fallbacks are state shared by the whole process, so each test
 * clears them at its end.
 */
#include "ui/kit/localization/font_asset_fallback_initializer.h"

#include <gtest/gtest.h>

#include "engine/ui/font.h"
#include "engine/ui/font_fallbacks.h"

namespace ui {
namespace {

using Fallbacks = FontAssetFallbackInitializer;

TEST(FontAssetFallback, NamesInAnyScriptCanBeRead) {
  Fallbacks::GenerateAndApplyGenericFontFallbacks();
  // Glyph 0 is what a font shows for a letter it doesn't have.
  for (const char32_t* name : {U"ไทย", U"עברית", U"हिन्दी", U"ქართული"})
    for (const auto& letter : Font::Black().Shape(name, Font::Direction::LeftToRight))
      EXPECT_NE(letter.glyph->index, 0u) << letter.character;
  FontFallbacks::Clear();
}

TEST(FontAssetFallback, FilesAreFoundByAPartOfTheirPath) {
  const std::vector<std::string> paths{"/fonts/NotoSansThai.ttf", "/fonts/notosans/x.ttf"};
  // Case is ignored. An empty or blank name must find nothing, although an empty text is part of
  // every path.
  for (const auto& [name, isFound] :
       {std::pair("NOTOSANS", true), {"NotoSansCJK", false}, {"", false}, {" ", false}})
    EXPECT_EQ(Fallbacks::GenerateAndApplyGenericFontFallback(name, paths), isFound) << name;
  FontFallbacks::Clear();
}

}  // namespace
}  // namespace ui
