/*
 * Fetches pages over HTTP or from files and reports progress through events, keeping the visited
 * addresses as a stack whose top is the current page. Links from a page enter through Follow,
 * which sorts them into messages, browser links and pages to load. Load and GoBack change the
 * stack first and then call Fetch, which reads its top.
 */
#include "foundation/client/native_web_view.h"

#include "engine/core/text.h"
#include "engine/http/http_client.h"
#include "engine/http/url.h"
#include "engine/http/web_address.h"
#include "foundation/network/link.h"

namespace foundation {

static constexpr std::string_view kFile = "file://";

// Host and path are joined: "shop" and "/item" give "shop/item". The pairs id=1 and id=2 become
// one argument, "1,2".
std::optional<WebViewMessage> WebViewMessage::Parse(const std::string& url) {
  const auto link = Link::Parse(url);
  if (!link) return std::nullopt;
  WebViewMessage message{url, link->scheme, link->host + link->path, {}};
  for (const auto& [name, value] : link->query)
    if (const auto [known, isNew] = message.Args.try_emplace(name, value); !isNew)
      known->second += "," + value;
  return message;
}

std::string PageFetcher::Complete(const std::string& link) const {
  return http::CompleteAddress(Url(), link);
}

// Messages are picked out first because the web address check would drop the game's own schemes.
void PageFetcher::Follow(const std::string& to) {
  const std::string url = Complete(to);
  const auto message = WebViewMessage::Parse(url);
  if (message && std::ranges::find(settings.schemes, message->Scheme) != settings.schemes.end())
    return MessageReceived(*message);
  if (!http::IsWebAddress(url)) return;  // pages must not open other programs
  if (settings.externalLinks)
    OpenInBrowser(url);
  else
    Load(url);
}

// '%' is among the characters left as they are, so an address that already contains "%20" isn't
// encoded twice.
void PageFetcher::Load(const std::string& url) {
  if (url.starts_with(kFile)) _history.clear();  // players can't go back from the game's own pages
  // Encodes spaces and other characters that addresses must not contain.
  _history.push_back(http::PercentEncoded(url, "!#$%&'()*+,/:;=?@[]"));
  Fetch();
}

// Needs two entries, so one is left to fetch. The earlier page is fetched again, not restored.
void PageFetcher::GoBack() {
  if (!CanGoBack()) return;
  _history.pop_back();
  Fetch();
}

void PageFetcher::Fetch() {
  const std::string url = Url();
  PageStarted(url);
  // Undoes the encoding from Load, so that a file name with spaces is found on disk.
  if (url.starts_with(kFile))
    return ShowFile(http::PercentDecoded(std::string_view(url).substr(kFile.size())));
  http::Request request{.url = url, .patience = 30};
  http::Send(std::move(request)).Then(this, [this, url](const core::Task<http::Response>& task) {
    if (task.IsCancelled() || url != Url()) return;  // another page was asked for meanwhile
    const http::Response& response = task.Get();
    // Only a request without any answer is an error. A 404 from a server still shows its page and
    // finishes with that status.
    if (!response.HasAnswer()) return PageErrorReceived(0, response.error);
    ShowPage(response.body);
    PageFinished(response.status, url);
  });
}

// Reports before Load returns, unlike web pages. An override has to send PageFinished itself.
void PageFetcher::ShowFile(const std::filesystem::path& file) {
  PageFinished(std::filesystem::exists(file) ? 200 : 404, Url());
}

// Runs nothing: the script is only recorded, and `onDone`, which must not be empty, is called
// before this returns.
void PageFetcher::EvaluateJavaScript(const std::string& script,
                                     std::function<void(const std::string&)> onDone) {
  Scripts.push_back(script);
  onDone("0");
}

}  // namespace foundation
