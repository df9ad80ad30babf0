#include "ui/theme/widgets.h"

#include "engine/core/scene_object.h"

namespace ui::theme {
namespace {

template <class T>
T& Create(std::string name, Parent parent, core::Vector2 size) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent.transform);
  rect.SetSize(size);
  return rect.GetObject().Add<T>();
}

}  // namespace

RectTransform& RectOf(const core::Behaviour& widget) { return *RectTransform::Of(&widget.GetTransform()); }

Image& CreatePanel(Parent parent, core::Vector2 size, const Surface& surface) {
  Image& panel = Create<Image>("panel", parent, size);
  panel.surface = surface;
  return panel;
}

Image& CreateIcon(Parent parent, std::string_view sprite, float size) {
  Image& icon = Create<Image>("icon", parent, {size, size});
  icon.sprite = Sprites::Find(sprite);
  icon.preserveAspect = true;
  icon.takesTouches = false;
  return icon;
}

Text& CreateText(Parent parent, std::string_view words, const Lettering& lettering) {
  Text& text = Create<Text>("text", parent, {});
  text.GetRect().Fill();
  Dress(text, lettering);
  text.SetText(words);
  return text;
}

void Dress(Button& button, const ButtonStyle& style) {
  const core::SceneObject& object = button.GetObject();
  if (auto* image = object.Get<Image>()) image->surface = ButtonSurface(style, image->surface.radii[0]);
  if (auto* caption = object.GetInChildren<Text>(core::Including::Inactive)) {
    caption->look.outlineColor = style.line;
    caption->look.shadowColor = style.line.WithAlpha(0.75f);
  }
}

Text& CaptionOf(const Button& button) {
  return *button.GetObject().GetInChildren<Text>(core::Including::Inactive);
}

namespace detail {

RectTransform& CreateButtonBody(Parent parent, std::string_view text, const ButtonStyle& style) {
  Image& body = CreatePanel(parent, {426, ButtonHeight}, ButtonSurface(style));
  CreateText(body, text, Caption(style)).GetRect().Fill(24, 8, 24, 8);
  return body.GetRect();
}

RectTransform& CreateIconButtonBody(Parent parent, std::string_view icon, const ButtonStyle& style) {
  Image& body = CreatePanel(parent, {LeastTouch, LeastTouch}, ButtonSurface(style));
  CreateIcon(body, icon, 60);
  return body.GetRect();
}

}  // namespace detail

}  // namespace ui::theme
