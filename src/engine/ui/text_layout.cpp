/*
 * Turns a text into placed letters, in lines that fit a room. Composer parses the tags, shapes the
 * characters into runs once and sums up an advance for each character; breaking lines for another
 * width then only adds up these numbers. TextLayout tries scales and wraps until the lines fit,
 * cuts what is still too long if the style allows it, and has Composer place the glyphs of each
 * line. Composer measures without the scale, so the room is divided by it and results are
 * multiplied by it. Positions are relative to the middle of the room, y up.
 */
#include "engine/ui/text_layout.h"

#include <fribidi/fribidi.h>

#include "engine/core/utf8.h"
#include "engine/ui/markup.h"

namespace ui {

using core::Vector2;

namespace {

bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x200B || c == 0x3000; }

bool BreaksAnywhere(char32_t c) {  // Chinese characters, kana; Korean has spaces
  return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) ||
         (c >= 0x20000 && c < 0x30000);
}

bool MayBreak(char32_t before, char32_t after) {
  constexpr std::u32string_view NeverFirst =
      U"、。，．・：；？！ー）］｝」』】〉》〕ぁぃぅぇぉっゃゅょァィゥェォッャュョ々…‥!?,.:;)]}%";
  constexpr std::u32string_view NeverLast = U"（［｛「『【〈《〔([{";
  // A break comes after the last of several spaces, never before one, so spaces stay at the end of
  // the line, where they take no width.
  if (IsSpace(after)) return false;
  if (IsSpace(before)) return true;
  if (before == '-') return after < '0' || after > '9';  // a score such as 4-4 stays together
  if (!BreaksAnywhere(before) && !BreaksAnywhere(after)) return false;
  // Next to Chinese characters or kana, a full stop doesn't begin a line and an opening bracket
  // doesn't end one.
  return NeverFirst.find(after) == NeverFirst.npos && NeverLast.find(before) == NeverLast.npos;
}

// Returns true for Arabic that still has to be shaped and ordered, such as a player's name. Prepared texts
// consist of presentation forms.
bool IsUnprepared(std::u32string_view text) {
  bool raw = false;
  for (const char32_t c : text) {
    // One presentation form settles it, even after raw letters.
    if ((c >= 0xFB50 && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF)) return false;
    raw |= c >= 0x621 && c < 0x64B;
  }
  return raw;
}

// Measures a text once in its own size, then puts it into lines for any width.
class Composer {
 public:
  Composer(const Writing& writing, const TextStyle& style)
      : _style(style), _font(style.font ? *style.font : Font::Bold()), _marked(writing.text, writing.tags) {
    if (style.capitals)
      _marked.characters = core::utf8::Characters(core::utf8::ToUpper(core::utf8::Text(_marked.characters)));
    const std::u32string& text = _marked.characters;
    _advance.resize(text.size());
    // Prepared text whose Arabic is all raw is ordered and shaped here after all.
    const bool asItStands = writing.prepared && !IsUnprepared(text);
    // The `<=` gives a paragraph after a final line break too: "ab\n" yields 0 to 2 and an empty
    // one at 3.
    for (size_t first = 0; first <= text.size();) {
      const size_t end = std::min(text.find('\n', first), text.size());
      // Comes before AddRuns, which may correct the direction of the last paragraph.
      _paragraphs.push_back({first, end, asItStands && writing.fromRight});
      AddRuns(first, end, asItStands, writing.fromRight);
      first = end + 1;
    }
  }

  struct Line {
    size_t first, end;
    float width;
    bool fromRight;
    bool cut = false;
  };

  std::vector<Line> Lines(float room) const {
    std::vector<Line> lines;
    const std::u32string& text = _marked.characters;
    for (const Paragraph& paragraph : _paragraphs) {
      size_t first = paragraph.first, lastBreak = first;
      float width = 0;
      for (size_t i = first; i < paragraph.end; ++i) {
        // Comes before the width test, so that a line can end right before this character.
        if (i > first && MayBreak(text[i - 1], text[i])) lastBreak = i;
        // Spaces may stick out. A line takes at least one character, or a narrow room would give
        // empty lines.
        if (width + _advance[i] > room && !IsSpace(text[i]) && i > first) {
          const size_t end = lastBreak > first ? lastBreak : i;
          lines.push_back(MakeLine(first, end, paragraph.fromRight));
          first = lastBreak = end;
          // What moves to the next line: with 10 for each character and a room of 50, "aa bbb"
          // breaks before the first b, and 20 is carried over.
          width = std::accumulate(_advance.begin() + long(first), _advance.begin() + long(i), 0.f);
        }
        width += _advance[i];
      }
      lines.push_back(MakeLine(first, paragraph.end, paragraph.fromRight));
    }
    return lines;
  }

