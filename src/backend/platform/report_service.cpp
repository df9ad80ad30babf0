#include "backend/platform/accounts.h"
#include "backend/platform/json_lines.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "engine/core/date_time.h"
#include "foundation/security/unique_id.h"

namespace backend {

// Takes players' reports about other players, messages and clubs: POST /user-report/<what>. Each report
// becomes a line of reports.jsonl in the back end's folder.
void AddReportService(httplib::Server& server, const SharedPlatform& platform) {
  const auto reports = std::make_shared<JsonLines>(platform->data / "reports.jsonl");
  server.Post("/user-report/(?:chat-message|clan|player)",
              DispensableRoute(platform->controls, [platform, reports](const httplib::Request& request) {
                const json::Value report = BodyOf(request);
                platform->accounts->Require(request, report.At("account_id").Text());
                const std::string id = foundation::UniqueId::Generate().ToString();
                reports->Add(json::Object({{"id", id},
                                           {"time", core::DateTime::Now().Format("yyyy-MM-ddTHH:mm:ssZ")},
                                           {"path", request.path},
                                           {"body", report}}));
                return json::Object({{"report_id", id}});
              }));
}

}  // namespace backend
