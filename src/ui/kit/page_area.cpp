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

// The platform describes the videos of its mails as their sites would.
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
  std::filesystem::remove_all(PicturesFolder(), notThere);
}

void PageArea::SetHtml(const std::string& html) {
  const auto* const scroll = GetObject().GetInParents<ScrollView>();
  const core::Vector2 view = scroll ? scroll->GetRect().Rect().Size() : Canvas::ScreenSize();
  _page = std::make_unique<HtmlDocument>(
      platform::CssCanvas{int32_t(view.x), int32_t(view.y)},
      HtmlDocument::Settings{.Cache = PicturesFolder(), .Videos = VideoServices()});
  _page->LinkClicked.Add<&PageArea::OnLinkClicked>(this);
  _page->ImageLoad.Add<&PageArea::OnImageLoad>(this);
  _page->StylesheetLoad.Add<&PageArea::OnStylesheetLoad>(this);
  _page->Refresh.Add<&PageArea::OnRefresh>(this);
  _page->ScrollChange.Add<&PageArea::ScrollTo>(this);
  _errors = _page->RenderError.Add(LogError);
  _page->SetHtml(html);
  ForgetLinks();
  OnRefresh(true);
}

void PageArea::OnRefresh(bool changesLayout) {
  if (!changesLayout) return;  // it is drawn in each frame
  _isLaidOut = false;
  SizeChanged();
}

std::optional<Extent> PageArea::HeightWanted(float width) const {
  if (!_page) return Extent{};
  if (!std::exchange(_isLaidOut, true) || width != _size.x) {
    _size = {width, _page->PerformLayout(width, PagePainter()).y};
    _areLinksPlaced = false;
  }
  return Extent{_size.y, _size.y, 0};
}

void PageArea::ScrollTo(core::Vector2 place) {
  constexpr float kSeconds = 0.3f;
  if (auto* const scroll = GetObject().GetInParents<ScrollView>())
    scroll->ScrollTo(core::Min({0, place.y}, scroll->End()), kSeconds);
}

void PageArea::ForgetLinks() {
  for (const auto& link : std::exchange(_links, {})) {
    if (!link) continue;
    link->GetObject().SetActive(false);  // it is there until the end of the frame
    link->GetObject().Destroy();
  }
}

void PageArea::FollowScrolling() {
  const auto* const scroll = GetObject().GetInParents<ScrollView>();
  if (!scroll || scroll->Position() == _page->ScrollOffset) return;
  _page->ScrollOffset = scroll->Position();
  if (_hasFixedLinks) _areLinksPlaced = false;
}

// Those that are there only move: somebody may be pressing one as a picture comes.
void PageArea::LateUpdate() {
  if (!_page) return;
  FollowScrolling();
  if (std::exchange(_areLinksPlaced, true)) return;
  size_t count = 0;
  _hasFixedLinks = false;
  for (const auto& link : _page->GetLinks()) {
    _hasFixedLinks |= link.IsFixed;
    for (const core::Rect& place : link.Places) {
      if (count == _links.size()) _links.emplace_back(&AddLink(link.Text, link.Address, link.Attributes));
      RectTransform& rect = *_links[count++];
      rect.SetSize(place.Size());
      rect.SetOffset({place.Center().x, -place.Center().y});
    }
  }
}

RectTransform& PageArea::AddLink(const std::string& text, const std::string& address,
                                 const platform::HtmlAttributes& attributes) {
  RectTransform& rect = RectTransform::Create(text, &GetTransform());
  rect.SetAnchors({0, 1}, {0, 1});
  constexpr float kFinger = 16;
  rect.GetObject().Add<TouchArea>().touchMargin = kFinger;
  auto& button = rect.GetObject().Add<Button>();
  button.Own(
      button.Clicked.Add([this, address, attributes] { _page->HandleLinkClicked(address, attributes); }));
  return rect;
}

void PageArea::Draw(Painter& painter) {
  if (!_page) return;
  const core::Rect area = Area();
  PagePainter page(&painter, {area.x, area.YMax()});
  _page->PerformPaint(page);
}

}  // namespace ui
