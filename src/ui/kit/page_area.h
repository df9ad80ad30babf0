#pragma once

#include "engine/ui/graphic.h"

namespace platform {
class HtmlDocument;
}

namespace ui {

// A web page among widgets: as wide as there is room, and as high as that makes it. Its links are buttons, named by
// their words.
class PageArea final : public Graphic {
 public:
  PageArea();
  ~PageArea() override;

  core::Event<const std::string&> LinkClicked;  // with its address

  void SetHtml(const std::string& html);
  std::set<std::string> PictureLocations() const;
  void SetPicture(const std::string& location, std::shared_ptr<render::Texture> picture);

  void Draw(Painter& painter) override;
  std::optional<Extent> HeightWanted(float width) const override;

 protected:
  void LateUpdate() override;

 private:
  void ForgetLinks();
  RectTransform& AddLink(const std::string& text, const std::string& address);

  const std::unique_ptr<platform::HtmlDocument> _page;
  mutable core::Vector2 _size;  // of the last layout
  mutable bool _isLaidOut = false, _areLinksPlaced = false;
  std::vector<core::Ref<RectTransform>> _links;
};

}  // namespace ui
