#pragma once

#include "engine/ui/graphic.h"
#include "platform/pages/html_events.h"

namespace platform {
class HtmlDocument;
}

namespace ui {

class ScrollView;

// A web page among widgets. It is as wide as there is room, and as high as its content then needs. Its links
// are buttons, named after their text. Links to a place on the same page scroll there.
class PageArea final : public Graphic {
 public:
  PageArea();
  ~PageArea() override;

  core::Event<platform::HtmlLinkClickedEventArgs&> LinkClicked;
  core::Event<platform::HtmlImageLoadEventArgs&> ImageLoad;
  core::Event<platform::HtmlStylesheetLoadEventArgs&> StylesheetLoad;

  void SetHtml(const std::string& html);
  static void ForgetPictures();  // deletes the downloaded pictures of all pages

  void Draw(Painter& painter) override;
  std::optional<LayoutSize> HeightWanted(float width) const override;

 protected:
  void LateUpdate() override;

 private:
  void OnLinkClicked(platform::HtmlLinkClickedEventArgs& click) { LinkClicked(click); }
  void OnImageLoad(platform::HtmlImageLoadEventArgs& question) { ImageLoad(question); }
  void OnStylesheetLoad(platform::HtmlStylesheetLoadEventArgs& question) { StylesheetLoad(question); }
  void OnRefresh(bool changesLayout);
  void ScrollTo(core::Vector2 place);
  void FollowScrolling();
  void ForgetLinks();
  void PlaceLinks();
  RectTransform& AddLink(size_t number, const std::string& text);

  std::unique_ptr<platform::HtmlDocument> _page;
  core::Connection _errors;
  mutable core::Vector2 _size;  // of the last layout
  mutable bool _isLaidOut = false, _areLinksPlaced = false;
  bool _hasFixedLinks = false;
  std::vector<std::vector<core::Ref<RectTransform>>> _links;  // for each link, a button on each of its lines
};

}  // namespace ui
