#pragma once

#include "engine/ui/text_layout.h"
#include "ui/theme/colors.h"

namespace ui {
class Text;
}

namespace ui::theme {

// How text looks. Default sizes suit the usual places. Outlines scale with the size.
struct Lettering {
  TextStyle style;
  TextLook look;

  Lettering& At(Align align) {
    style.align = align;
    return *this;
  }
  Lettering& Capitals() {
    style.capitals = true;
    return *this;
  }
  Lettering& Wrapped() {
    style.wrap = TextStyle::Wrap::Early;
    return *this;
  }
};

Lettering Title(float size = 84);                                           // of screens; popups use 72
Lettering GoldTitle(float size = 168);                                      // "VICTORY!", "VS"
Lettering Caption(const Tone& button, float size = 60);                     // on buttons and other colours
Lettering Number(float size = 96);                                          // scores, amounts on pictures
Lettering Strong(core::Color color = core::Color::White, float size = 42);  // names, values
Lettering Plain(core::Color color = core::Color::White, float size = 36);   // sentences, small print

inline Lettering PopupText() { return Plain(SoftInk, 42).Wrapped(); }  // for explanations in popups

void Dress(Text& text, const Lettering& lettering);

}  // namespace ui::theme
