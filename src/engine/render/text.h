#pragma once

#include "engine/render/renderer.h"

namespace render {

// The letters of a font file as distance fields in one texture, each made when it is first used.
class Font {
 public:
  explicit Font(const std::filesystem::path& file);  // throws core::Format when it is no font
  ~Font();
  static const std::shared_ptr<Font>& Standard();  // null when the machine lacks it; that is logged
  // Another font's file, for the letters that this one lacks.
  void SetStandIn(const std::filesystem::path& file);

  struct Glyph {
    core::Rect quad, part;  // in units of the font size, from the pen on the baseline; in the texture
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
  // Calls with each glyph and where its pen stands, lines centred around the object's height.
  template <class F>
  void Lay(F&& place) const;
};

}  // namespace render
