#pragma once

#include "engine/ui/bar.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/theme/lettering.h"
#include "ui/theme/surfaces.h"

// The usual widgets, one call each. They stand in the middle of their parent, in their usual size, until
// somebody moves them; those that differ are put together from surfaces and letterings.
//
//   Button& play = theme::CreateButton(*this, "PLAY", ButtonStyle::Green);
//   theme::Place(play, {0, -300}, {600, 176});
namespace ui::theme {

// Whatever has a rectangle.
struct Parent {
  Parent(const core::Behaviour& behaviour) : transform(behaviour.GetTransform()) {}
  Parent(core::Transform& transform) : transform(transform) {}
  core::Transform& transform;
};

RectTransform& RectOf(const core::Behaviour& widget);
// With its middle at a place of its parent's, seen from the parent's middle.
template <class T>
T& Place(T& widget, core::Vector2 at, core::Vector2 size) {
  RectOf(widget).SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  RectOf(widget).SetSize(size);
  RectOf(widget).SetOffset(at);
  return widget;
}

Image& CreatePanel(Parent parent, core::Vector2 size, const Surface& surface = Panel);
Image& CreateIcon(Parent parent, std::string_view sprite, float size = 64);  // keeps its proportions
// All over its parent.
Text& CreateText(Parent parent, std::string_view text, const Lettering& lettering = Plain());
inline Text& CreateTitle(Parent parent, std::string_view text, float size = 84) {
  return CreateText(parent, text, Title(size));
}

// Looks like a button of that style, whatever class it is of: its surface and its caption's outline.
void Dress(Button& button, const ButtonStyle& style);
Text& CaptionOf(const Button& button);

namespace detail {
RectTransform& CreateButtonBody(Parent parent, std::string_view text, const ButtonStyle& style);
RectTransform& CreateIconButtonBody(Parent parent, std::string_view icon, const ButtonStyle& style);
}  // namespace detail

template <class T = Button>
T& CreateButton(Parent parent, std::string_view text, const ButtonStyle& style = ButtonStyle::Blue) {
  return detail::CreateButtonBody(parent, text, style).GetObject().template Add<T>();
}
// Square: back, close, help.
template <class T = Button>
T& CreateIconButton(Parent parent, std::string_view icon, const ButtonStyle& style = ButtonStyle::Blue) {
  return detail::CreateIconButtonBody(parent, icon, style).GetObject().template Add<T>();
}

}  // namespace ui::theme
