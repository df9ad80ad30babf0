#pragma once

#include "engine/core/vector.h"
#include "platform/pages/css_values.h"

namespace platform {

// The properties that styles can set: their names, initial values, and whether boxes inside inherit them. In
// style sheets, BackgroundColor is "background-color".
#define CSS_PROPERTIES(PROPERTY)                    \
  PROPERTY(BackgroundColor, "transparent", Own)     \
  PROPERTY(BackgroundGradient, "none", Own)         \
  PROPERTY(BackgroundGradientAngle, "90", Own)      \
  PROPERTY(BackgroundImage, "none", Own)            \
  PROPERTY(BackgroundImagePortrait, "none", Own)    \
  PROPERTY(BackgroundImageLandscape, "none", Own)   \
  PROPERTY(BackgroundPosition, "0% 0%", Own)        \
  PROPERTY(BackgroundRepeat, "repeat", Own)         \
  PROPERTY(BorderTopWidth, "medium", Own)           \
  PROPERTY(BorderRightWidth, "medium", Own)         \
  PROPERTY(BorderBottomWidth, "medium", Own)        \
  PROPERTY(BorderLeftWidth, "medium", Own)          \
  PROPERTY(BorderTopColor, "black", Own)            \
  PROPERTY(BorderRightColor, "black", Own)          \
  PROPERTY(BorderBottomColor, "black", Own)         \
  PROPERTY(BorderLeftColor, "black", Own)           \
  PROPERTY(BorderTopStyle, "none", Own)             \
  PROPERTY(BorderRightStyle, "none", Own)           \
  PROPERTY(BorderBottomStyle, "none", Own)          \
  PROPERTY(BorderLeftStyle, "none", Own)            \
  PROPERTY(BorderSpacing, "0", Inherited)           \
  PROPERTY(BorderCollapse, "separate", Inherited)   \
  PROPERTY(Bottom, "", Own)                         \
  PROPERTY(Color, "black", Inherited)               \
  PROPERTY(Content, "normal", Own)                  \
  PROPERTY(CornerNwRadius, "0", Own)                \
  PROPERTY(CornerNeRadius, "0", Own)                \
  PROPERTY(CornerSeRadius, "0", Own)                \
  PROPERTY(CornerSwRadius, "0", Own)                \
  PROPERTY(CornerRadius, "0", Own)                  \
  PROPERTY(EmptyCells, "show", Inherited)           \
  PROPERTY(Direction, "ltr", Inherited)             \
  PROPERTY(Display, "inline", Own)                  \
  PROPERTY(FontFamily, "", Inherited)               \
  PROPERTY(FontSize, "medium", Inherited)           \
  PROPERTY(FontStyle, "normal", Inherited)          \
  PROPERTY(FontVariant, "normal", Inherited)        \
  PROPERTY(FontWeight, "normal", Inherited)         \
  PROPERTY(Float, "none", Own)                      \
  PROPERTY(Height, "auto", Own)                     \
  PROPERTY(MaxHeight, "none", Own)                  \
  PROPERTY(MarginBottom, "0", Own)                  \
  PROPERTY(MarginLeft, "0", Own)                    \
  PROPERTY(MarginRight, "0", Own)                   \
  PROPERTY(MarginTop, "0", Own)                     \
  PROPERTY(Left, "auto", Own)                       \
  PROPERTY(LineHeight, "normal", Inherited)         \
  PROPERTY(ListStyleType, "disc", Inherited)        \
  PROPERTY(ListStyleImage, "", Inherited)           \
  PROPERTY(ListStylePosition, "outside", Inherited) \
  PROPERTY(ListStyle, "", Inherited)                \
  PROPERTY(Overflow, "visible", Own)                \
  PROPERTY(PaddingLeft, "0", Own)                   \
  PROPERTY(PaddingBottom, "0", Own)                 \
  PROPERTY(PaddingRight, "0", Own)                  \
  PROPERTY(PaddingTop, "0", Own)                    \
  PROPERTY(PageBreakInside, "auto", Own)            \
  PROPERTY(Right, "", Own)                          \
  PROPERTY(TextAlign, "", Inherited)                \
  PROPERTY(TextDecoration, "", Own)                 \
  PROPERTY(TextIndent, "0", Inherited)              \
  PROPERTY(Top, "auto", Own)                        \
  PROPERTY(Position, "static", Own)                 \
  PROPERTY(VerticalAlign, "baseline", Inherited)    \
  PROPERTY(Width, "auto", Own)                      \
  PROPERTY(MaxWidth, "none", Own)                   \
  PROPERTY(WordSpacing, "normal", Own)              \
  PROPERTY(WordBreak, "normal", Inherited)          \
  PROPERTY(WhiteSpace, "normal", Inherited)         \
  PROPERTY(Visibility, "visible", Inherited)        \
  PROPERTY(Transform, "", Own)                      \
  PROPERTY(TextShadowTopX, "", Own)                 \
  PROPERTY(TextShadowTopY, "", Own)                 \
  PROPERTY(TextShadowTopColor, "", Own)             \
  PROPERTY(TextShadowRightX, "", Own)               \
  PROPERTY(TextShadowRightY, "", Own)               \
  PROPERTY(TextShadowRightColor, "", Own)           \
  PROPERTY(TextShadowBottomX, "", Own)              \
  PROPERTY(TextShadowBottomY, "", Own)              \
  PROPERTY(TextShadowBottomColor, "", Own)          \
  PROPERTY(TextShadowLeftX, "", Own)                \
  PROPERTY(TextShadowLeftY, "", Own)                \
  PROPERTY(TextShadowLeftColor, "", Own)

struct RFont {
  std::string Family;
  float Size = 11;  // in points
  bool Bold = false, Italic = false;

  double Height() const { return Size * 4 / 3.; }  // one em, in pixels
};

struct RTextShadow {
  bool Outline = false;  // on all sides
  std::string Color;     // as written in the style sheet
  core::Vector2 Size;    // for an outline, both are its thickness
};

// A box's style. Values are texts, as written in style sheets.
class CssBoxProperties {
 public:
#define DECLARE_PROPERTY(Name, initial, inheritance) std::string Name = initial;
  CSS_PROPERTIES(DECLARE_PROPERTY)
#undef DECLARE_PROPERTY

  // These take the names of style sheets. Unknown names are ignored.
  std::string GetPropertyValue(std::string_view name) const;
  void SetPropertyValue(std::string_view name, std::string_view value);

  const RFont& ActualFont() const { return _actualFont; }

 protected:
  void InheritStyle(const CssBoxProperties& parent);
  // Call when the style is complete. Finds the font, and makes inherited lengths absolute.
  void Resolve(const CssBoxProperties& parent, const CssValueParser& values);

 private:
  RFont _actualFont;
};

}  // namespace platform
