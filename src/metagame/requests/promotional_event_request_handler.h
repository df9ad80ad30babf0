#pragma once

namespace metagame {

class IPromotionalEventLinkAnalytics {
 public:
  virtual ~IPromotionalEventLinkAnalytics() = default;
  virtual void OpenedPromotionalDeepLink(const std::string& url) = 0;
};

// Reports links from campaigns to analytics. Keeps a link that arrives before analytics are set.
class PromotionalEventRequestHandler {
 public:
  void SetAnalytics(std::shared_ptr<IPromotionalEventLinkAnalytics> analytics) {
    _analytics = std::move(analytics);
  }
  void AddPromotionalEventRequest(const std::string& url) {
    if (_analytics)
      _analytics->OpenedPromotionalDeepLink(url);
    else
      _pendingPromotionalEventURL = url;
  }
  std::string ConsumePromotionalEventRequest() { return std::exchange(_pendingPromotionalEventURL, {}); }

 private:
  std::shared_ptr<IPromotionalEventLinkAnalytics> _analytics;
  std::string _pendingPromotionalEventURL;
};

}  // namespace metagame
