#include "engine/ui/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <harfbuzz/hb-ot.h>
#include <harfbuzz/hb.h>

#include "engine/core/log.h"
#include "engine/core/utf8.h"
#include "engine/ui/distance_field.h"
#include "engine/ui/font_fallbacks.h"
#include "engine/ui/freetype.h"

namespace ui {
namespace {

constexpr int PixelsHigh = 64;  // the font size in the atlas
constexpr int Border = int(Font::Reach * PixelsHigh);
constexpr size_t KeptTexts = 4000;

const std::string Folder = "/usr/share/fonts/";

}  // namespace

// One font file, read when a character is first looked for in it.
class FontFile {
 public:
  FontFile(const std::string& file, int number) {
    hb_blob_t* blob = hb_blob_create_from_file_or_fail(file.c_str());
    if (!blob || FT_New_Face(FreeType(), file.c_str(), number, &face)) {
      logging::Error("The font {file} is missing", {file});
      hb_blob_destroy(blob);
      return;
    }
    FT_Set_Pixel_Sizes(face, 0, PixelsHigh);
    hb_face_t* shapes = hb_face_create(blob, unsigned(number));
    font = hb_font_create(shapes);
    unit = 1.f / float(hb_face_get_upem(shapes));
    hb_face_destroy(shapes);
    hb_blob_destroy(blob);
  }
  ~FontFile() {
    hb_font_destroy(font);
    if (face) FT_Done_Face(face);
  }
  FontFile(const FontFile&) = delete;

  // Returns the file for "folder/name.ttc#2", shared by all fonts. Only fallbacks have absolute paths.
  static const FontFile& Get(const std::string& name) {
    static std::unordered_map<std::string, FontFile> files;
    const size_t number = name.find('#');
    return files
        .try_emplace(name, (name.starts_with('/') ? "" : Folder) + name.substr(0, number),
                     number < name.size() ? name[number + 1] - '0' : 0)
        .first->second;
  }

  bool Has(char32_t character) const { return face && FT_Get_Char_Index(face, character) != 0; }

  Glyph& GlyphAt(uint32_t index) const {
    const auto [found, isNew] = glyphs.try_emplace(index);
    Glyph& glyph = found->second;
    if (!isNew) return glyph;
    glyph.file = this;
    glyph.index = index;
    hb_glyph_extents_t box;
    if (!hb_font_get_glyph_extents(font, index, &box) || box.width == 0) return glyph;
    // Rounded to whole pixels of the atlas, so that the field is exactly where the letter is.
    const float scale = unit * PixelsHigh;
    const float left = std::floor(float(box.x_bearing) * scale) - Border;
    const float top = std::ceil(float(box.y_bearing) * scale) + Border;
    const float right = std::ceil(float(box.x_bearing + box.width) * scale) + Border;
    const float bottom = std::floor(float(box.y_bearing + box.height) * scale) - Border;
    glyph.box = {left / PixelsHigh, bottom / PixelsHigh, (right - left) / PixelsHigh,
                 (top - bottom) / PixelsHigh};
    return glyph;
  }

  Picture Draw(const Glyph& glyph) const {
    const int width = int(std::lround(glyph.box.width * PixelsHigh));
    const int height = int(std::lround(glyph.box.height * PixelsHigh));
    if (width <= 0 || FT_Load_Glyph(face, glyph.index, FT_LOAD_NO_HINTING | FT_LOAD_RENDER)) return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    const int left = face->glyph->bitmap_left - int(std::lround(glyph.box.x * PixelsHigh));
    const int top = int(std::lround(glyph.box.YMax() * PixelsHigh)) - face->glyph->bitmap_top;
    const size_t count = size_t(width) * size_t(height);
    static std::vector<uint8_t> cover;
    static std::vector<float> distances;
    static std::vector<std::array<uint8_t, 4>> pixels;
    cover.assign(count, 0);
    distances.resize(count);
    pixels.resize(count);
    for (int y = 0; y < int(bitmap.rows); ++y)
      for (int x = 0; x < int(bitmap.width); ++x)
        if (x + left >= 0 && x + left < width && y + top >= 0 && y + top < height)
          cover[size_t((y + top) * width + x + left)] = bitmap.buffer[y * bitmap.pitch + x];
    DistanceField(cover, width, height, distances);
    for (size_t i = 0; i < count; ++i) {
      const float value = core::Clamp01(distances[i] / (2 * Border) + 0.5f);
      pixels[i].fill(uint8_t(value * 255 + 0.5f));
    }
    return Atlas::Shared().Add(width, height, pixels);
  }

