#pragma once

#include "engine/ui/atlas.h"

namespace ui {

class FontFile;

// A letter's shape. Its distance field is made and packed when it is first drawn.
struct Glyph {
  const FontFile* file = nullptr;
  uint32_t index = 0;
  core::Rect box;  // the field's rectangle, from the pen on the baseline, in units of the font size
  const Picture& Field();

 private:
  Picture _field;
  int _generation = 0;
};

// A font, with others that stand in for the characters it lacks.
class Font {
 public:
  // How far around a letter its field reaches, in units of the font size: no outline can be wider.
  static constexpr float Reach = 10.f / 64;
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
  // How the characters are to be laid side by side.
  enum class Direction : uint8_t {
    LeftToRight,
    RightToLeft,
    Unshaped  // one after the other, whatever they are: no joining, no kerning
  };
  // Returns glyphs from left to right, in units of the font size. Shaping the same text again is a look-up.
  const std::vector<Shaped>& Shape(std::u32string_view text, Direction direction);

 private:
  size_t FileFor(char32_t character);
  void Shape(std::u32string_view text, size_t first, size_t end, const FontFile& file, Direction direction,
             std::vector<Shaped>& into);

  std::vector<const FontFile*> _files;
  std::unordered_map<std::u32string, std::vector<Shaped>> _shaped;
  std::unordered_map<char32_t, uint8_t> _fileOf;
};

}  // namespace ui