  // Takes characters off the end until "…" fits behind them.
  void Cut(Line& line, float room) const {
    const float dots = Dots().advance * _style.size;
    while (line.end > line.first && Width(line.first, line.end) + dots > room) --line.end;
    // Measures again and drops spaces before the dots. The width and `cut` are set afterwards,
    // because this overwrites the whole line.
    line = MakeLine(line.first, line.end, line.fromRight);
    line.width += dots;
    line.cut = true;
  }

  float SizeOf(const Line& line) const {  // of its largest letters
    // An empty line gets the height of the plain style.
    float size = line.first == line.end ? _style.size : 0;
    for (size_t i = line.first; i < line.end; ++i) size = std::max(size, SizeAt(i));
    return size;
  }

  // Calls `place` with each glyph, from left to right, and the position of its pen.
  template <class F>
  void Place(const Line& line, F&& place) const {
    std::vector<const Run*> runs;
    uint8_t highest = 0;
    for (const Run& run : _runs)
      if (run.first < line.end && run.end > line.first) {
        runs.push_back(&run);
        highest = std::max(highest, run.level);
      }
    // The reordering of the Unicode bidirectional algorithm, applied to whole runs: each stretch
    // of at least this level is turned round, from the highest level down. Levels 1, 2, 1 end up
    // as third, second, first, while the glyphs within a run already go from left to right.
    for (uint8_t level = highest; level > 0; --level)
      for (size_t i = 0; i < runs.size(); ++i) {
        size_t end = i;
        while (end < runs.size() && runs[end]->level >= level) ++end;
        if (end > i) std::reverse(runs.begin() + long(i), runs.begin() + long(end));
        i = end;
      }
    float x = 0;
    const auto dots = [&] {
      const Font::Shaped shaped = Dots();
      if (!shaped.glyph) return;
      place(shaped, line.end ? line.end - 1 : 0, x, _style.size);
      x += shaped.advance * _style.size;
    };
    // The end of such a text is on the left.
    if (line.cut && line.fromRight) dots();
    for (const Run* run : runs)
      for (const Font::Shaped& shaped : run->glyphs) {
        if (shaped.character < line.first || shaped.character >= line.end) continue;
        const float size = SizeAt(shaped.character);
        place(shaped, shaped.character, x, size);
        // Must add up as `_advance` does in AddRuns, or lines would differ from their measured
        // width.
        x += shaped.advance * size + SpacingAt(shaped.character);
      }
    if (line.cut && !line.fromRight) dots();
  }

  const MarkedText::Style& StyleAt(size_t i) const { return _marked.styles[_marked.styleOf[i]]; }
  size_t Count() const { return _marked.characters.size(); }

 private:
  struct Paragraph {
    size_t first, end;
    bool fromRight;
  };
  struct Run {
    size_t first, end;
    uint8_t level;
    std::vector<Font::Shaped> glyphs;
  };

  float SizeAt(size_t i) const {
    const auto& style = StyleAt(i);
    return style.size > 0 ? style.size : _style.size * style.sizeShare;
  }
  float SpacingAt(size_t i) const { return _style.spacing + StyleAt(i).spacing; }
  Font::Shaped Dots() const {  // nothing where no font is installed
    const auto& shaped = _font.Shape(U"…", Font::Direction::LeftToRight);
    return shaped.empty() ? Font::Shaped{} : shaped.front();
  }

