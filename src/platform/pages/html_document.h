#pragma once

#include "engine/core/event.h"
#include "platform/pages/css_box_painter.h"
#include "platform/pages/dom_parser.h"
#include "platform/pages/html_writer.h"
#include "platform/pages/page_control.h"

namespace platform {

class SelectionHandler;
class StylesheetLoadHandler;

// A page that is laid out and drawn as browsers do, with lines, tables and margins.
//
//   HtmlDocument page({1045, 1800});
//   page.SetHtml(text);
//   const core::Vector2 size = page.PerformLayout(1045, graphics);
//   page.PerformPaint(graphics);
//
// Hosts with a mouse call the Handle… methods, so that texts can be selected and copied, and links clicked.
//
// All places are pixels from the page's upper left corner.
class HtmlDocument {
 public:
  struct Settings {
    std::filesystem::path Folder;  // whose files the page may show; empty: no local files
    std::filesystem::path Cache;   // for pictures from the web; empty: they aren't kept
    VideoServices Videos;
  };
  explicit HtmlDocument(CssCanvas view, Settings settings = {});
  ~HtmlDocument();
  const Settings settings;

  core::Event<> LoadComplete;  // a page was laid out for the first time
  core::Event<bool> Refresh;   // the page must be drawn again; true: laid out again, too
  core::Event<HtmlLinkClickedEventArgs&> LinkClicked;  // whoever shows the page opens the link
  core::Event<core::Vector2> ScrollChange;             // a link to this place on the page was clicked
  core::Event<HtmlImageLoadEventArgs&> ImageLoad;      // the page is about to load a picture
  core::Event<HtmlStylesheetLoadEventArgs&> StylesheetLoad;
  core::Event<const HtmlErrorEventArgs&> RenderError;  // something on the page is missing

  CssPages Pages;
  core::Vector2 ScrollOffset;  // how far the page is scrolled; fixed boxes stay in place
  PageSelectionColors SelectionColors;
  bool AvoidAsyncImagesLoading = false;  // the first layout waits for the pictures that the page loads itself
  bool AvoidGeometryAntialias = false;   // draws rounded corners without antialiasing

  // Replaces the page. Empty `html` only removes it. The page's own styles are added to `baseStyles`.
  void SetHtml(std::string_view html, const CssData& baseStyles = CssData::Default());
  void Clear();
  // Returns the page's size. If `width` is 0, the page is as wide as its longest line.
  core::Vector2 PerformLayout(float width, const PageGraphics& graphics);
  // For widgets that are as large as their page: lays the page out in its natural size, but no smaller than
  // `least` and no larger than `most`. 0 means no limit.
  core::Vector2 MeasureWithin(core::Vector2 least, core::Vector2 most, const PageGraphics& graphics);
  // For widgets that have a size already: lays the page out and returns the widget's new size.
  enum class Sizing : uint8_t { Fixed, HeightOfPage, SizeOfPage };
  core::Vector2 Layout(core::Vector2 size, core::Vector2 least, core::Vector2 most, Sizing sizing,
                       const PageGraphics& graphics);
  void PerformPaint(PageGraphics& graphics);

  // A link on the page, with its places in the last layout.
  struct Link {
    std::string Address, Text;
    HtmlAttributes Attributes;
    std::vector<core::Rect> Places;  // one for each line that the link covers
    bool IsFixed = false;            // doesn't scroll with the page
  };
  std::vector<Link> GetLinks() const;
  std::optional<std::string> GetLinkAt(core::Vector2 location) const;
  std::optional<std::string> GetAttributeAt(core::Vector2 location, std::string_view attribute) const;
  // An element without a place of its own, such as <a id="part"></a> or a table's row, is where the next thing
  // on the page is, or else the last one.
  std::optional<core::Rect> GetElementRectangle(std::string_view elementId) const;

  bool IsSelectionEnabled = true, IsContextMenuEnabled = true;
  void HandleMouseDown(PageControl& parent, core::Vector2 location);
  void HandleMouseUp(PageControl::MouseButton button, core::Vector2 location);
  void HandleMouseDoubleClick(core::Vector2 location);
  void HandleMouseMove(PageControl& parent, core::Vector2 location);
  void HandleMouseLeave(PageControl& parent);
  void HandleKeyDown(PageControl& parent, char key, bool isControlDown);  // A selects all, C copies
  std::string SelectedText() const;
  std::string SelectedHtml() const;
  void ClearSelection();

  std::string GetHtml(HtmlGenerationStyle styleGen) const;
  const CssData& Styles() const { return _styles; }  // the base styles of SetHtml, and the page's own

  void HandleLinkClicked(const std::string& address, const HtmlAttributes& attributes);
  void RequestRefresh(bool changesLayout) const;
  void ReportError(HtmlErrorType type, const std::string& message) const;
  // Runs `action`, and reports its exceptions instead of throwing them, so that a failure doesn't cost the
  // whole page. Only HtmlLinkClickedException is passed on.
  template <class Action>
  void Attempt(HtmlErrorType type, const char* failure, const Action& action) const {
    try {
      action();
    } catch (const HtmlLinkClickedException&) {
      throw;
    } catch (const std::exception& error) {
      ReportError(type, std::string(failure) + ": " + error.what());
    }
  }

 private:
  friend class ImageLoadHandler;
  friend class SelectionHandler;
  friend class StylesheetLoadHandler;
  void Show(std::string_view html, const CssData& baseStyles, std::span<const CssData> linkedSheets);
  void Hide();
  bool IsMouseInContainer(core::Vector2 location) const;
  const CssBox* BoxAt(core::Vector2 location) const;  // the innermost box, or null
  const CssBox* LinkBoxAt(core::Vector2 location) const;
  void OnImageLoaded(bool changesLayout);
  void LayOutBoxes(float width, const PageGraphics& graphics);

  const CssValueParser _values;
  const DomParser _parser;
  CssData _styles;
  std::unique_ptr<CssBox> _root;
  std::unique_ptr<SelectionHandler> _selection;  // null without a page
  std::shared_ptr<ImageLoadHandler> _images;
  std::shared_ptr<StylesheetLoadHandler> _linkedSheets;
  std::vector<const CssBox*> _fixed;
  core::Vector2 _size;  // of the last layout
  bool _isLoadComplete = false, _isInLayout = false;
};

}  // namespace platform
