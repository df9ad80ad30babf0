#pragma once

#include "engine/ui/font.h"
#include "platform/pages/css_box_properties.h"

namespace ui {

// The fonts that pages may name. Names aren't case-sensitive.
class PageFonts {
 public:
  struct Family {
    Font* Regular = nullptr;
    Font *Bold = nullptr, *Italic = nullptr, *BoldItalic = nullptr;  // null: Regular is used
  };
  // A new family or mapping replaces an earlier one of the same name.
  void AddFontFamily(std::string_view name, const Family& family);
  void AddFontFamilyMapping(std::string_view from,
                            std::string_view to);  // used only if there is no family `from`

  bool IsFontExists(std::string_view family) const { return Find(family) != nullptr; }
  Font& GetFont(const platform::RFont& font) const;  // falls back to the family "default"

 private:
  const Family* Find(std::string_view name) const;

  std::map<std::string, Family> _families;
  std::map<std::string, std::string> _mappings;
};

}  // namespace ui
