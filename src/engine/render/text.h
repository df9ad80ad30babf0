#pragma once

#include "engine/render/renderer.h"

namespace render {

class FontFile;

// The letters for words in the world, as distance fields in one texture. Each is made when it is first used.
class Font {
 public:
  static Font& Standard();
  // The fallback is for characters that the first file lacks.
  Font(const FontFile& file, const FontFile& fallback);

  // Lengths are in units of the text's size, which is the height of a line.
  struct Glyph {
    core::Rect quad, part;  // quad: from the pen on the baseline; part: in the texture
    float advance = 0;
  };
  const Glyph& Get(char32_t character);
  float Kerning(char32_t left, char32_t right);
  float CapHeight() const { return _capHeight; }
  const Texture& Atlas() const { return _atlas; }

 private:
  const FontFile &_file, &_fallback;
  Texture _atlas;
  std::unordered_map<char32_t, Glyph> _glyphs;
  std::unordered_map<uint64_t, float> _kernings;  // by both characters
  int _x = 0, _y = 0, _rowHeight = 0;             // where the next glyph goes
  float _capHeight;  // declared last: measuring it on a glyph uses all of the above
};

// Short words on things in the world, such as scoreboards and walls. Screens have a text engine of their own.
class TextRenderer : public Renderer {
 public:
  enum class Align : uint8_t { Left, Center, Right };
  TextRenderer() { castShadows = false; }
  CLONEABLE(TextRenderer)

  std::string text;
  float size = 1;     // metres from line to line
  float spacing = 0;  // between letters, in units of the size
  core::Color color = core::Color::White;
  Align align = Align::Center;

  core::Vector2 Measure() const;
  core::Bounds WorldBounds() const override;
  void Draw(Recorder& recorder) const override;

 private:
  // Calls `place` with each glyph and the position of its pen. Vertically, the text is centred on the object.
  template <class F>
  void Lay(F&& place) const;
};

}  // namespace render
