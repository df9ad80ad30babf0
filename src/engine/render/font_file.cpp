/*
 * Opens each font with both FreeType, for pictures, and HarfBuzz, for shaping and measures, and
 * converts lengths to units of the font size. Shape turns text into letter indices, BoxOf gives
 * the rectangle for an index, and Draw needs both to make the distance field. A font that can't be
 * opened keeps null handles, and looking up letters in it finds nothing. Shape and Draw return
 * views of static buffers shared by all fonts, so a call on one font also ends the results of
 * another.
 */
#include "engine/render/font_file.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <harfbuzz/hb-ot.h>
#include <harfbuzz/hb.h>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/render/distance_field.h"

namespace render {
namespace {

constexpr int PixelsHigh = 64;  // the font size in distance fields
constexpr int Border = int(FontFile::Reach * PixelsHigh);

const std::string Folder = "/usr/share/fonts/";

// Kept until the program ends.
FT_Library FreeType() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) throw core::InvalidOperation("FreeType doesn't start");
    return made;
  }();
  return library;
}

}  // namespace

// A font is built only if its name is new, and in place, because a FontFile can't be copied.
// References stay valid while the map grows. In "a/b.ttc#2" the path ends before the # and the
// number is 2; without a # it is 0.
const FontFile& FontFile::Get(const std::string& name) {
  static std::unordered_map<std::string, FontFile> files;
  const size_t number = name.find('#');
  return files
      .try_emplace(name, (name.starts_with('/') ? "" : Folder) + name.substr(0, number),
                   number < name.size() ? name[number + 1] - '0' : 0)
      .first->second;
}

FontFile::FontFile(const std::string& path, int number) {
  hb_blob_t* blob = hb_blob_create_from_file_or_fail(path.c_str());
  if (!blob || FT_New_Face(FreeType(), path.c_str(), number, &_face)) {
    logging::Error("The font {file} is missing", {path});
    hb_blob_destroy(blob);
    return;
  }
  FT_Set_Pixel_Sizes(_face, 0, PixelsHigh);
  hb_face_t* shapes = hb_face_create(blob, unsigned(number));
  _font = hb_font_create(shapes);
  // HarfBuzz measures in the font's own units here, as no scale is set: with 1000 units per em, an
  // advance of 500 becomes 0.5.
  _unit = 1.f / float(hb_face_get_upem(shapes));
  _lineHeight = float(_face->height) * _unit;
  // This drops only the references held here: the font keeps the face alive, and the face keeps
  // the blob.
  hb_face_destroy(shapes);
  hb_blob_destroy(blob);
}

FontFile::~FontFile() {
  hb_font_destroy(_font);
  if (_face) FT_Done_Face(_face);
}

bool FontFile::Has(char32_t character) const { return _face && FT_Get_Char_Index(_face, character) != 0; }

std::span<const FontFile::Letter> FontFile::Shape(std::u32string_view text, size_t first, size_t end,
                                                  Direction direction) const {
  if (!_font) return {};
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), int(text.size()),
                      unsigned(first), int(end - first));
  const bool plain = direction == Direction::Unshaped;
  // The script must be set before the guess below, which fills in only what is still unset. The
  // common script keeps letters from joining.
  if (plain) hb_buffer_set_script(buffer, HB_SCRIPT_COMMON);
  hb_buffer_set_direction(buffer, direction == Direction::RightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_guess_segment_properties(buffer);
  constexpr unsigned Everywhere = HB_FEATURE_GLOBAL_END;
  const hb_feature_t off[] = {{HB_TAG('k', 'e', 'r', 'n'), 0, 0, Everywhere},
                              {HB_TAG('l', 'i', 'g', 'a'), 0, 0, Everywhere}};
  hb_shape(_font, buffer, plain ? off : nullptr, plain ? 2 : 0);

  unsigned count = 0;
  const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  static std::vector<Letter> letters;
  letters.clear();
  for (unsigned i = 0; i < count; ++i)
    letters.push_back({glyphs[i].codepoint, glyphs[i].cluster, float(places[i].x_advance) * _unit,
                       core::Vector2{float(places[i].x_offset), float(places[i].y_offset)} * _unit});
  return letters;
}

core::Rect FontFile::BoxOf(uint32_t letter) const {
  hb_glyph_extents_t box;
  if (!_font || !hb_font_get_glyph_extents(_font, letter, &box) || box.width == 0) return {};
  // Rounded to whole pixels of the distance field, so that the field fits the box exactly.
  const float scale = _unit * PixelsHigh;
  // With 1000 units per em the scale is 0.064. A bearing of 50 gives 3.2, rounded down to 3, less
  // the border of 10: -7. With a width of 500 the right edge is 35.2, rounded up to 36, plus 10:
  // 46. The field is then 53 pixels wide.
  const float left = std::floor(float(box.x_bearing) * scale) - Border;
  const float top = std::ceil(float(box.y_bearing) * scale) + Border;
  const float right = std::ceil(float(box.x_bearing + box.width) * scale) + Border;
  // HarfBuzz gives a negative height, as the box extends downwards from its bearing.
  const float bottom = std::floor(float(box.y_bearing + box.height) * scale) - Border;
  return {left / PixelsHigh, bottom / PixelsHigh, (right - left) / PixelsHigh, (top - bottom) / PixelsHigh};
}

FontFile::Field FontFile::Draw(uint32_t letter, const core::Rect& box) const {
  const int width = int(std::lround(box.width * PixelsHigh));
  const int height = int(std::lround(box.height * PixelsHigh));
  // Hinting could move the outline away from the box, which was measured without it. An empty box
  // returns before the face is used.
  if (width <= 0 || FT_Load_Glyph(_face, letter, FT_LOAD_NO_HINTING | FT_LOAD_RENDER)) return {};
  const FT_Bitmap& bitmap = _face->glyph->bitmap;
  const int left = _face->glyph->bitmap_left - int(std::lround(box.x * PixelsHigh));
  const int top = int(std::lround(box.YMax() * PixelsHigh)) - _face->glyph->bitmap_top;
  static std::vector<uint8_t> cover, pixels;
  static std::vector<float> distances;
  cover.assign(size_t(width) * size_t(height), 0);
  distances.resize(cover.size());
  for (int y = 0; y < int(bitmap.rows); ++y)
    for (int x = 0; x < int(bitmap.width); ++x)
      if (x + left >= 0 && x + left < width && y + top >= 0 && y + top < height)
        cover[size_t((y + top) * width + x + left)] = bitmap.buffer[y * bitmap.pitch + x];
  DistanceField(cover, width, height, distances);
  // Distances from -10 to 10 pixels become 0 to 255: 0 gives 128, and 5 gives 191.
  pixels.clear();
  for (const float distance : distances)
    pixels.push_back(uint8_t(core::Clamp01(distance / (2 * Border) + 0.5f) * 255 + 0.5f));
  return {width, height, pixels};
}

}  // namespace render
