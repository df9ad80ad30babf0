/*
 * Gives each piece of content one impression id per visit and queues its report, which SendNext
 * sends singly and EndVisit flushes before the visit's log is closed.
 */
#include "ui/screens/shop/shop_impressions.h"

#include "engine/core/guard.h"
#include "foundation/security/unique_id.h"

namespace ui {

std::string ShopImpressions::ImpressOnce(const std::string& contentId, Report report) {
  return _seen.ImpressOnce(contentId, [&] {
    std::string id = foundation::UniqueId::Generate().ToString();
    _reports.push_back([report = std::move(report), id] { report(id); });
    return id;
  });
}

void ShopImpressions::SendNext() {
  if (_reports.empty()) return;
  // Taken off the queue before it runs, so a report that fails can't be sent again.
  const std::function<void()> report = std::move(_reports.front());
  _reports.pop_front();
  core::Guarded("ShopImpressions", report);
}

void ShopImpressions::SendAll() {
  while (!_reports.empty()) SendNext();
}

void ShopImpressions::EndVisit() {
  SendAll();
  _seen.EndPresentation();
}

}  // namespace ui
