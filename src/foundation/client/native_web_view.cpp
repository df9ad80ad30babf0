#include "foundation/client/native_web_view.h"

#include "engine/core/text.h"
#include "engine/http/http_client.h"
#include "foundation/link.h"

namespace foundation {

void PageFetcher::Follow(const std::string& url) {
  const auto link = Link::Parse(url);
  if (!link || std::ranges::find(settings.schemes, link->scheme) == settings.schemes.end()) return Load(url);
  WebViewMessage message{url, link->scheme, link->host + link->path, {}};
  for (const auto& [name, value] : link->query) message.Args.try_emplace(name, value);
  MessageReceived(message);
}

void PageFetcher::Load(const std::string& url) {
  _history.push_back(url);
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
    response.HasAnswer() ? PageFinished(response.status, url) : PageErrorReceived(0, response.error);
  });
}

void PageFetcher::EvaluateJavaScript(const std::string& script,
                                     std::function<void(const std::string&)> onDone) {
  Scripts.push_back(script);
  onDone("0");
}

}  // namespace foundation