  FT_Face face = nullptr;
  hb_font_t* font = nullptr;
  float unit = 1;
  mutable std::unordered_map<uint32_t, Glyph> glyphs;
};

const Picture& Glyph::Field() {
  if (const int now = Atlas::Shared().Generation(); _generation != now) {
    _generation = now;
    _field = file->Draw(*this);
  }
  return _field;
}

namespace {

std::vector<Font*>& AllFonts() {
  static std::vector<Font*> fonts;
  return fonts;
}

std::vector<std::string> WithStandIns(std::string own) {
  return {std::move(own), "truetype/noto/NotoSansArabic-Bold.ttf", "opentype/noto/NotoSansCJK-Bold.ttc#0",
          "truetype/noto/NotoSans-Bold.ttf", "truetype/noto/NotoSansSymbols2-Regular.ttf"};
}

constexpr size_t Chinese = 2;  // its index among these files

struct Fallback {
  std::string path;
  float spacing;
};
std::vector<Fallback> fallbacks;
std::unordered_map<char32_t, size_t> fallbackOf;
void (*addFallbacks)() = nullptr;

constexpr uint8_t NoneOfItsOwn = 255;

// Returns the index of the first fallback that has the character, or their number if none has. Fallbacks are
// only added and opened when a text needs them.
size_t FallbackFor(char32_t character) {
  if (const auto add = std::exchange(addFallbacks, nullptr)) add();
  const auto [found, isNew] = fallbackOf.try_emplace(character, 0);
  size_t& number = found->second;
  if (isNew)
    while (number < fallbacks.size() && !FontFile::Get(fallbacks[number].path).Has(character)) ++number;
  return number;
}

}  // namespace

Font::Font(std::vector<std::string> files) {
  for (const std::string& file : files) _files.push_back(&FontFile::Get(file));
  AllFonts().push_back(this);
}
Font::~Font() { std::erase(AllFonts(), this); }

Font& Font::Black() {
  static Font font(WithStandIns("truetype/lato/Lato-Black.ttf"));
  return font;
}
Font& Font::Bold() {
  static Font font(WithStandIns("truetype/lato/Lato-Bold.ttf"));
  return font;
}

void Font::SetLanguage(std::string_view language) {
  const char number = language == "ko"        ? '1'
                      : language == "zh-hans" ? '2'
                      : language == "zh-hant" ? '3'
                                              : '0';
  const FontFile& file = FontFile::Get(std::string("opentype/noto/NotoSansCJK-Bold.ttc#") + number);
  Black();
  Bold();
  for (Font* font : AllFonts()) {
    if (font->_files.size() <= Chinese) continue;
    font->_files[Chinese] = &file;
    font->_shaped.clear();
  }
}

void FontFallbacks::Clear() {
  fallbacks.clear();
  fallbackOf.clear();
  addFallbacks = nullptr;
}

void FontFallbacks::AddWhenNeeded(void (*add)()) {
  Clear();
  addFallbacks = add;
}

void FontFallbacks::Add(std::string path, float spacing) {
  fallbacks.push_back({std::move(path), spacing});
  fallbackOf.clear();
}

// Returns the index of a file that has the character. Fallbacks are numbered after the font's own files.
size_t Font::FileFor(char32_t character) {
  const auto [found, isNew] = _fileOf.try_emplace(character, NoneOfItsOwn);
  if (isNew)
    for (size_t i = 0; i < _files.size(); ++i)
      if (_files[i]->Has(character)) {
        found->second = uint8_t(i);
        break;
      }
  if (found->second != NoneOfItsOwn) return found->second;
  const size_t fallback = FallbackFor(character);
  return fallback < fallbacks.size() ? _files.size() + fallback : 0;
}

void Font::Shape(std::u32string_view text, size_t first, size_t end, const FontFile& file,
                 Direction direction, std::vector<Shaped>& into) {
  if (!file.font) return;
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), int(text.size()),
                      unsigned(first), int(end - first));
  const bool plain = direction == Direction::Unshaped;
  if (plain) hb_buffer_set_script(buffer, HB_SCRIPT_COMMON);
  hb_buffer_set_direction(buffer, direction == Direction::RightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_guess_segment_properties(buffer);
  constexpr unsigned Everywhere = HB_FEATURE_GLOBAL_END;
  const hb_feature_t off[] = {{HB_TAG('k', 'e', 'r', 'n'), 0, 0, Everywhere},
                              {HB_TAG('l', 'i', 'g', 'a'), 0, 0, Everywhere}};
  hb_shape(file.font, buffer, plain ? off : nullptr, plain ? 2 : 0);

  unsigned count = 0;
  const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  for (unsigned i = 0; i < count; ++i)
    into.push_back({&file.GlyphAt(glyphs[i].codepoint), glyphs[i].cluster,
                    float(places[i].x_advance) * file.unit,
                    core::Vector2{float(places[i].x_offset), float(places[i].y_offset)} * file.unit});
}

const std::vector<Font::Shaped>& Font::Shape(std::u32string_view text, Direction direction) {
  std::u32string key(text);
  key += char32_t(direction);
  if (_shaped.size() > KeptTexts) _shaped.clear();
  const auto [found, isNew] = _shaped.try_emplace(std::move(key));
  if (!isNew) return found->second;

  // Each run uses one font file. Spaces and combining marks belong to the run before them.
  struct Run {
    size_t first, end, file;
  };
  std::vector<Run> runs;
  for (size_t i = 0; i < text.size(); ++i) {
    const char32_t c = text[i];
    const bool follows = !runs.empty() && (c == ' ' || (c >= 0x300 && c < 0x370) || c == 0x200D ||
                                           (c >= 0xFE00 && c < 0xFE10));
    const size_t file = follows ? runs.back().file : FileFor(c);
    if (runs.empty() || runs.back().file != file) runs.push_back({i, i, file});
    runs.back().end = i + 1;
  }
  if (direction == Direction::RightToLeft) std::ranges::reverse(runs);
  std::vector<Shaped>& shaped = found->second;
  for (const Run& run : runs) {
    if (run.file < _files.size()) {
      Shape(text, run.first, run.end, *_files[run.file], direction, shaped);
      continue;
    }
    const auto& [path, spacing] = fallbacks[run.file - _files.size()];
    const size_t before = shaped.size();
    Shape(text, run.first, run.end, FontFile::Get(path), direction, shaped);
    for (Shaped& glyph : std::span(shaped).subspan(before)) glyph.advance += spacing;
  }
  return shaped;
}

}  // namespace ui
