#pragma once

#include "engine/core/task.h"
#include "platform/pages/css_data.h"
#include "platform/pages/html_events.h"

namespace platform {

class HtmlDocument;

// Fetches style sheets that stand elsewhere, unless the page's host has them. It must not outlive the page.
class StylesheetLoadHandler final : public core::Object {
 public:
  explicit StylesheetLoadHandler(HtmlDocument& page) : _page(page) {}
  ~StylesheetLoadHandler() override { _leaving.Cancel(); }

  // Shows the page once all are there that its <link> elements name.
  core::Task<> LoadPage(std::string html, CssData baseStyles, std::vector<HtmlAttributes> links);

  // Empty when there is none: the page's RenderError says why.
  core::Task<CssData> LoadStylesheet(std::string src, HtmlAttributes attributes);

  // Those in a style sheet needn't name what they have in common with its own address.
  static std::string CorrectRelativeUrls(std::string_view stylesheet, const std::string& baseUri);

 private:
  HtmlDocument& _page;
  core::CancelSource _leaving;
};

}  // namespace platform
