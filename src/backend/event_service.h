#pragma once

namespace httplib {
class Server;
}

namespace backend {

// Takes what games report of their players: POST /events, a batch each. Every event becomes a line of
// events.jsonl in the folder, once, however often its batch comes.
void AddEventRoutes(httplib::Server& server, const std::filesystem::path& folder);

}  // namespace backend
