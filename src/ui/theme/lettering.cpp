/*
 * Builds complete text styles from a size and a few colours. Black sets font and fill, Outlined
 * adds an outline and perhaps a shadow, and the named styles choose the values; Dress then applies
 * the result to a text.
 */
#include "ui/theme/lettering.h"

#include "engine/ui/text.h"

namespace ui::theme {
namespace {

Lettering Black(float size, const Fill& fill) {
  return {{.font = &Font::Black(), .size = size}, {.fill = fill}};
}

Lettering Outlined(float size, const Fill& fill, core::Color line, float outline, bool drops) {
  Lettering lettering = Black(size, fill);
  lettering.look.outline = outline;
  lettering.look.outlineColor = line;
  if (drops) {
    // 7% of the size, but at least 4: size 84 gives 5.88, while 42 would give 2.94 and gets 4.
    lettering.look.shadow = std::max(4.f, size * 0.07f);
    lettering.look.shadowColor = line.WithAlpha(0.75f);
  }
  return lettering;
}

}  // namespace

Lettering Title(float size) {
  // Size 84 gives an outline of 7.56; from size 100 on it stays at 9.
  return Outlined(size, {core::Color::White, Rgb(0xCFE4FF)}, Navy, std::clamp(size * 0.09f, 4.f, 9.f), true);
}
Lettering GoldTitle(float size) {
  return Outlined(size, {Rgb(0xFFF9C9), Rgb(0xFFB400)}, Rgb(0x5A1E00), std::clamp(size * 0.08f, 5.f, 13.f),
                  true);
}
Lettering Caption(const Tone& button, float size) {
  return Outlined(size, core::Color::White, button.line, size < 40 ? 3 : 4, size >= 40);
}
Lettering Number(float size) { return Outlined(size, core::Color::White, Shade, size < 60 ? 3 : 4, false); }
Lettering Strong(core::Color color, float size) { return Black(size, color); }
Lettering Plain(core::Color color, float size) { return {{.size = size}, {.fill = color}}; }

void Dress(Text& text, const Lettering& lettering) {
  TextStyle style = lettering.style;
  style.capitals |= text.Style().capitals;  // a button's text keeps its capitals
  text.SetStyle(style);
  text.look = lettering.look;
}

}  // namespace ui::theme
