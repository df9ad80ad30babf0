#pragma once

#include "engine/render/font_file.h"
#include "engine/ui/atlas.h"

namespace ui {

// A letter's shape. Its distance field is made and packed when it is first drawn.
struct Glyph {
  const render::FontFile* file = nullptr;
  uint32_t index = 0;
  core::Rect box;  // the field's rectangle, from the pen on the baseline, in units of the font size
  const Picture& Field();

 private:
  Atlas::Place _field;
};

// A font, with others that stand in for the characters it lacks.
class Font {
 public:
  static constexpr float Reach = render::FontFile::Reach;  // no outline can be wider
  static constexpr float LineHeight = 1.2f, CapHeight = 0.72f;

  // `files` are in order of preference; "file.ttc#2" is one font of a collection. Missing ones are logged.
  explicit Font(std::vector<std::string> files);
  ~Font();

  static Font& Black();  // titles, names, buttons
  static Font& Bold();   // running text

  // Chinese characters look different in each language: "ja", "ko", "zh-hans" or "zh-hant".
  static void SetLanguage(std::string_view language);

  struct Shaped {
    Glyph* glyph;
    uint32_t character;  // the first character that it shows, as an index into the text
    float advance;
    core::Vector2 offset;
  };
  using Direction = render::FontFile::Direction;
  // Returns glyphs from left to right, in units of the font size. Shaping the same text again is a look-up.
  const std::vector<Shaped>& Shape(std::u32string_view text, Direction direction);

 private:
  size_t FileFor(char32_t character);

  std::vector<const render::FontFile*> _files;
  std::unordered_map<std::u32string, std::vector<Shaped>> _shaped;
  std::unordered_map<char32_t, uint8_t> _fileOf;
};

}  // namespace ui
