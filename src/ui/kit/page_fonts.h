#pragma once

#include "engine/ui/font.h"
#include "platform/pages/css_box_properties.h"

namespace ui {

// The fonts that pages may name. Their names are the same in any case.
class PageFonts {
 public:
  struct Family {
    Font* Regular = nullptr;
    Font *Bold = nullptr, *Italic = nullptr, *BoldItalic = nullptr;  // null: the regular one will do
  };
  // Each in place of an earlier one of that name.
  void AddFontFamily(std::string_view name, const Family& family);
  void AddFontFamilyMapping(std::string_view from,
                            std::string_view to);  // as long as there is no family `from`

  bool IsFontExists(std::string_view family) const { return Find(family) != nullptr; }
  Font& GetFont(const platform::RFont& font) const;  // of an unknown family that of "default"

 private:
  const Family* Find(std::string_view name) const;

  std::map<std::string, Family> _families;
  std::map<std::string, std::string> _mappings;
};

}  // namespace ui
