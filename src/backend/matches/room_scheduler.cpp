#include "backend/matches/room_scheduler.h"

#include "backend/http/httplib_server.h"

namespace backend {

std::unique_ptr<HttpService> MakeRoomScheduler(const std::string& host, uint16_t port, Rooms& rooms) {
  return std::make_unique<HttpService>(host, port, [&rooms](httplib::Server& server) {
    server.Put(R"(/rooms/([^/]+))", [&rooms](const httplib::Request& request, httplib::Response& response) {
      try {
        const json::Value report = json::Parse(request.body, "a room's report");
        const bool shallEnd = rooms.Report(request.matches[1], report);
        response.set_content(json::Write(json::Object({{"terminate", shallEnd}})), "application/json");
      } catch (const core::Error& error) {
        response.status = 400;
        response.set_content(error.what(), "text/plain");
      }
    });
    server.Delete(
        R"(/rooms/([^/]+))", [&rooms](const httplib::Request& request, httplib::Response& response) {
          if (rooms.Terminate(request.matches[1])) return;
          response.status = 404;
          response.set_content("there is no match server " + request.matches[1].str() + "\n", "text/plain");
        });
    server.Get("/rooms", [&rooms](const httplib::Request&, httplib::Response& response) {
      json::Value all = json::Object();
      for (const auto& [id, room] : rooms.All())
        all.Set(id, json::Object({{"status", room.status},
                                  {"runningMatches", room.runningMatches},
                                  {"metadata", room.metadata}}));
      response.set_content(json::Write(all), "application/json");
    });
  });
}

}  // namespace backend
