/*
 * Lays out an HTML document at the width it is offered, paints it, and keeps a button over each
 * line of its links. SetHtml replaces the document and marks the layout as stale. HeightWanted
 * then lays it out and marks the links as unplaced, and LateUpdate passes the scroll position on
 * to the document before it places the buttons. The two flags _isLaidOut and _areLinksPlaced carry
 * the work from one step to the next, so whatever moves content has to clear the right one.
 */
#include "ui/kit/page_area.h"

#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "platform/pages/html_document.h"
#include "ui/kit/page_painter.h"

namespace ui {

using platform::HtmlDocument;

static std::filesystem::path PicturesFolder() { return core::Folders::Data() / "cache/pages"; }

// The server that sends the mails stands in for the video sites: it describes the videos in these mails.
static platform::VideoServices VideoServices() {
  const std::string platform = core::Environment::At("platform").Url();
  return {.Youtube = platform, .Vimeo = platform};
}

static void LogError(const platform::HtmlErrorEventArgs& error) {
  logging::Warning("Something on a page is missing: {reason}", {error.Message});
}

PageArea::PageArea() { takesTouches = false; }
PageArea::~PageArea() = default;

void PageArea::ForgetPictures() {
  std::error_code notThere;
  // With an error code as argument, remove_all doesn't throw when the deletion fails.
  std::filesystem::remove_all(PicturesFolder(), notThere);
}

void PageArea::SetHtml(const std::string& html) {
  const auto* const scroll = GetObject().GetInParents<ScrollView>();
  const core::Vector2 view = scroll ? scroll->GetRect().Rect().Size() : Canvas::ScreenSize();
  _page = std::make_unique<HtmlDocument>(
      platform::CssCanvas{int32_t(view.x), int32_t(view.y)},
      HtmlDocument::Settings{.Cache = PicturesFolder(), .Videos = VideoServices()});
  // The handlers are connected before the document gets its HTML, so that events raised while it
  // is read already reach them.
  _page->LinkClicked.Add<&PageArea::OnLinkClicked>(this);
  _page->ImageLoad.Add<&PageArea::OnImageLoad>(this);
  _page->StylesheetLoad.Add<&PageArea::OnStylesheetLoad>(this);
  _page->Refresh.Add<&PageArea::OnRefresh>(this);
  _page->ScrollChange.Add<&PageArea::ScrollTo>(this);
  _errors = _page->RenderError.Add(LogError);
  _page->SetHtml(html);
  // The old buttons hold indexes into the links of the former document, so they can't be kept for
  // the new one.
  ForgetLinks();
  OnRefresh(true);
}

void PageArea::OnRefresh(bool changesLayout) {
  if (!changesLayout) return;  // the page is painted in each frame anyway
  _isLaidOut = false;
  SizeChanged();
}

std::optional<LayoutSize> PageArea::HeightWanted(float width) const {
  if (!_page) return LayoutSize{};
  // The exchange sets the flag and returns its old value, so asking again at the same width reuses
  // the stored height. The layout only measures texts, for which a PagePainter without a painter
  // is enough.
  if (!std::exchange(_isLaidOut, true) || width != _size.x) {
    _size = {width, _page->PerformLayout(width, PagePainter()).y};
    _areLinksPlaced = false;
  }
  return LayoutSize{_size.y, _size.y, 0};
}

void PageArea::ScrollTo(core::Vector2 place) {
  constexpr float kSeconds = 0.3f;
  // The target is capped at the end of the scroll range, so a place near the bottom of the page
  // may stop below the top of the view.
  if (auto* const scroll = GetObject().GetInParents<ScrollView>())
    scroll->ScrollTo(core::Min({0, place.y}, scroll->End()), kSeconds);
}

void PageArea::ForgetLinks() {
  for (const auto& lines : std::exchange(_links, {}))
    for (const auto& link : lines) {
      if (!link) continue;
      link->GetObject().SetActive(false);  // Destroy takes effect at the end of the frame
      link->GetObject().Destroy();
    }
}

void PageArea::FollowScrolling() {
  const auto* const scroll = GetObject().GetInParents<ScrollView>();
  if (!scroll || scroll->Position() == _page->ScrollOffset) return;
  _page->ScrollOffset = scroll->Position();
  // Fixed links stay where they are on the screen, so their place on the page changes with each
  // scroll. The other buttons move along with the page.
  if (_hasFixedLinks) _areLinksPlaced = false;
}

void PageArea::LateUpdate() {
  if (!_page) return;
  // This comes first because it may clear _areLinksPlaced, which the next line reads.
  FollowScrolling();
  if (!std::exchange(_areLinksPlaced, true)) PlaceLinks();
}

// Each link keeps its buttons when it moves: the player may be pressing one while a picture arrives.
void PageArea::PlaceLinks() {
  const std::vector<HtmlDocument::Link> links = _page->GetLinks();
  _hasFixedLinks = std::ranges::any_of(links, &HtmlDocument::Link::IsFixed);
  // The list only grows here. Entries beyond the current links get no places, so their buttons are
  // switched off below but kept.
  _links.resize(std::max(_links.size(), links.size()));
  for (size_t number = 0; number < _links.size(); ++number) {
    auto& lines = _links[number];
    const auto places = number < links.size() ? links[number].Places : std::vector<core::Rect>();
    while (lines.size() < places.size()) lines.emplace_back(&AddLink(number, links[number].Text));
    for (size_t line = 0; line < lines.size(); ++line) {
      RectTransform& rect = *lines[line];
      // If a link shrinks from 3 lines to 2, its third button becomes inactive, and it is used
      // again when the link needs 3 lines.
      rect.GetObject().SetActive(line < places.size());
      if (line >= places.size()) continue;
      rect.SetSize(places[line].Size());
      // The buttons are anchored to the upper left corner and their y grows upwards, while the
      // page's y grows downwards, hence the minus.
      rect.SetOffset({places[line].Center().x, -places[line].Center().y});
      constexpr float kFinger = 16;  // added around each link; less for small text, as links may be close
      rect.GetObject().Get<TouchArea>()->touchMargin = std::min(kFinger, places[line].height / 3);
    }
  }
}

// The address is looked up when the link is pressed, because a video's address arrives late.
RectTransform& PageArea::AddLink(size_t number, const std::string& text) {
  RectTransform& rect = RectTransform::Create(text, &GetTransform());
  rect.SetAnchors({0, 1}, {0, 1});
  rect.GetObject().Add<TouchArea>();
  auto& button = rect.GetObject().Add<Button>();
  button.Own(button.Clicked.Add([this, number] {
    const HtmlDocument::Link link = _page->GetLinks().at(number);
    _page->HandleLinkClicked(link.Address, link.Attributes);
  }));
  return rect;
}

void PageArea::Draw(Painter& painter) {
  if (!_page) return;
  const core::Rect area = Area();
  // The page starts at the upper edge of the area, which is YMax because the painter's y grows
  // upwards.
  PagePainter page(&painter, {area.x, area.YMax()});
  _page->PerformPaint(page);
}

}  // namespace ui
