#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "engine/core/date_time.h"

namespace backend {

namespace {

class Tickets {
 public:
  explicit Tickets(std::filesystem::path file) : _file(std::move(file)) {}

  void Add(const json::Value& ticket) {
    const std::lock_guard lock(_mutex);
    std::error_code none;
    const uintmax_t size = std::filesystem::file_size(_file, none);
    std::ofstream file(_file, std::ios::binary | std::ios::app);
    file << json::Write(ticket) << '\n' << std::flush;
    if (file) return;
    if (!none) std::filesystem::resize_file(_file, size, none);  // half a line would spoil the next one
    throw core::InvalidOperation("could not write " + _file.string());
  }

 private:
  const std::filesystem::path _file;
  std::mutex _mutex;
};

}  // namespace

// Takes what players write to the support team: POST /support/tickets. Each ticket becomes a line of
// support_tickets.jsonl in the back end's folder. It needs no account: who can't log in writes, too.
void AddSupportService(httplib::Server& server, const SharedPlatform& platform) {
  const auto tickets = std::make_shared<Tickets>(platform->data / "support_tickets.jsonl");
  server.Post("/support/tickets", JsonRoute([tickets](const httplib::Request& request) {
                json::Value ticket = BodyOf(request);
                for (const char* needed : {"name", "email", "message"}) ticket.At(needed).Text();
                ticket.Set("receivedAt", core::DateTime::Now().Format("yyyy-MM-ddTHH:mm:ssZ"));
                tickets->Add(ticket);
                return json::Object();
              }));
}

}  // namespace backend
