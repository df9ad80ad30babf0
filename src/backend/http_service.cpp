/*
 * Binds the port in the constructor, then serves on a thread of its own until the destructor stops
 * and joins it. Routes are added before that thread starts, and the constructor waits until the
 * server runs, so callers can connect as soon as it returns.
 */
#include "backend/http_service.h"

#include "backend/httplib_server.h"
#include "engine/core/error.h"

namespace backend {

HttpService::HttpService(const std::string& host, uint16_t port,
                         const std::function<void(httplib::Server&)>& addRoutes)
    : _server(std::make_unique<httplib::Server>()), _port(port) {
  addRoutes(*_server);
  _server->set_tcp_nodelay(true);
  _server->set_keep_alive_timeout(1);  // ending waits for it
  // Two servers on one port would share its callers.
  _server->set_socket_options([](socket_t socket) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  });
  // bind_to_port merely tells whether it succeeded, so its result is turned into a port or -1,
  // like that of bind_to_any_port.
  const int bound = port ? (_server->bind_to_port(host.c_str(), port) ? port : -1)
                         : _server->bind_to_any_port(host.c_str());
  if (bound <= 0) throw core::InvalidOperation("can't listen on " + host + ":" + std::to_string(port));
  _port = static_cast<uint16_t>(bound);
  _thread = std::thread([this] { _server->listen_after_bind(); });
  while (!_server->is_running()) std::this_thread::yield();
}

HttpService::~HttpService() {
  if (!_thread.joinable()) return;
  _server->stop();
  _thread.join();
}

}  // namespace backend
