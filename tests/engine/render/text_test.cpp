#include "engine/render/text.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"

namespace render {
namespace {

struct TextRendererTest : core::EngineTest {};

TEST_F(TextRendererTest, WordsKeepTheirWidth) {
  auto& words = core::SceneObject::Create("Words").Add<TextRenderer>();
  const struct {
    const char* text;
    float width;
  } cases[] = {{"23.41 m/s", 3.769f}, {"CHAMPION’S AVATAR", 8.722f}, {"ﻆﺤﻟﺍ ﺔﻠﺠﻋ", 2.179f}};
  for (const auto& [text, width] : cases) {
    words.text = text;
    EXPECT_NEAR(words.Measure().x, width, 0.02f) << text;
  }
}

// A player may change the language as often as they like.
TEST_F(TextRendererTest, TheLettersOfAllLanguagesFitIntoOneTexture) {
  const auto expectLetters = [](char32_t first, char32_t last) {
    for (char32_t c = first; c <= last; ++c)
      EXPECT_GT(Font::Standard().Get(c).part.width, 0) << "U+" << std::hex << uint32_t(c);
  };
  expectLetters('!', '~');
  expectLetters(0xC0, 0xFF);      // accented
  expectLetters(0xFE8D, 0xFEFC);  // Arabic, as they look when joined
}

}  // namespace
}  // namespace render
