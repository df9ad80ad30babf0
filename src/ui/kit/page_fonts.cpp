/*
 * Finds the game's font for a font name and style used on a page. The keys of both maps are
 * lowercase, so names are lowered when they are added and again in Find.
 */
#include "ui/kit/page_fonts.h"

#include "engine/core/utf8.h"

namespace ui {

void PageFonts::AddFontFamily(std::string_view name, const Family& family) {
  _families[core::utf8::ToLower(name)] = family;
}

void PageFonts::AddFontFamilyMapping(std::string_view from, std::string_view to) {
  _mappings[core::utf8::ToLower(from)] = core::utf8::ToLower(to);
}

const PageFonts::Family* PageFonts::Find(std::string_view name) const {
  const std::string lower = core::utf8::ToLower(name);
  auto family = _families.find(lower);
  // Only one mapping is followed: its target must be a family, not another mapping.
  if (const auto mapping = _mappings.find(lower); family == _families.end() && mapping != _mappings.end())
    family = _families.find(mapping->second);
  return family == _families.end() ? nullptr : &family->second;
}

Font& PageFonts::GetFont(const platform::RFont& font) const {
  const Family* family = Find(font.Family);
  if (!family) family = Find("default");
  if (!family) return Font::Bold();
  Font* const styled = font.Bold ? (font.Italic ? family->BoldItalic : family->Bold)
                                 : (font.Italic ? family->Italic : family->Regular);
  // Regular has to be set in each family, as it replaces any missing style.
  return styled ? *styled : *family->Regular;
}

}  // namespace ui
