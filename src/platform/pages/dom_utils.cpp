/*
 * Answers questions about a page by walking its boxes: up through the parents for fixedness and
 * clipping, down through the children for hits, words and ids. Places come from each box's Layout,
 * which is null until the box is laid out. GetRectangles reads it without a test, so its callers
 * check it first.
 */
#include "platform/pages/dom_utils.h"

#include "engine/core/text.h"

namespace platform {

bool DomUtils::IsFixed(const CssBox& box) {
  return box.Position == "fixed" || (box.ParentBox() && IsFixed(*box.ParentBox()));
}

std::string DomUtils::GetLink(const CssBox& box) {
  // An iframe links to the address in its video's description once the layout has one; until then,
  // or if that is empty, its own source serves.
  if (!box.IsTag("iframe")) return box.IsTag("a") ? box.HrefLink() : "";
  const std::string known = box.Layout && box.Layout->Video ? box.Layout->Video->Description.LinkUrl : "";
  return known.empty() ? box.Src() : known;
}

std::vector<core::Rect> DomUtils::GetRectangles(const CssBox& box) {
  return box.IsInline() ? box.Layout->Rectangles : std::vector{box.Layout->Bounds()};
}

std::vector<core::Rect> DomUtils::GetVisibleRectangles(const CssBox& box) {
  std::vector<core::Rect> places = GetRectangles(box);
  // Every box around that cuts its content narrows the places further: one from x 50 to 150 in a
  // cutting box from 0 to 80 keeps 50 to 80. The walk ends at a fixed box, which the boxes around
  // it don't cut.
  for (const CssBox* inside = &box; inside->Position != "fixed" && inside->ParentBox();
       inside = inside->ParentBox()) {
    const CssBox& around = *inside->ParentBox();
    if (!around.CutsContent()) continue;
    for (core::Rect& place : places) place = place.Intersection(around.Layout->Bounds());
  }
  std::erase_if(places, [](const core::Rect& place) { return place.width <= 0 || place.height <= 0; });
  return places;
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
  if (root.CutsContent() && !root.Layout->Bounds().Contains(location)) return nullptr;
  // Children are asked before the box itself, so the innermost hit wins, and the first one among
  // siblings.
  for (const auto& child : root.Boxes())
    if (const CssBox* inside = child->IsLaidOutInParent() ? GetCssBox(*child, location) : nullptr)
      return inside;
  const auto places = GetRectangles(root);
  return std::ranges::any_of(places, [&](const core::Rect& place) { return place.Contains(location); })
             ? &root
             : nullptr;
}

const CssLineBox* DomUtils::GetCssLineBox(const CssBox& root, core::Vector2 location) {
  const CssLineBox* found = nullptr;
  if (root.Display == "none" || !root.Layout) return found;
  // Below, only heights are compared. Without this test, a point in one cell could find a line of
  // the cell beside it.
  if (root.Display == "table-cell" && !root.Layout->Bounds().Contains(location)) return found;
  // Later finds replace earlier ones: with lines at 0, 20 and 40, a y of 25 ends with the line at
  // 20.
  for (const CssLineBox& line : root.Layout->LineBoxes)
    if (!line.Words.empty() && line.Words.front()->Top <= location.y) found = &line;
  for (const auto& child : root.Boxes())
    if (const CssLineBox* inside = GetCssLineBox(*child, location)) found = inside;
  return found;
}

CssPlacedWord* DomUtils::GetCssBoxWord(const CssLineBox& line, core::Vector2 location) {
  const auto word = std::ranges::find_if(line.Words, [&](const CssPlacedWord* word) {
    return core::Rect{word->Left, word->Top, word->Width + word->SpaceAfter, word->Height}.Contains(location);
  });
  return word == line.Words.end() ? nullptr : *word;
}

std::vector<CssPlacedWord*> DomUtils::GetWords(const CssBox& root) {
  std::vector<CssPlacedWord*> words;
  ForEachBox(root, [&](const CssBox& box) {
    if (box.Layout)
      for (CssPlacedWord& word : box.Layout->Words) words.push_back(&word);
  });
  return words;
}

const CssBox* DomUtils::GetBoxById(const CssBox& root, std::string_view id) {
  // Unlike ForEachBox, this also searches boxes that don't show.
  if (!id.empty() && core::EqualsIgnoringCase(root.GetAttribute("id"), id)) return &root;
  for (const auto& child : root.Boxes())
    if (const CssBox* found = GetBoxById(*child, id)) return found;
  return nullptr;
}

}  // namespace platform
