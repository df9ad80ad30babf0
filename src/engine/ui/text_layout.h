#pragma once

#include "engine/ui/font.h"
#include "engine/ui/sprite.h"
#include "engine/ui/surface.h"

namespace ui {

enum class Align : uint8_t { Left, Center, Right };
enum class VerticalAlign : uint8_t { Top, Middle, Bottom };

// How letters are painted. Widths are in layout units at full size and shrink with the text.
struct TextLook {
  Fill fill;  // across each line
  float outline = 0;
  core::Color outlineColor;
  float shadow = 0;  // how far below the letters it lies
  core::Color shadowColor;
};

struct TextStyle {
  Font* font = nullptr;  // null: Lato Bold
  float size = 44;
  float spacing = 0;      // between letters, in layout units
  float lineSpacing = 1;  // times the font's line height
  bool capitals = false;  // shows all letters as capitals

  // Text that doesn't fit first shrinks, but at most to this share of its size.
  float leastScale = 0.7f;
  // Late: wraps if shrinking isn't enough. Early: wraps before shrinking. What still doesn't fit ends in "…".
  enum class Wrap : uint8_t { Never, Late, Early };
  Wrap wrap = Wrap::Never;
  bool cut = true;  // false: text that doesn't fit sticks out instead

  Align align = Align::Center;
  VerticalAlign verticalAlign = VerticalAlign::Middle;
};

// A text to lay out. Plain text is in reading order, and its writing direction follows from its letters.
// Prepared text is ordered already: it is laid out as it is, from the right with `fromRight`.
struct Writing {
  std::string text;
  bool tags = true;  // false for what players wrote
  bool prepared = false, fromRight = false;
  bool operator==(const Writing&) const = default;
};

// The letters of a text in their places. Needs no graphics context, and knows nothing about how letters are
// painted: screens and things in the world share it.
class TextLayout {
 public:
  struct Letter {
    Glyph* glyph = nullptr;
    std::shared_ptr<Sprite> sprite;  // instead of a glyph
    core::Vector2 pen;               // on the baseline, from the middle of the room
    float size = 0;
    std::optional<core::Color> color;  // if a tag sets one
    uint32_t character = 0, line = 0;
  };
  struct Line {
    float left = 0, width = 0, baseline = 0, size = 0;
  };

  TextLayout() = default;
  // `room` is the space for the text, infinite where there is no limit.
  TextLayout(const Writing& writing, const TextStyle& style, core::Vector2 room);

  const std::vector<Letter>& Letters() const { return _letters; }
  const std::vector<Line>& Lines() const { return _lines; }
  core::Vector2 Size() const { return _size; }  // what it takes up
  float Scale() const { return _scale; }        // by which it shrank
  bool IsCut() const { return _cut; }
  size_t CharacterCount() const { return _characterCount; }  // tags not counted

 private:
  std::vector<Letter> _letters;
  std::vector<Line> _lines;
  core::Vector2 _size;
  float _scale = 1;
  bool _cut = false;
  size_t _characterCount = 0;
};

}  // namespace ui
