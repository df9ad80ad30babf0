#include "platform/pages/dom_utils.h"

#include "engine/core/text.h"

namespace platform {

bool DomUtils::IsFixed(const CssBox& box) {
  return box.Position == "fixed" || (box.ParentBox() && IsFixed(*box.ParentBox()));
}

std::vector<core::Rect> DomUtils::GetRectangles(const CssBox& box) {
  return box.IsInline() ? box.Layout->Rectangles : std::vector{box.Layout->Bounds()};
}

std::string DomUtils::GetPlainText(const CssBox& box) {
  std::string text;
  ForEachBox(box, [&](const CssBox& inside) {
    const std::string words = inside.IsTag("img") ? inside.GetAttribute("alt") : inside.WordsText();
    if (!text.empty() && !words.empty()) text += ' ';
    text += words;
  });
  return text;
}

const CssBox* DomUtils::GetCssBox(const CssBox& root, core::Vector2 location) {
  if (root.Display == "none" || root.Visibility != "visible" || !root.Layout) return nullptr;
  for (const auto& child : root.Boxes())
    if (const CssBox* inside = GetCssBox(*child, location)) return inside;
  const auto places = GetRectangles(root);
  return std::ranges::any_of(places, [&](const core::Rect& place) { return place.Contains(location); })
             ? &root
             : nullptr;
}

const CssBox* DomUtils::GetLinkBox(const CssBox& root, core::Vector2 location) {
  const CssBox* box = GetCssBox(root, location);
  while (box && !IsLink(*box)) box = box->ParentBox();
  return box;
}

const CssBox* DomUtils::GetBoxById(const CssBox& root, std::string_view id) {
  if (!id.empty() && core::EqualsIgnoringCase(root.GetAttribute("id"), id)) return &root;
  for (const auto& child : root.Boxes())
    if (const CssBox* found = GetBoxById(*child, id)) return found;
  return nullptr;
}

}  // namespace platform
