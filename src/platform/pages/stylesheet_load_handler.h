#pragma once

#include "engine/core/task.h"
#include "platform/pages/css_data.h"
#include "platform/pages/html_events.h"

namespace platform {

class HtmlDocument;

// Downloads linked style sheets, unless the page's host provides them. Must not outlive the page.
class StylesheetLoadHandler final : public core::Object {
 public:
  explicit StylesheetLoadHandler(HtmlDocument& page) : _page(page) {}
  ~StylesheetLoadHandler() override { _leaving.Cancel(); }

  // Shows the page once the style sheets of all its <link> elements are there.
  core::Task<> LoadPage(std::string html, CssData baseStyles, std::vector<HtmlAttributes> links);

  // Returns no rules if loading fails. The page's RenderError says why.
  core::Task<CssData> LoadStylesheet(std::string src, HtmlAttributes attributes);

  // Makes a style sheet's relative addresses absolute. `baseUri` is the address of the style sheet.
  static std::string CorrectRelativeUrls(std::string_view stylesheet, const std::string& baseUri);

 private:
  HtmlDocument& _page;
  core::CancelSource _leaving;
};

}  // namespace platform
