#pragma once

#include "engine/render/renderer.h"

namespace render {

// The letters of a font file as distance fields in one texture, each made when it is first used.
class Font {
 public:
  explicit Font(const std::filesystem::path& file);  // throws core::Format if the file is no font
  ~Font();
  static const std::shared_ptr<Font>& Standard();  // null, which is logged, if this machine lacks the file
  // Another font's file, for the letters that this one lacks.
  void SetFallbackFont(const std::filesystem::path& file);

  struct Glyph {
    core::Rect quad, part;  // quad: in font sizes, from the pen on the baseline; part: in the texture
    float advance = 0;
  };
  const Glyph& Get(char32_t character);
  float Kerning(char32_t left, char32_t right) const;
  float CapHeight() const { return _capHeight; }
  const std::shared_ptr<Texture>& Atlas() const { return _atlas; }

 private:
  struct File;
  std::unique_ptr<File> _file, _standIn;
  std::shared_ptr<Texture> _atlas;
  std::unordered_map<char32_t, Glyph> _glyphs;
  float _capHeight = 0.7f;
  int _x = 0, _y = 0, _rowHeight = 0;  // where the next glyph goes
};

// Short words on things in the world, such as scoreboards and walls. Screens have a text engine of their own.
class TextRenderer : public Renderer {
 public:
  enum class Align : uint8_t { Left, Center, Right };
  TextRenderer() { castShadows = false; }
  CLONEABLE(TextRenderer)

  std::string text;
  std::shared_ptr<Font> font;  // null: the standard one
  float size = 1;              // metres from line to line
  float spacing = 0;           // between letters, in units of the size
  core::Color color = core::Color::White;
  Align align = Align::Center;

  core::Vector2 Measure() const;
  core::Bounds WorldBounds() const override;
  void Draw(Recorder& recorder) const override;

 private:
  Font* GetFont() const { return font ? font.get() : Font::Standard().get(); }
  // Calls `place` with each glyph and the position of its pen. Vertically, the text is centred on the object.
  template <class F>
  void Lay(F&& place) const;
};

}  // namespace render
