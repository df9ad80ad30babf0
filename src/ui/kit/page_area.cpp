#include "ui/kit/page_area.h"

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "platform/pages/html_document.h"
#include "ui/kit/page_painter.h"

namespace ui {

static platform::CssCanvas View() {
  const core::Vector2 size = Canvas::ScreenSize();
  return {int32_t(size.x), int32_t(size.y)};
}

PageArea::PageArea() : _page(std::make_unique<platform::HtmlDocument>(View())) { takesTouches = false; }
PageArea::~PageArea() = default;

void PageArea::SetHtml(const std::string& html) {
  _page->SetHtml(html);
  ForgetLinks();
  _isLaidOut = false;
  SizeChanged();
}

std::set<std::string> PageArea::PictureLocations() const { return _page->PictureLocations(); }

void PageArea::SetPicture(const std::string& location, std::shared_ptr<render::Texture> picture) {
  _page->SetPicture(location, std::move(picture));
  _isLaidOut = false;
  SizeChanged();
}

std::optional<Extent> PageArea::HeightWanted(float width) const {
  if (!std::exchange(_isLaidOut, true) || width != _size.x) {
    _size = {width, _page->PerformLayout(width, PagePainter()).y};
    _areLinksPlaced = false;
  }
  return Extent{_size.y, _size.y, 0};
}

void PageArea::ForgetLinks() {
  for (const auto& link : std::exchange(_links, {})) {
    if (!link) continue;
    link->GetObject().SetActive(false);  // it is there until the end of the frame
    link->GetObject().Destroy();
  }
}

// Those that are there only move: somebody may be pressing one as a picture comes.
void PageArea::LateUpdate() {
  if (std::exchange(_areLinksPlaced, true)) return;
  size_t count = 0;
  for (const auto& link : _page->GetLinks())
    for (const core::Rect& place : link.Places) {
      if (count == _links.size()) _links.emplace_back(&AddLink(link.Text, link.Address));
      RectTransform& rect = *_links[count++];
      rect.SetSize(place.Size());
      rect.SetOffset({place.Center().x, -place.Center().y});
    }
}

RectTransform& PageArea::AddLink(const std::string& text, const std::string& address) {
  RectTransform& rect = RectTransform::Create(text, &GetTransform());
  rect.SetAnchors({0, 1}, {0, 1});
  constexpr float kFinger = 16;
  rect.GetObject().Add<TouchArea>().touchMargin = kFinger;
  auto& button = rect.GetObject().Add<Button>();
  button.Own(button.Clicked.Add([this, address] { LinkClicked(address); }));
  return rect;
}

void PageArea::Draw(Painter& painter) {
  const core::Rect area = Area();
  PagePainter page(&painter, {area.x, area.YMax()});
  _page->PerformPaint(page);
}

}  // namespace ui
