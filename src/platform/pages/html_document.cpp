#include "platform/pages/html_document.h"

#include "platform/pages/css_box_painter.h"

namespace platform {

template <class Visit>
static void ForEachBox(const CssBox& box, const Visit& visit) {
  if (box.Display == "none") return;
  visit(box);
  for (const auto& child : box.Boxes()) ForEachBox(*child, visit);
}

void HtmlDocument::SetHtml(std::string_view html) {
  _root = _parser.GenerateCssTree(html, "all");
  _parser.CorrectNesting(*_root);
}

core::Vector2 HtmlDocument::PerformLayout(float width, const PageGraphics& graphics) {
  return _root ? CssLayoutEngine(graphics, _values, Pages).PerformLayout(*_root, width, _pictures)
               : core::Vector2();
}

void HtmlDocument::PerformPaint(PageGraphics& graphics) const {
  if (_root) CssBoxPainter(graphics).Paint(*_root);
}

static std::string TextOf(const CssBox& box) {
  std::string text;
  ForEachBox(box, [&](const CssBox& inside) {
    const std::string words = inside.IsTag("img") ? inside.GetAttribute("alt") : inside.WordsText();
    if (!text.empty() && !words.empty()) text += ' ';
    text += words;
  });
  return text;
}

std::vector<HtmlDocument::Link> HtmlDocument::GetLinks() const {
  std::vector<Link> links;
  if (!_root) return links;
  ForEachBox(*_root, [&](const CssBox& box) {
    if (!box.IsTag("a") || box.HrefLink().empty() || box.Visibility != "visible" || !box.Layout) return;
    const CssBoxLayout& layout = *box.Layout;
    links.push_back({box.HrefLink(), TextOf(box),
                     box.IsInline() ? layout.Rectangles : std::vector<core::Rect>{layout.Bounds()}});
  });
  return links;
}

std::set<std::string> HtmlDocument::PictureLocations() const {
  std::set<std::string> locations;
  if (!_root) return locations;
  ForEachBox(*_root, [&](const CssBox& box) {
    if (box.IsTag("img") && !box.Src().empty()) locations.insert(box.Src());
  });
  return locations;
}

void HtmlDocument::SetPicture(const std::string& location, std::shared_ptr<render::Texture> picture) {
  _pictures[location] = std::move(picture);
}

}  // namespace platform
