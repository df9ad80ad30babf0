#pragma once

#include "engine/core/event.h"
#include "platform/pages/css_box_painter.h"
#include "platform/pages/dom_parser.h"

namespace platform {

// A page that is laid out and drawn as browsers do, with lines, tables and margins.
//
//   HtmlDocument page({1045, 1800});
//   page.SetHtml(text);
//   const core::Vector2 size = page.PerformLayout(1045, graphics);
//   page.PerformPaint(graphics);
//
// All places are pixels from the page's upper left corner.
class HtmlDocument {
 public:
  struct Settings {
    std::filesystem::path Folder;  // of a page that is a file here: it may show those beside it
    std::filesystem::path Cache;   // keeps pictures from elsewhere; none: they come anew each time
  };
  explicit HtmlDocument(CssCanvas view, Settings settings = {});
  ~HtmlDocument();
  const Settings settings;

  core::Event<> LoadComplete;                          // a page was laid out for the first time
  core::Event<bool> Refresh;                           // wants to be drawn again; true: to be laid out, too
  core::Event<HtmlLinkClickedEventArgs&> LinkClicked;  // whoever shows the page goes there
  core::Event<core::Vector2> ScrollChange;             // to a place on the page
  core::Event<HtmlImageLoadEventArgs&> ImageLoad;      // the page is about to load a picture
  core::Event<const HtmlErrorEventArgs&> RenderError;  // something on the page is missing

  CssPages Pages;
  core::Vector2 ScrollOffset;  // how far the page has moved under its view: fixed boxes stay
  PageSelectionColors SelectionColors;

  void SetHtml(std::string_view html);  // in place of the last page; empty: there is none
  void Clear();
  // Returns the page's size. Without a width it is as wide as its longest line.
  core::Vector2 PerformLayout(float width, const PageGraphics& graphics);
  void PerformPaint(PageGraphics& graphics);

  // Of the last layout
  struct Link {
    std::string Address, Text;
    HtmlAttributes Attributes;
    std::vector<core::Rect> Places;  // one on each of its lines
    bool IsFixed = false;            // it doesn't move with the page
  };
  std::vector<Link> GetLinks() const;
  std::optional<std::string> GetLinkAt(core::Vector2 location) const;
  std::optional<std::string> GetAttributeAt(core::Vector2 location, std::string_view attribute) const;
  std::optional<core::Rect> GetElementRectangle(std::string_view elementId) const;

  void HandleLinkClicked(const std::string& address, const HtmlAttributes& attributes);
  void ReportError(HtmlErrorType type, const std::string& message) const;

 private:
  friend class ImageLoadHandler;
  void OnImageLoaded(bool changesLayout);

  const CssValueParser _values;
  const DomParser _parser;
  std::unique_ptr<CssBox> _root;
  std::shared_ptr<ImageLoadHandler> _images;
  bool _isLoadComplete = false, _isInLayout = false;
};

}  // namespace platform
