/*
 * Gives smart texts an installed font when the selected language needs one. Init has to run after
 * the language is chosen and before such texts awake, because InitSmartText uses the font that
 * Init stored and does nothing without one. GetFontScale asks for the selected language itself and
 * doesn't depend on Init.
 */
#include "ui/kit/localization/smart_text.h"

#include "ui/kit/localization/localization.h"

namespace ui {
namespace {

constexpr std::string_view Folder = "/usr/share/fonts/";

// Returns the font file with the language's own letters, or null if the game's fonts have them.
const char* FileFor(LanguageEnum language) {
  switch (language) {
    case LanguageEnum::Japanese: return "opentype/noto/NotoSansCJK-Bold.ttc#0";
    case LanguageEnum::Korean: return "opentype/noto/NotoSansCJK-Bold.ttc#1";
    case LanguageEnum::ChineseSimplified: return "opentype/noto/NotoSansCJK-Bold.ttc#2";
    case LanguageEnum::ChineseTraditional: return "opentype/noto/NotoSansCJK-Bold.ttc#3";
    case LanguageEnum::Arabic: return "truetype/noto/NotoSansArabic-Bold.ttf";
    default: return nullptr;
  }
}

// Returns a font made of installed files. It is never destroyed, because texts point to it.
Font& FontFor(LanguageEnum language) {
  // Elements of a std::map stay in place when others are added, so pointers to earlier fonts
  // remain valid.
  static auto& fonts = *new std::map<LanguageEnum, Font>;
  if (const auto found = fonts.find(language); found != fonts.end()) return found->second;
  // Call this only for languages with a fallback font, as Init does: FileFor returns null for
  // others, and a std::string can't be made from null.
  std::vector<std::string> files{"truetype/noto/NotoSans-Bold.ttf",
                                 "truetype/roboto/unhinted/RobotoTTF/Roboto-Bold.ttf", FileFor(language)};
  std::erase_if(files, [](const std::string& file) {
    // The part from # on isn't in the file's name on disk. Without a #, find gives npos and the
    // whole name is kept.
    return !std::filesystem::exists(std::string(Folder) + file.substr(0, file.find('#')));
  });
  return fonts.try_emplace(language, std::move(files)).first->second;
}

}  // namespace

bool SmartTextInitializer::HasFallbackFont(LanguageEnum language) { return FileFor(language) != nullptr; }

void SmartTextInitializer::Init() {
  const LanguageEnum language = Localization::GetSelectedLanguageEnum();
  _font = HasFallbackFont(language) ? &FontFor(language) : nullptr;
}

float SmartTextInitializer::GetFontScale() {
  return HasFallbackFont(Localization::GetSelectedLanguageEnum()) ? 0.85f : 1;
}

void SmartTextInitializer::InitSmartText(Text& text) {
  if (!_font) return;
  text.SetFont(*_font);
  text.SetScale(GetFontScale());
}

}  // namespace ui
