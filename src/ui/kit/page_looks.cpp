/*
 * Supplies the game's fonts, buttons and countdown texts to pages, as a new settings struct on
 * each call and as one shared font table built on first use.
 */
#include "ui/kit/page_looks.h"

#include "ui/kit/animated_button.h"
#include "ui/kit/metagame_util.h"

namespace ui {

platform::PageLooks GamePageLooks() {
  platform::PageLooks looks;
  looks.Fonts = {{"lato black", &Font::Black()}, {"default", &Font::Bold()}};
  looks.SortingOrder = 32767;  // over all screens
  looks.AddButton = [](core::SceneObject& object) -> Button& { return object.Add<AnimatedButton>(); };
  looks.WriteTimer = [](std::chrono::seconds left) {
    return MetagameUtil::PrettyStringFromSecondsFull(left.count());
  };
  return looks;
}

PageFonts& GamePageFonts() {
  static PageFonts fonts = [] {
    Font &bold = Font::Bold(), &black = Font::Black();
    PageFonts own;
    own.AddFontFamily("lato black", {.Regular = &black});
    // Plain text is already bold here, so bold text takes the black font to stand out.
    own.AddFontFamily("lato bold", {.Regular = &bold, .Bold = &black, .BoldItalic = &black});
    own.AddFontFamilyMapping("default", "lato bold");
    return own;
  }();
  return fonts;
}

}  // namespace ui
