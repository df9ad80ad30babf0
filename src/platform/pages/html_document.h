#pragma once

#include "platform/pages/css_layout.h"
#include "platform/pages/dom_parser.h"

namespace platform {

// A page that is laid out and drawn as browsers do, with lines, tables and margins.
//
//   HtmlDocument page({1045, 1800});
//   page.SetHtml(text);
//   const core::Vector2 size = page.PerformLayout(1045, graphics);
//   page.PerformPaint(graphics);
class HtmlDocument {
 public:
  explicit HtmlDocument(CssCanvas view) : _values(view), _parser(view) {}

  CssPages Pages;

  void SetHtml(std::string_view html);
  core::Vector2 PerformLayout(float width, const PageGraphics& graphics);  // returns the page's size
  void PerformPaint(PageGraphics& graphics) const;

  struct Link {
    std::string Address, Text;
    std::vector<core::Rect> Places;  // one on each of its lines
  };
  std::vector<Link> GetLinks() const;  // of the last layout

  // Where its pictures are, as the page says it. Those that come are seen after the next layout.
  std::set<std::string> PictureLocations() const;
  void SetPicture(const std::string& location, std::shared_ptr<render::Texture> picture);

 private:
  const CssValueParser _values;
  const DomParser _parser;
  std::unique_ptr<CssBox> _root;
  std::map<std::string, std::shared_ptr<render::Texture>> _pictures;
};

}  // namespace platform
