/*
 * Passes a link to the first handler that supports it and raises the navigation event with the
 * result, or keeps the link until someone listens.
 */
#include "metagame/requests/external_request_handler.h"

#include "engine/core/log.h"

namespace metagame {

std::shared_ptr<IDeepLinkHandler> ExternalRequestHandler::HandlerFor(const std::string& url) const {
  const auto found = std::ranges::find_if(_deepLinkHandlers,
                                          [&](const auto& handler) { return handler->IsSupportedLink(url); });
  return found == _deepLinkHandlers.end() ? nullptr : *found;
}

void ExternalRequestHandler::RequestDeepLink(const std::string& url) {
  // Even an unsupported link discards the one that was waiting.
  _pendingDeepLink.clear();
  const auto handler = HandlerFor(url);
  if (!handler) return;
  if (DeepLinkNavigationRequest.HasHandlers())
    DeepLinkNavigationRequest(handler->ConsumeLink(url));
  else
    _pendingDeepLink = url;
}

void ExternalRequestHandler::ConsumePendingLink() {
  if (!HasPendingLink() || !DeepLinkNavigationRequest.HasHandlers()) return;
  // Emptied before the event is raised, so a listener that calls back in doesn't follow the link
  // twice. The handler is looked up again, as support may have changed since.
  const std::string url = std::exchange(_pendingDeepLink, {});
  if (const auto handler = HandlerFor(url))
    DeepLinkNavigationRequest(handler->ConsumeLink(url));
  else
    logging::Error("[deeplink] No handler supports the pending link {link}", {url});
}

}  // namespace metagame