  void AddRuns(size_t first, size_t end, bool asItStands, bool fromRight) {
    if (first == end) return;
    const std::u32string_view text = std::u32string_view(_marked.characters).substr(first, end - first);
    std::vector<FriBidiLevel> levels(text.size(), asItStands && fromRight);
    // Below 0x590 nothing is written from the right, so the levels stay 0.
    if (!asItStands && std::ranges::any_of(text, [](char32_t c) { return c >= 0x590; })) {
      const auto length = FriBidiStrIndex(text.size());
      const auto* characters = reinterpret_cast<const FriBidiChar*>(text.data());
      std::vector<FriBidiCharType> types(text.size());
      std::vector<FriBidiBracketType> brackets(text.size());
      fribidi_get_bidi_types(characters, length, types.data());
      fribidi_get_bracket_types(characters, length, types.data(), brackets.data());
      // Lets the first character with a clear direction decide; the call stores the result here.
      FriBidiParType base = FRIBIDI_PAR_ON;
      if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &base, levels.data()))
        throw std::bad_alloc();
      _paragraphs.back().fromRight = FRIBIDI_IS_RTL(base);
    }
    for (size_t i = 0; i < text.size();) {
      const auto& style = StyleAt(first + i);
      size_t next = i + 1;
      // A run has one level and one weight, and a sprite is a run of its own.
      while (next < text.size() && !style.sprite && levels[next] == levels[i] &&
             !StyleAt(first + next).sprite && StyleAt(first + next).bold == style.bold)
        ++next;
      Run& run = _runs.emplace_back(Run{first + i, first + next, uint8_t(levels[i]), {}});
      if (style.sprite) {
        const Vector2 size = style.sprite->Size();
        // A null glyph marks a sprite. One twice as wide as high takes 2 * 1.05 + 2 * 0.06 = 2.22
        // font sizes.
        run.glyphs.push_back(
            {nullptr, uint32_t(first + i), size.x / size.y * SpriteHeight + 2 * SpriteGap, {SpriteGap, 0}});
      } else {
        using enum Font::Direction;
        const bool toLeft = levels[i] % 2;
        Font& font = style.bold ? Font::Black() : _font;
        run.glyphs = font.Shape(text.substr(i, next - i), asItStands && fromRight ? Unshaped
                                                          : toLeft                ? RightToLeft
                                                                                  : LeftToRight);
        // Shape counts from the start of the run, the rest of the code from the start of the text.
        for (Font::Shaped& shaped : run.glyphs) shaped.character += uint32_t(first + i);
        // Place goes from left to right, so the last character has to come first.
        if (asItStands && fromRight) std::ranges::reverse(run.glyphs);
      }
      // Adds up, as one character may have several glyphs; one without a glyph of its own keeps 0.
      for (const Font::Shaped& shaped : run.glyphs)
        _advance[shaped.character] += shaped.advance * SizeAt(shaped.character) + SpacingAt(shaped.character);
      i = next;
    }
  }

  float Width(size_t first, size_t end) const {
    while (end > first && IsSpace(_marked.characters[end - 1])) --end;
    const float width = std::accumulate(_advance.begin() + long(first), _advance.begin() + long(end), 0.f);
    // The spacing after the last letter would push centred text aside.
    return end > first ? width - SpacingAt(end - 1) : 0;
  }
  Line MakeLine(size_t first, size_t end, bool fromRight) const {
    while (end > first && IsSpace(_marked.characters[end - 1])) --end;
    return {first, end, Width(first, end), fromRight};
  }

 public:
  static constexpr float SpriteHeight = 1.05f, SpriteGap = 0.06f;  // in units of the font size

 private:
  // Not copied, so the style has to outlive the composer.
  const TextStyle& _style;
  Font& _font;
  MarkedText _marked;
  std::vector<Paragraph> _paragraphs;
  std::vector<Run> _runs;
  std::vector<float> _advance;  // of each character
};

}  // namespace

