#include "backend/platform/json_lines.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "engine/core/date_time.h"

namespace backend {

// Takes what players write to the support team: POST /support/tickets. Each ticket becomes a line of
// support_tickets.jsonl in the back end's folder. No account is needed: players who can't log in write, too.
void AddSupportService(httplib::Server& server, const SharedPlatform& platform) {
  const auto tickets = std::make_shared<JsonLines>(platform->data / "support_tickets.jsonl");
  server.Post("/support/tickets",
              DispensableRoute(platform->controls, [tickets](const httplib::Request& request) {
                json::Value ticket = BodyOf(request);
                for (const char* needed : {"name", "email", "message"}) ticket.At(needed).Text();
                ticket.Set("receivedAt", core::DateTime::Now().Format("yyyy-MM-ddTHH:mm:ssZ"));
                tickets->Add(ticket);
                return json::Object();
              }));
}

}  // namespace backend
