#pragma once

#include <deque>

#include "analytics/purchase_analytics.h"
#include "engine/core/object.h"

namespace ui {

// Reports which of the goods sold for money the player has seen. Sends one report per frame, because a visit
// begins with many.
class ShopImpressions : public core::Object {
 public:
  using Report = std::function<void(const std::string& impressionId)>;

  void BeginVisit() { _seen.BeginPresentation(); }  // everything counts as unseen again
  void EndVisit();

  // Queues a report once for each visit. Returns the impression's id at once.
  std::string ImpressOnce(const std::string& contentId, Report report);
  std::string IdFor(const std::string& contentId) const { return _seen.ImpressionIdFor(contentId); }

  void SendNext();
  void SendAll();  // call before reporting a click

 private:
  analytics::ContentImpressionLog _seen;
  std::deque<std::function<void()>> _reports;
};

}  // namespace ui
