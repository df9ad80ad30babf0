#include "foundation/client/native_web_view.h"

#include "engine/core/text.h"
#include "engine/http/http_client.h"
#include "engine/http/url.h"
#include "foundation/network/link.h"

namespace foundation {

static bool IsWebAddress(std::string_view url) {
  return url.starts_with("http://") || url.starts_with("https://");
}

// Where a link on a page leads, which may leave out what it has in common with the page's own address.
static std::string Resolve(const std::string& page, const std::string& link) {
  if (link.find("://") != link.npos || !IsWebAddress(page)) return link;
  const size_t host = page.find("://") + 3;
  if (link.starts_with("//")) return page.substr(0, host - 2) + link;
  const std::string place = page.substr(0, page.find_first_of("?#"));
  const size_t root = std::min(place.find('/', host), place.size()), folder = place.rfind('/');
  if (link.starts_with('/')) return place.substr(0, root) + link;
  if (link.starts_with('?')) return place + link;
  return (folder < host ? place : place.substr(0, folder)) + "/" + link;
}

std::optional<WebViewMessage> WebViewMessage::Parse(const std::string& url) {
  const auto link = Link::Parse(url);
  if (!link) return std::nullopt;
  WebViewMessage message{url, link->scheme, link->host + link->path, {}};
  for (const auto& [name, value] : link->query) message.Args.try_emplace(name, value);
  return message;
}

std::string PageFetcher::Complete(const std::string& link) const { return Resolve(Url(), link); }

void PageFetcher::Follow(const std::string& to) {
  const std::string url = Complete(to);
  const auto message = WebViewMessage::Parse(url);
  if (message && std::ranges::find(settings.schemes, message->Scheme) != settings.schemes.end())
    return MessageReceived(*message);
  if (!IsWebAddress(url)) return;  // pages have no business with other programs
  if (settings.externalLinks)
    OpenInBrowser(url);
  else
    Load(url);
}

void PageFetcher::Load(const std::string& url) {
  // Without spaces and other characters that no address may hold as they are.
  _history.push_back(http::PercentEncoded(url, "!#$%&'()*+,/:;=?@[]"));
  Fetch();
}

void PageFetcher::GoBack() {
  if (!CanGoBack()) return;
  _history.pop_back();
  Fetch();
}

void PageFetcher::Fetch() {
  const std::string url = Url();
  PageStarted(url);
  http::Send({url}).Then(this, [this, url](const core::Task<http::Response>& task) {
    if (task.IsCancelled() || url != Url()) return;  // another page was asked for meanwhile
    const http::Response& response = task.Get();
    if (!response.HasAnswer()) return PageErrorReceived(0, response.error);
    ShowPage(response.body);
    PageFinished(response.status, url);
  });
}

void PageFetcher::EvaluateJavaScript(const std::string& script,
                                     std::function<void(const std::string&)> onDone) {
  Scripts.push_back(script);
  onDone("0");
}

}  // namespace foundation
