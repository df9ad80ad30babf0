#pragma once

#include "engine/ui/painter.h"
#include "engine/ui/text_layout.h"
#include "engine/ui/visual.h"

namespace ui {

// Words on a screen. Writing the same text again costs nothing.
class Text : public Visual {
 public:
  CLONEABLE(Text)
  Text() { takesTouches = false; }

  // Sets a text in reading order, as people write it.
  void SetText(std::string_view text) { Write(text, false, false); }
  // Sets a text whose letters are already ordered and joined, as the localisation does it. `fromRight` is for
  // languages written from the right.
  void SetShapedText(std::string_view text, bool fromRight) { Write(text, true, fromRight); }
  const std::string& GetText() const { return _writing.text; }
  // Whether tags such as <b> work. Must be off for what players wrote.
  void SetTags(bool on);

  const TextStyle& Style() const { return _style; }
  void SetStyle(const TextStyle& style);
  void SetSize(float size) { Change(&TextStyle::size, size); }
  void SetFont(Font& font) { Change(&TextStyle::font, &font); }
  void SetAlign(Align align) { Change(&TextStyle::align, align); }
  // Multiplies the style's size, for languages whose letters are denser.
  void SetScale(float scale);
  void SetVerticalAlign(VerticalAlign align) { Change(&TextStyle::verticalAlign, align); }
  void SetWrap(TextStyle::Wrap wrap) { Change(&TextStyle::wrap, wrap); }

  TextStyle ShownStyle() const;  // as used for the layout: scaled, and mirrored if its parent is

  TextLook look;

  // The text laid out in its rectangle.
  const TextLayout& Layout() const;
  // Returns the size that the text takes up, without a limit or in a given width.
  core::Vector2 Measure(float width = std::numeric_limits<float>::infinity()) const;
  std::optional<LayoutSize> WidthWanted() const override;
  std::optional<LayoutSize> HeightWanted(float width) const override;

 protected:
  void Paint(Painter& painter) override;

 private:
  void Write(std::string_view text, bool prepared, bool fromRight);
  void Changed();
  template <class T>
  void Change(T TextStyle::*field, std::type_identity_t<T> value) {
    if (_style.*field == value) return;
    _style.*field = value;
    Changed();
  }

  Writing _writing;
  TextStyle _style;
  float _scale = 1;
  mutable TextLayout _layout;
  mutable core::Vector2 _room{-1, -1};
  mutable bool _isMirrored = false;
  mutable core::Vector2 _measured;
  mutable float _measuredFor = -1;
};

}  // namespace ui