TextLayout::TextLayout(const Writing& writing, const TextStyle& style, Vector2 room) {
  if (writing.text.empty()) return;
  constexpr float NoLimit = std::numeric_limits<float>::infinity();
  const Composer composer(writing, style);
  _characterCount = composer.Count();

  const auto heightOf = [&](const Composer::Line& line) {
    return composer.SizeOf(line) * Font::LineHeight * style.lineSpacing;
  };
  const auto measure = [&](const std::vector<Composer::Line>& lines) {
    Vector2 size;
    for (const auto& line : lines) size = {std::max(size.x, line.width), size.y + heightOf(line)};
    return size;
  };
  // Returns the scale at which the lines fit. A single line needs only the height of its letters.
  const auto share = [&](const std::vector<Composer::Line>& lines) {
    const Vector2 size = measure(lines);
    const float height = lines.size() == 1 ? size.y * 0.7f : size.y;
    return std::min({1.f, room.x / std::max(size.x, 1e-3f), room.y / std::max(height, 1e-3f)});
  };
  constexpr float Rounding = 1e-4f;
  const auto fits = [&](const std::vector<Composer::Line>& lines, float scale) {
    return share(lines) >= scale - Rounding;
  };

  using Wrap = TextStyle::Wrap;
  std::vector<Composer::Line> lines = composer.Lines(NoLimit);
  if (const float shrunk = share(lines); shrunk < 1) {
    // Late wraps only if shrinking alone would go below `leastScale`.
    if (style.wrap == Wrap::Never || (style.wrap == Wrap::Late && shrunk >= style.leastScale)) {
      _scale = std::max(shrunk, style.leastScale);
    } else {
      constexpr int Steps = 6;
      // The first scale that fits is the largest of seven: with a `leastScale` of 0.7, they are 1,
      // 0.95, 0.9 and so on. If none fits, the last one stays.
      for (int step = 0; step <= Steps; ++step) {
        _scale = core::Lerp(1, style.leastScale, float(step) / Steps);
        // A room of 200 at a scale of 0.8 holds 250 unscaled.
        lines = composer.Lines(room.x / _scale);
        if (fits(lines, _scale)) break;
      }
    }
  }
  if (style.cut && !fits(lines, _scale)) {
    float height = 0;
    size_t shown = 0;
    while (shown < lines.size() &&
           (shown == 0 || (height + heightOf(lines[shown])) * _scale <= room.y * (1 + Rounding)))
      height += heightOf(lines[shown++]);
    _cut = shown < lines.size();
    lines.resize(shown);
    // Dots also go to the last line when lines below it were dropped.
    for (auto& line : lines)
      if (line.width * _scale > room.x * (1 + Rounding) || (_cut && &line == &lines.back())) {
        composer.Cut(line, room.x / _scale);
        _cut = true;
      }
  }

  _size = measure(lines) * _scale;
  // Measuring passes endless room; the text's own size keeps the positions finite.
  const Vector2 within{std::isfinite(room.x) ? room.x : _size.x, std::isfinite(room.y) ? room.y : _size.y};
  // At the bottom, a text 40 high in a room of 100 starts at -10 and ends at -50.
  float top = style.verticalAlign == VerticalAlign::Top      ? within.y / 2
              : style.verticalAlign == VerticalAlign::Middle ? _size.y / 2
                                                             : _size.y - within.y / 2;
  for (const auto& line : lines) {
    const float size = composer.SizeOf(line) * _scale, width = line.width * _scale,
                height = heightOf(line) * _scale;
    const float left = style.align == Align::Left     ? -within.x / 2
                       : style.align == Align::Center ? -width / 2
                                                      : within.x / 2 - width;
    // Puts the middle of the capitals on the middle of the line.
    const float baseline = top - height / 2 - size * Font::CapHeight / 2;
    const auto number = uint32_t(_lines.size());
    _lines.push_back({left, width, baseline, size});
    composer.Place(line, [&](const Font::Shaped& shaped, size_t character, float x, float letterSize) {
      const auto& own = composer.StyleAt(character);
      Letter& letter = _letters.emplace_back();
      letter.character = uint32_t(character);
      letter.line = number;
      letter.size = letterSize * _scale;
      letter.pen = Vector2{left, baseline} + (Vector2{x, 0} + shaped.offset * letterSize) * _scale;
      letter.glyph = shaped.glyph;
      letter.color = own.color;
      if (shaped.glyph) return;
      letter.sprite = own.sprite;
      letter.size *= Composer::SpriteHeight;
      // Centres the sprite on the capitals: 105 high beside capitals of 70, it would start 17.5
      // below the baseline.
      letter.pen.y += (letterSize * Font::CapHeight * _scale - letter.size) / 2;
    });
    top -= height;
  }
}

}  // namespace ui
