#include "engine/render/text.h"

#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/utf8.h"
#include "engine/render/font_file.h"
#include "engine/render/recorder.h"

namespace render {
namespace {

constexpr int AtlasWidth = 2048, AtlasHeight = 1024;  // room for the letters of all languages

}  // namespace

Font::Font(const FontFile& file, const FontFile& fallback)
    : _file(file),
      _fallback(fallback),
      _atlas(AtlasWidth, AtlasHeight, Format::R8),
      _capHeight(Get('H').quad.height - 2 * FontFile::Reach / file.LineHeight()) {}

Font& Font::Standard() {
  static Font font(FontFile::Get("truetype/lato/Lato-Black.ttf"),
                   FontFile::Get("truetype/noto/NotoSansArabic-Bold.ttf"));
  return font;
}

const Font::Glyph& Font::Get(char32_t character) {
  const auto [found, isNew] = _glyphs.try_emplace(character);
  Glyph& glyph = found->second;
  if (!isNew) return glyph;
  const FontFile& file = _file.Has(character) ? _file : _fallback;
  const auto letters = file.Shape({&character, 1}, 0, 1, FontFile::Direction::Unshaped);
  if (letters.empty()) return glyph;
  const float unit = 1 / file.LineHeight();
  glyph.advance = letters[0].advance * unit;

  const core::Rect box = file.BoxOf(letters[0].index);
  const auto [width, height, pixels] = file.Draw(letters[0].index, box);
  if (pixels.empty()) return glyph;  // a space
  if (_x + width > AtlasWidth) {
    _x = 0;
    _y += _rowHeight + 1;
    _rowHeight = 0;
  }
  if (_y + height > AtlasHeight) {
    logging::Warning("The font's texture is full", {});
    return glyph;
  }
  for (int row = 0; row < height; ++row)
    std::memcpy(_atlas.Row(_y + height - 1 - row).data() + _x, &pixels[size_t(row * width)], size_t(width));
  _atlas.Changed(_y - 1, height + 2);  // with the clear rows around, for smooth edges
  glyph.quad = {box.x * unit, box.y * unit, box.width * unit, box.height * unit};
  glyph.part = {float(_x) / AtlasWidth, float(_y) / AtlasHeight, float(width) / AtlasWidth,
                float(height) / AtlasHeight};
  _x += width + 1;
  _rowHeight = std::max(_rowHeight, height);
  return glyph;
}

// Returns how much closer (below 0) or farther two neighbours are than their advances say.
float Font::Kerning(char32_t left, char32_t right) {
  const auto [found, isNew] = _kernings.try_emplace(uint64_t(left) << 32 | right);
  if (!isNew || !_file.Has(left) || !_file.Has(right)) return found->second;
  const float alone = Get(left).advance;
  const char32_t pair[] = {left, right};
  const auto letters = _file.Shape({pair, 2}, 0, 2, FontFile::Direction::LeftToRight);
  if (letters.size() == 2) found->second = letters[0].advance / _file.LineHeight() - alone;
  return found->second;
}

template <class F>
void TextRenderer::Lay(F&& place) const {
  Font& letters = Font::Standard();
  const auto lines = std::ranges::count(text, '\n') + 1;
  float y = float(lines - 1) / 2 - letters.CapHeight() / 2;
  std::string_view left = text;
  while (true) {
    const size_t end = std::min(left.find('\n'), left.size());
    const std::u32string line = core::utf8::Characters(left.substr(0, end));
    float width = -spacing;
    for (size_t i = 0; i < line.size(); ++i)
      width += letters.Get(line[i]).advance + spacing + (i ? letters.Kerning(line[i - 1], line[i]) : 0);
    float x = align == Align::Left ? 0 : align == Align::Center ? -width / 2 : -width;
    for (size_t i = 0; i < line.size(); ++i) {
      if (i) x += letters.Kerning(line[i - 1], line[i]);
      const Font::Glyph& glyph = letters.Get(line[i]);
      place(glyph, core::Vector2{x, y} * size);
      x += glyph.advance + spacing;
    }
    if (end == left.size()) break;
    left.remove_prefix(end + 1);
    y -= 1;
  }
}

core::Vector2 TextRenderer::Measure() const {
  core::Vector2 low, high;
  Lay([&](const Font::Glyph& glyph, core::Vector2 pen) {
    low = Min(low, pen);
    high = Max(high, pen + core::Vector2{glyph.advance, 1} * size);
  });
  return high - low;
}

core::Bounds TextRenderer::WorldBounds() const {
  const core::Vector2 extent = Measure();  // on both sides, to cover every alignment
  return Transformed({{}, {extent.x, extent.y, 0}}, GetTransform().LocalToWorld());
}

void TextRenderer::Draw(Recorder& recorder) const {
  static const auto material = [] {
    auto made = std::make_shared<Material>(Glow(), Queue::Transparent);
    made->SetFloat("_DistanceField", 1);
    return made;
  }();
  auto& corners = recorder.Corners();
  const auto bytes = color.Bytes();
  Lay([&](const Font::Glyph& glyph, core::Vector2 pen) {
    if (glyph.part.width == 0) return;
    for (const auto& [x, y] : {std::pair(0.f, 0.f), {0.f, 1.f}, {1.f, 0.f}, {1.f, 1.f}}) {
      const core::Vector2 at =
          pen +
          core::Vector2{glyph.quad.x + x * glyph.quad.width, glyph.quad.y + y * glyph.quad.height} * size;
      corners.push_back({GetTransform().ToWorld({at.x, at.y, 0}),
                         {glyph.part.x + x * glyph.part.width, glyph.part.y + y * glyph.part.height},
                         bytes});
    }
  });
  recorder.AddQuads(*this, GetTransform().Position(), material, &Font::Standard().Atlas());
}

}  // namespace render
