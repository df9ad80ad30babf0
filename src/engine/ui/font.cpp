/*
 * Turns text into positioned glyphs, taking each character from the first font file that has it.
 * Shape splits a text into runs by file, with FileFor trying the font's own files and then the
 * shared fallbacks, and keeps the result per text and direction. Glyph objects are shared by all
 * fonts, so kept results only point to them. Their distance fields enter the atlas when Field is
 * called.
 */
#include "engine/ui/font.h"

#include "engine/ui/font_fallbacks.h"

namespace ui {

using render::FontFile;

namespace {

constexpr size_t KeptTexts = 4000;

// Returns the one object for a letter, which all texts share.
Glyph& GlyphOf(const FontFile& file, uint32_t index) {
  // Nothing is erased from these maps, and unordered_map leaves its elements in place when it
  // grows, so the pointers in shaped texts stay valid.
  static std::unordered_map<const FontFile*, std::unordered_map<uint32_t, Glyph>> glyphs;
  const auto [found, isNew] = glyphs[&file].try_emplace(index);
  Glyph& glyph = found->second;
  if (isNew) {
    glyph.file = &file;
    glyph.index = index;
    glyph.box = file.BoxOf(index);
  }
  return glyph;
}

Atlas::Place AddToAtlas(const FontFile::Field& field) {
  if (field.pixels.empty()) return {};
  static std::vector<std::array<uint8_t, 4>> pixels;
  pixels.resize(field.pixels.size());
  // A field has one byte per pixel and the atlas takes four, so the value goes into each channel.
  for (size_t i = 0; i < pixels.size(); ++i) pixels[i].fill(field.pixels[i]);
  return Atlas::Shared().Add(field.width, field.height, pixels);
}

}  // namespace

const Picture& Glyph::Field() {
  if (!Atlas::Shared().Find(_field)) _field = AddToAtlas(file->Draw(index, box));
  return _field.picture;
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

constexpr size_t Chinese = 2;  // index of the Chinese font in the list above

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
  // Runs once per AddWhenNeeded. It must come before the look-up, because Add clears the map that
  // the reference below points into.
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
  // AllFonts is first called inside a constructor, so its vector outlives the static fonts, whose
  // destructors still use it.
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
  // Creates both built-in fonts first, since one made later would start with the default Chinese
  // file.
  Black();
  Bold();
  for (Font* font : AllFonts()) {
    // A font with more than two files must have its Chinese one at index 2, as that slot is
    // overwritten.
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
  // A character that no fallback had is stored as their number. With two fallbacks that is 2,
  // which would now mean the new third one, untested.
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
  // With five files of its own, fallback 2 becomes 7. If nothing has the character, file 0 is
  // used.
  return fallback < fallbacks.size() ? _files.size() + fallback : 0;
}

const std::vector<Font::Shaped>& Font::Shape(std::u32string_view text, Direction direction) {
  std::u32string key(text);
  key += char32_t(direction);
  // May drop every entry, so a reference from an earlier call must not be kept across this one.
  if (_shaped.size() > KeptTexts) _shaped.clear();
  const auto [found, isNew] = _shaped.try_emplace(std::move(key));
  if (!isNew) return found->second;

  // Each run uses one font file. Spaces and combining marks belong to the run before them.
  struct Run {
    // The end is exclusive. If "abXc" takes only its X from another file, the runs are 0 to 2, 2
    // to 3 and 3 to 4.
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
  // Runs were found in reading order, but glyphs are returned from left to right.
  if (direction == Direction::RightToLeft) std::ranges::reverse(runs);
  std::vector<Shaped>& shaped = found->second;
  for (const Run& run : runs) {
    const Fallback* fallback = run.file < _files.size() ? nullptr : &fallbacks[run.file - _files.size()];
    const FontFile& file = fallback ? FontFile::Get(fallback->path) : *_files[run.file];
    const float spacing = fallback ? fallback->spacing : 0;
    for (const FontFile::Letter& letter : file.Shape(text, run.first, run.end, direction))
      shaped.push_back(
          {&GlyphOf(file, letter.index), letter.character, letter.advance + spacing, letter.offset});
  }
  return shaped;
}

}  // namespace ui
