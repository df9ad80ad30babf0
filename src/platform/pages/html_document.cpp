#include "platform/pages/html_document.h"

#include "platform/pages/dom_utils.h"

namespace platform {

HtmlDocument::HtmlDocument(CssCanvas view, Settings settings)
    : settings(std::move(settings)), _values(view), _parser(view) {}
HtmlDocument::~HtmlDocument() { Clear(); }

void HtmlDocument::Clear() {
  _root = nullptr;
  if (const auto images = std::exchange(_images, nullptr)) images->EndLife();
}

void HtmlDocument::SetHtml(std::string_view html) {
  Clear();
  if (html.empty()) return;
  _isLoadComplete = false;
  _root = _parser.GenerateCssTree(html, "all");
  _parser.CorrectNesting(*_root);
  _images = core::Make<ImageLoadHandler>(*this);
}

core::Vector2 HtmlDocument::PerformLayout(float width, const PageGraphics& graphics) {
  if (!_root) return {};
  core::Vector2 size;
  _isInLayout = true;
  try {
    size = CssLayoutEngine(graphics, _values, *_images, Pages).PerformLayout(*_root, width);
  } catch (const core::Error& error) {
    ReportError(HtmlErrorType::Layout, std::string("Exception in box layout: ") + error.what());
  }
  _isInLayout = false;
  if (!std::exchange(_isLoadComplete, true)) LoadComplete();
  return size;
}

void HtmlDocument::PerformPaint(PageGraphics& graphics) {
  if (_root) CssBoxPainter(graphics, ScrollOffset, SelectionColors).PaintPage(*_root);
}

std::vector<HtmlDocument::Link> HtmlDocument::GetLinks() const {
  std::vector<Link> links;
  if (_root)
    DomUtils::ForEachBox(*_root, [&](const CssBox& box) {
      if (!DomUtils::IsLink(box) || box.Visibility != "visible" || !box.Layout) return;
      Link& link = links.emplace_back(Link{box.HrefLink(), DomUtils::GetPlainText(box), box.Tag()->Attributes,
                                           DomUtils::GetRectangles(box), DomUtils::IsFixed(box)});
      if (!link.IsFixed) return;
      for (core::Rect& place : link.Places) {
        place.x += ScrollOffset.x;
        place.y += ScrollOffset.y;
      }
    });
  return links;
}

std::optional<std::string> HtmlDocument::GetLinkAt(core::Vector2 location) const {
  const CssBox* const link = _root ? DomUtils::GetLinkBox(*_root, location) : nullptr;
  return link ? std::optional(link->HrefLink()) : std::nullopt;
}

std::optional<std::string> HtmlDocument::GetAttributeAt(core::Vector2 location,
                                                        std::string_view attribute) const {
  const CssBox* box = _root ? DomUtils::GetCssBox(*_root, location) : nullptr;
  while (box && !(box->Tag() && box->Tag()->HasAttribute(attribute))) box = box->ParentBox();
  return box ? std::optional(box->GetAttribute(attribute)) : std::nullopt;
}

std::optional<core::Rect> HtmlDocument::GetElementRectangle(std::string_view elementId) const {
  const CssBox* const box = _root ? DomUtils::GetBoxById(*_root, elementId) : nullptr;
  if (!box || !box->Layout) return std::nullopt;
  const auto places = DomUtils::GetRectangles(*box);
  return places.empty() ? std::nullopt : std::optional(places.front());
}

void HtmlDocument::HandleLinkClicked(const std::string& address, const HtmlAttributes& attributes) {
  HtmlLinkClickedEventArgs click{address, attributes};
  LinkClicked(click);
  if (click.Handled || address.size() < 2 || address.front() != '#') return;
  if (const auto place = GetElementRectangle(address.substr(1))) ScrollChange(place->Min());
}

void HtmlDocument::ReportError(HtmlErrorType type, const std::string& message) const {
  RenderError({type, message});
}

// One that is there at once is seen by the layout that asked for it.
void HtmlDocument::OnImageLoaded(bool changesLayout) {
  if (!_isInLayout) Refresh(changesLayout);
}

}  // namespace platform
