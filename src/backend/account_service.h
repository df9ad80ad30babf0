#pragma once

namespace httplib {
class Server;
}

namespace backend {

class Controls;

// Creates and authenticates the platform's accounts, each under the id that the player's device chose. One
// JSON file an account. Answers the remote configuration, too.
void AddAccountRoutes(httplib::Server& server, std::filesystem::path folder, const Controls& controls);

}  // namespace backend
