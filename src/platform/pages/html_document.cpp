/*
 * Keeps one page from its mark-up to its drawing, and passes the host's input on to it. SetHtml
 * builds the boxes, PerformLayout gives them places, and painting, link queries and mouse handling
 * then read these places. Without _root there is no page, and the methods return empty results or
 * do nothing. Layout and input run inside Attempt, so a failure there is reported through
 * RenderError and the page stays usable.
 */
#include "platform/pages/html_document.h"

#include "engine/core/guard.h"
#include "engine/core/ref.h"
#include "platform/pages/dom_utils.h"
#include "platform/pages/selection_handler.h"
#include "platform/pages/stylesheet_load_handler.h"

namespace platform {

HtmlDocument::HtmlDocument(CssCanvas view, Settings settings)
    : settings(std::move(settings)), _values(view), _parser(view) {}
HtmlDocument::~HtmlDocument() { Clear(); }

void HtmlDocument::Hide() {
  // The selection and _fixed refer to boxes that _root owns, so they go first. The image handler
  // stays, because SetHtml hides a page that it is still loading.
  _selection = nullptr;
  _fixed.clear();
  _root = nullptr;
  _size = {};
}

void HtmlDocument::Clear() {
  Hide();
  // The member is null before EndLife runs, so nothing that this call sets off can find the old
  // handler here.
  if (const auto sheets = std::exchange(_linkedSheets, nullptr)) sheets->EndLife();
  if (const auto images = std::exchange(_images, nullptr)) images->EndLife();
}

static void FindStylesheetLinks(const CssBox& box, std::vector<HtmlAttributes>& links) {
  // The attributes are copied, as SetHtml destroys the boxes before it hands the list on. Parents
  // come before children, which keeps the links in the order of the mark-up.
  if (DomParser::IsStylesheetLink(box)) links.push_back(box.Tag()->Attributes);
  for (const auto& child : box.Boxes()) FindStylesheetLinks(*child, links);
}

// Pages with linked style sheets stay empty until the style sheets are loaded.
void HtmlDocument::SetHtml(std::string_view html, const CssData& baseStyles) {
  Clear();
  if (html.empty()) return;
  _isLoadComplete = false;
  // LayOutBoxes dereferences _images, so the handler has to be there before any boxes can be laid
  // out.
  _images = core::Make<ImageLoadHandler>(*this);
  // This first tree shows which style sheets are linked. If there are none, it is the page;
  // otherwise it is dropped, and the loader gets its own copy of the mark-up, since `html` is only
  // a view.
  Show(html, baseStyles, {});
  std::vector<HtmlAttributes> links;
  FindStylesheetLinks(*_root, links);
  if (links.empty()) return;
  Hide();
  _linkedSheets = core::Make<StylesheetLoadHandler>(*this);
  _linkedSheets->LoadPage(std::string(html), baseStyles, std::move(links)).Forget();
}

void HtmlDocument::Show(std::string_view html, const CssData& baseStyles,
                        std::span<const CssData> linkedSheets) {
  // The parser adds the page's own styles to this copy, so the caller's base styles stay as they
  // are.
  _styles = baseStyles;
  _root = _parser.GenerateCssTree(html, _styles, "all", linkedSheets);
  _parser.CorrectNesting(*_root);
  // Runs after CorrectNesting, which still rearranges the boxes. The list keeps the order of the
  // tree, and BoxAt relies on that.
  DomUtils::ForEachBox(*_root, [&](const CssBox& box) {
    if (box.Position == "fixed") _fixed.push_back(&box);
  });
  _selection = std::make_unique<SelectionHandler>(*this, *_root);
}

void HtmlDocument::LayOutBoxes(float width, const PageGraphics& graphics) {
  // While this is set, OnImageLoaded asks for no refresh. If the layout throws, _size keeps its
  // earlier value.
  _isInLayout = true;
  Attempt(HtmlErrorType::Layout, "Exception in box layout",
          [&] { _size = CssLayoutEngine(*this, graphics, _values, *_images).PerformLayout(*_root, width); });
  _isInLayout = false;
}

core::Vector2 HtmlDocument::PerformLayout(float width, const PageGraphics& graphics) {
  // A page that waits for its style sheets ends here too, so LoadComplete is left for the first
  // layout that has boxes.
  if (!_root) return {};
  LayOutBoxes(width, graphics);
  // The first pass ran without the awaited pictures, so the boxes are laid out again once these
  // are loaded.
  if (const core::Ref<ImageLoadHandler> images = _images.get(); images->IsAwaited()) {
    images->FinishLoading();
    if (!images) return {};  // the page was removed meanwhile
    LayOutBoxes(width, graphics);
  }
  // The size is copied and the flag set before the event: a handler may replace the page, which
  // resets _size, or lay it out again, which must not raise LoadComplete twice.
  const core::Vector2 size = _size;
  if (!std::exchange(_isLoadComplete, true)) LoadComplete();
  return size;
}

core::Vector2 HtmlDocument::MeasureWithin(core::Vector2 least, core::Vector2 most,
                                          const PageGraphics& graphics) {
  const auto within = [](float size, float least, float most) {
    // The lower limit is applied last and wins over a smaller upper one. A size of 300 with limits
    // 100 and 200 gives 200; with 100 and 0 it stays 300.
    return std::max(least, most > 0 ? std::min(most, size) : size);
  };
  core::Vector2 size = PerformLayout(0, graphics);
  const float width = within(size.x, least.x, most.x);
  // Another width breaks the lines differently, so the height must come from the second pass. A
  // page 900 wide with a limit of 600 is laid out again at 600.
  if (width != size.x) size = PerformLayout(width, graphics);
  return {width, within(size.y, least.y, most.y)};
}

core::Vector2 HtmlDocument::Layout(core::Vector2 size, core::Vector2 least, core::Vector2 most, Sizing sizing,
                                   const PageGraphics& graphics) {
  if (sizing != Sizing::SizeOfPage) {
    // Even a widget of fixed size needs this layout, because it gives the boxes their places.
    const float height = PerformLayout(size.x, graphics).y;
    return sizing == Sizing::Fixed ? size : core::Vector2{size.x, std::max(least.y, height)};
  }
  const core::Vector2 wanted = PerformLayout(0, graphics);
  if (most.x > 0 && wanted.x > most.x) return PerformLayout(most.x, graphics);
  return wanted.x < least.x ? PerformLayout(least.x, graphics) : wanted;
}

void HtmlDocument::PerformPaint(PageGraphics& graphics) {
  if (!_root) return;
  graphics.SmoothsCorners = !AvoidGeometryAntialias;
  CssBoxPainter(*this, graphics).PaintPage(*_root, _fixed);
}

std::vector<HtmlDocument::Link> HtmlDocument::GetLinks() const {
  std::vector<Link> links;
  if (_root)
    DomUtils::ForEachBox(*_root, [&](const CssBox& box) {
      const std::string address = DomUtils::GetLink(box);
      if (address.empty() || box.Visibility != "visible" || !box.Layout) return;
      // Tag() needs no test here: GetLink gives an address only for a and iframe elements.
      Link& link = links.emplace_back(Link{address, DomUtils::GetPlainText(box), box.Tag()->Attributes,
                                           DomUtils::GetVisibleRectangles(box), DomUtils::IsFixed(box)});
      if (!link.IsFixed) return;
      // Fixed boxes are laid out relative to the view, but Places count from the page's corner. At
      // a scroll offset of 300, a fixed link at y 10 is reported at 310; BoxAt subtracts the
      // offset again.
      for (core::Rect& place : link.Places) {
        place.x += ScrollOffset.x;
        place.y += ScrollOffset.y;
      }
    });
  return links;
}

// Fixed boxes lie over all others, and the last ones over the first.
const CssBox* HtmlDocument::BoxAt(core::Vector2 location) const {
  for (auto fixed = _fixed.rbegin(); fixed != _fixed.rend(); ++fixed)
    if (const CssBox* box = DomUtils::GetCssBox(**fixed, location - ScrollOffset)) return box;
  return _root ? DomUtils::GetCssBox(*_root, location) : nullptr;
}

const CssBox* HtmlDocument::LinkBoxAt(core::Vector2 location) const {
  // The innermost box is often a text or picture inside the link, so the search climbs until a box
  // has an address.
  const CssBox* box = BoxAt(location);
  while (box && DomUtils::GetLink(*box).empty()) box = box->ParentBox();
  return box;
}

std::optional<std::string> HtmlDocument::GetLinkAt(core::Vector2 location) const {
  const CssBox* const link = LinkBoxAt(location);
  return link ? std::optional(DomUtils::GetLink(*link)) : std::nullopt;
}

std::optional<std::string> HtmlDocument::GetAttributeAt(core::Vector2 location,
                                                        std::string_view attribute) const {
  const CssBox* box = BoxAt(location);
  while (box && !(box->Tag() && box->Tag()->HasAttribute(attribute))) box = box->ParentBox();
  // An attribute that is present but empty gives an empty string; nullopt means that no box up to
  // the root has it.
  return box ? std::optional(box->GetAttribute(attribute)) : std::nullopt;
}

std::optional<core::Rect> HtmlDocument::GetElementRectangle(std::string_view elementId) const {
  const CssBox* const element = _root ? DomUtils::GetBoxById(*_root, elementId) : nullptr;
  if (!element) return std::nullopt;
  std::optional<core::Rect> place;
  // Until the element is reached, `place` follows the latest rectangle that has a width. From the
  // element on, the first such rectangle is final, and if none follows, the one before it remains.
  // A hidden element is never reached and gives nullopt.
  bool isReached = false, isFound = false;
  DomUtils::ForEachBox(*_root, [&](const CssBox& box) {
    isReached |= &box == element;
    if (isFound || !box.Layout) return;
    for (const core::Rect& rect : DomUtils::GetRectangles(box)) {
      if (rect.width <= 0 || isFound) continue;
      place = rect;
      isFound = isReached;
    }
  });
  return isReached ? place : std::nullopt;
}

bool HtmlDocument::IsMouseInContainer(core::Vector2 location) const {
  return location.x >= 0 && location.x <= _size.x && location.y >= 0 && location.y <= _size.y;
}

void HtmlDocument::HandleMouseDown(PageControl& parent, core::Vector2 location) {
  if (!_selection) return;
  // Presses outside the page are passed on as well, with a flag, whereas the other mouse methods
  // that take a location ignore them.
  Attempt(HtmlErrorType::KeyboardMouse, "Failed mouse down handle",
          [&] { _selection->HandleMouseDown(parent, location, IsMouseInContainer(location)); });
}

void HtmlDocument::HandleMouseUp(PageControl::MouseButton button, core::Vector2 location) {
  if (!_selection || !IsMouseInContainer(location)) return;
  Attempt(HtmlErrorType::KeyboardMouse, "Failed mouse up handle", [&] {
    const bool isLeft = button == PageControl::MouseButton::Left;
    // The selection hears of every button first. Only a left release for which it returns false
    // can follow a link.
    if (_selection->HandleMouseUp(isLeft) || !isLeft) return;
    if (const CssBox* const link = LinkBoxAt(location))
      HandleLinkClicked(DomUtils::GetLink(*link), link->Tag()->Attributes);
  });
}

void HtmlDocument::HandleMouseDoubleClick(core::Vector2 location) {
  if (!_selection || !IsMouseInContainer(location)) return;
  Attempt(HtmlErrorType::KeyboardMouse, "Failed mouse double click handle",
          [&] { _selection->SelectWord(location); });
}

void HtmlDocument::HandleMouseMove(PageControl& parent, core::Vector2 location) {
  if (!_selection || !IsMouseInContainer(location)) return;
  Attempt(HtmlErrorType::KeyboardMouse, "Failed mouse move handle",
          [&] { _selection->HandleMouseMove(parent, location); });
}

void HtmlDocument::HandleMouseLeave(PageControl& parent) {
  if (!_selection) return;
  Attempt(HtmlErrorType::KeyboardMouse, "Failed mouse leave handle",
          [&] { _selection->HandleMouseLeave(parent); });
}

void HtmlDocument::HandleKeyDown(PageControl& parent, char key, bool isControlDown) {
  if (!_selection || !isControlDown) return;
  Attempt(HtmlErrorType::KeyboardMouse, "Failed key down handle", [&] {
    if (key == 'A') _selection->SelectAll();
    if (key == 'C') _selection->CopySelectedHtml(parent);
  });
}

std::string HtmlDocument::SelectedText() const { return _selection ? _selection->GetSelectedText() : ""; }
std::string HtmlDocument::SelectedHtml() const { return _selection ? _selection->GetSelectedHtml() : ""; }
void HtmlDocument::ClearSelection() {
  if (_selection) _selection->ClearSelection();
}

std::string HtmlDocument::GetHtml(HtmlGenerationStyle styleGen) const {
  return _root ? GenerateHtml(*_root, styleGen, _styles) : "";
}

void HtmlDocument::HandleLinkClicked(const std::string& address, const HtmlAttributes& attributes) {
  HtmlLinkClickedEventArgs click{address, attributes};
  // The exception gets a type of its own because Attempt, which surrounds this call in
  // HandleMouseUp, would otherwise report it and not pass it on.
  try {
    LinkClicked(click);
  } catch (const std::exception& error) {
    throw HtmlLinkClickedException(std::string("Error in link clicked intercept: ") + error.what());
  }
  // The page itself follows only addresses within it: "#part" scrolls to the element "part", while
  // a lone "#" names none.
  if (click.Handled || address.size() < 2 || address.front() != '#') return;
  if (const auto place = GetElementRectangle(address.substr(1))) ScrollChange(place->Min());
}

void HtmlDocument::RequestRefresh(bool changesLayout) const {
  Attempt(HtmlErrorType::General, "Failed refresh request", [&] { Refresh(changesLayout); });
}

void HtmlDocument::ReportError(HtmlErrorType type, const std::string& message) const {
  core::Guarded("a page's RenderError", [&] { RenderError({type, message}); });
}

// An image that is there at once needs no refresh: the layout that asked for it uses it already.
void HtmlDocument::OnImageLoaded(bool changesLayout) {
  if (!_isInLayout) RequestRefresh(changesLayout);
}

}  // namespace platform
