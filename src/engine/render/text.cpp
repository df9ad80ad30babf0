#include "engine/render/text.h"

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/utf8.h"
#include "engine/render/recorder.h"

#define STB_TRUETYPE_IMPLEMENTATION
#define STBTT_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_truetype.h>
#pragma GCC diagnostic pop

namespace render {
namespace {

constexpr int AtlasSize = 1024;
constexpr float PixelsHigh = 56;  // a glyph's font size in the atlas
constexpr int Border = 6;         // pixels around a glyph over which its distance field fades

}  // namespace

struct Font::File {
  explicit File(const std::filesystem::path& path) {
    std::ifstream in(path, std::ios::binary);
    data.assign(std::istreambuf_iterator<char>(in), {});
    const auto* bytes = reinterpret_cast<const unsigned char*>(data.data());
    if (data.size() < 12 || !stbtt_InitFont(&info, bytes, stbtt_GetFontOffsetForIndex(bytes, 0)))
      throw core::Format(path.string() + " is no font");
    scale = stbtt_ScaleForPixelHeight(&info, PixelsHigh);
  }
  std::string data;
  stbtt_fontinfo info;
  float scale;
};

Font::Font(const std::filesystem::path& path) : _file(std::make_unique<File>(path)) {
  _atlas = std::make_shared<Texture>(AtlasSize, AtlasSize, Format::R8);
  _capHeight = Get('H').quad.height - 2 * Border / PixelsHigh;
}

Font::~Font() = default;

void Font::SetFallbackFont(const std::filesystem::path& file) { _standIn = std::make_unique<File>(file); }

const std::shared_ptr<Font>& Font::Standard() {
  static const std::shared_ptr<Font> font = [] {
    std::shared_ptr<Font> letters;
    try {
      letters = std::make_shared<Font>("/usr/share/fonts/truetype/lato/Lato-Black.ttf");
      letters->SetFallbackFont("/usr/share/fonts/truetype/noto/NotoSansArabic-Bold.ttf");
    } catch (const core::Error& error) {
      logging::Error("Letters are missing in the world: {reason}", {error.what()});
    }
    return letters;
  }();
  return font;
}

const Font::Glyph& Font::Get(char32_t character) {
  const auto [found, isNew] = _glyphs.try_emplace(character);
  Glyph& glyph = found->second;
  if (!isNew) return glyph;
  const File* file = _file.get();
  int index = stbtt_FindGlyphIndex(&file->info, int(character));
  if (index == 0 && _standIn) {
    file = _standIn.get();
    index = stbtt_FindGlyphIndex(&file->info, int(character));
  }
  int advance = 0, bearing = 0;
  stbtt_GetGlyphHMetrics(&file->info, index, &advance, &bearing);
  glyph.advance = float(advance) * file->scale / PixelsHigh;

  int width = 0, height = 0, left = 0, top = 0;
  constexpr unsigned char Edge = 128;
  const std::unique_ptr<unsigned char, void (*)(unsigned char*)> field(
      stbtt_GetGlyphSDF(&file->info, file->scale, index, Border, Edge, float(Edge) / Border, &width, &height,
                        &left, &top),
      [](unsigned char* pixels) { stbtt_FreeSDF(pixels, nullptr); });
  if (!field) return glyph;  // a space
  if (_x + width > AtlasSize) {
    _x = 0;
    _y += _rowHeight + 1;
    _rowHeight = 0;
  }
  if (_y + height > AtlasSize) {
    logging::Warning("The font's texture is full", {});
    return glyph;
  }
  for (int row = 0; row < height; ++row)
    std::memcpy(_atlas->Row(_y + height - 1 - row).data() + _x, field.get() + row * width, size_t(width));
  _atlas->Changed(_y, height);
  glyph.quad = {float(left) / PixelsHigh, float(-top - height) / PixelsHigh, float(width) / PixelsHigh,
                float(height) / PixelsHigh};
  glyph.part = {float(_x) / AtlasSize, float(_y) / AtlasSize, float(width) / AtlasSize,
                float(height) / AtlasSize};
  _x += width + 1;
  _rowHeight = std::max(_rowHeight, height);
  return glyph;
}

float Font::Kerning(char32_t left, char32_t right) const {
  return float(stbtt_GetCodepointKernAdvance(&_file->info, int(left), int(right))) * _file->scale /
         PixelsHigh;
}

template <class F>
void TextRenderer::Lay(F&& place) const {
  Font* letters = GetFont();
  if (!letters) return;
  const auto lines = std::ranges::count(text, '\n') + 1;
  float y = float(lines - 1) / 2 - letters->CapHeight() / 2;
  std::string_view left = text;
  while (true) {
    const size_t end = std::min(left.find('\n'), left.size());
    const std::u32string line = core::utf8::Characters(left.substr(0, end));
    float width = -spacing;
    for (size_t i = 0; i < line.size(); ++i)
      width += letters->Get(line[i]).advance + spacing + (i ? letters->Kerning(line[i - 1], line[i]) : 0);
    float x = align == Align::Left ? 0 : align == Align::Center ? -width / 2 : -width;
    for (size_t i = 0; i < line.size(); ++i) {
      if (i) x += letters->Kerning(line[i - 1], line[i]);
      const Font::Glyph& glyph = letters->Get(line[i]);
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
  if (!GetFont()) return;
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
  recorder.AddQuads(*this, GetTransform().Position(), material, GetFont()->Atlas().get());
}

}  // namespace render
