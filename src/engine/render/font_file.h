#pragma once

#include "engine/core/rect.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace render {

// The letters of one font file, for the screens and for words in the world. All lengths are in units of the
// font size. For the main thread.
class FontFile {
 public:
  // How far around a letter its distance field reaches.
  static constexpr float Reach = 10.f / 64;

  // Returns one of this machine's fonts: "folder/name.ttf", or "folder/name.ttc#2" for one font of a
  // collection. Absolute paths are accepted, too. Each file is opened once. If a file is missing, this is
  // logged, and its font has no letters.
  static const FontFile& Get(const std::string& name);

  FontFile(const std::string& path, int number);
  ~FontFile();
  FontFile(const FontFile&) = delete;

  bool Has(char32_t character) const;
  float LineHeight() const { return _lineHeight; }  // as the font's makers recommend it

  // How characters are laid side by side.
  enum class Direction : uint8_t {
    LeftToRight,
    RightToLeft,
    Unshaped  // one after the other, whatever they are: no joining, no kerning
  };
  struct Letter {
    uint32_t index;      // in the file
    uint32_t character;  // the first character that it shows, as an index into the text
    float advance;
    core::Vector2 offset;
  };
  // Returns the letters for a part of the text, from left to right. The characters around that part decide how
  // its ends join. Valid until the next call.
  std::span<const Letter> Shape(std::u32string_view text, size_t first, size_t end,
                                Direction direction) const;

  // Returns the rectangle of a letter's distance field, from the pen on the baseline. It is empty if there is
  // nothing to see.
  core::Rect BoxOf(uint32_t letter) const;

  // A picture of how far each pixel is from the letter's edge. The edge is at 128, higher values are inside.
  struct Field {
    int width = 0, height = 0;
    std::span<const uint8_t> pixels;  // rows from the top down
  };
  // Draws a letter's distance field; `box` comes from BoxOf. Valid until the next call.
  Field Draw(uint32_t letter, const core::Rect& box) const;

 private:
  FT_FaceRec_* _face = nullptr;
  hb_font_t* _font = nullptr;
  float _unit = 1, _lineHeight = 1;
};

}  // namespace render
