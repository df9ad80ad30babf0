#include "platform/pages/stylesheet_load_handler.h"

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/http/http_client.h"
#include "engine/http/web_address.h"
#include "platform/pages/html_document.h"

namespace platform {

core::Task<> StylesheetLoadHandler::LoadPage(std::string html, CssData baseStyles,
                                             std::vector<HtmlAttributes> links) {
  std::vector<core::Task<CssData>> loading;  // all at once
  for (const HtmlAttributes& link : links) loading.push_back(LoadStylesheet(link.at("href"), link));
  std::vector<CssData> sheets;
  for (const core::Task<CssData>& one : loading) {
    CssData sheet = co_await one;
    sheets.push_back(std::move(sheet));
  }
  _page.Show(html, baseStyles, sheets);
  _page.RequestRefresh(true);
}

core::Task<CssData> StylesheetLoadHandler::LoadStylesheet(std::string src, HtmlAttributes attributes) {
  HtmlStylesheetLoadEventArgs question{src, attributes};
  _page.Attempt(HtmlErrorType::CssParsing, "Failed stylesheet load event",
                [&] { _page.StylesheetLoad(question); });
  if (!question.SetStyleSheet.empty()) co_return CssData::Parse(question.SetStyleSheet);
  if (question.SetStyleSheetData) co_return *question.SetStyleSheetData;
  if (!question.SetSrc.empty()) src = question.SetSrc;

  if (!http::IsWebAddress(src)) {
    const auto& folder = _page.settings.Folder;
    const bool isInFolder = !folder.empty() && core::IsPlainFileName(src);
    if (const auto text = isInFolder ? core::ReadFile(folder / src) : std::nullopt)
      co_return CssData::Parse(*text);
    _page.ReportError(HtmlErrorType::CssParsing, "No stylesheet found by path: " + src);
    co_return CssData();
  }
  constexpr double patience = 10;  // seconds; the page waits for the style sheet
  http::Request request;
  request.url = src;
  request.timeout = patience;
  const auto sending = http::Send(std::move(request), _leaving.Token());
  const http::Response response = co_await sending;
  if (response.IsSuccess()) co_return CssData::Parse(CorrectRelativeUrls(response.body, src));
  _page.ReportError(HtmlErrorType::CssParsing, "Exception in handling stylesheet source: " + src);
  co_return CssData();
}

std::string StylesheetLoadHandler::CorrectRelativeUrls(std::string_view stylesheet,
                                                       const std::string& baseUri) {
  constexpr std::string_view kUrl = "url(";
  std::string corrected;
  while (true) {
    const size_t start = core::FindIgnoringCase(stylesheet, kUrl);
    const size_t end = start == stylesheet.npos ? start : stylesheet.find(')', start);
    if (end == stylesheet.npos) return corrected.append(stylesheet);
    std::string_view address = stylesheet.substr(start + kUrl.size(), end - start - kUrl.size());
    corrected += stylesheet.substr(0, start + kUrl.size());
    stylesheet.remove_prefix(end);
    const std::string_view written = address;
    address = core::Trim(address);
    if (address.starts_with('\'') || address.starts_with('"')) address.remove_prefix(1);
    if (address.ends_with('\'') || address.ends_with('"')) address.remove_suffix(1);
    const bool isRelative = !address.empty() && address.find(':') == address.npos;
    corrected += isRelative ? http::CompleteAddress(baseUri, std::string(address)) : std::string(written);
  }
}

}  // namespace platform
