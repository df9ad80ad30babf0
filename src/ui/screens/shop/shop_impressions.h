#pragma once

#include <deque>

#include "analytics/purchase_analytics.h"
#include "engine/core/object.h"

namespace ui {

// What costs money and has been seen. Reports go out one a frame: much shows at once when the shop opens.
class ShopImpressions : public core::Object {
 public:
  using Report = std::function<void(const std::string& impressionId)>;

  void BeginVisit() { _seen.BeginPresentation(); }  // in which all is new
  void EndVisit();

  // Once a visit. The id is there before the report.
  std::string ImpressOnce(const std::string& contentId, Report report);
  std::string IdFor(const std::string& contentId) const { return _seen.ImpressionIdFor(contentId); }

  void SendNext();
  void SendAll();  // before a click is reported

 private:
  analytics::ContentImpressionLog _seen;
  std::deque<std::function<void()>> _reports;
};

}  // namespace ui
