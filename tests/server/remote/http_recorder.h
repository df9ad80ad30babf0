#pragma once

#include "backend/http/httplib_server.h"

namespace server {

// An HTTP service that records the path and body of each PUT.
class HttpRecorder {
 public:
  HttpRecorder() {
    _server.Put(".*", [this](const httplib::Request& request, httplib::Response& response) {
      const std::lock_guard lock(_lock);
      _received.push_back(request.path + " " + request.body);
      response.status = _status;
      response.set_content(_answer, "application/json");
    });
    _server.set_keep_alive_max_count(1);  // otherwise stopping would wait for open connections
    _port = _server.bind_to_any_port("127.0.0.1");
    _thread = std::thread([this] { _server.listen_after_bind(); });
    while (!_server.is_running()) std::this_thread::yield();
  }
  ~HttpRecorder() {
    _server.stop();
    _thread.join();
  }

  std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port); }
  void AnswerWith(int status, std::string body) {
    const std::lock_guard lock(_lock);
    _status = status;
    _answer = std::move(body);
  }
  // While the returned lock exists, requests get no answer.
  [[nodiscard]] std::unique_lock<std::mutex> Hold() { return std::unique_lock(_lock); }
  std::vector<std::string> Take() {
    const std::lock_guard lock(_lock);
    return std::exchange(_received, {});
  }

 private:
  httplib::Server _server;
  std::mutex _lock;
  std::vector<std::string> _received;
  int _status = 200;
  std::string _answer = "{}";
  int _port = 0;
  std::thread _thread;
};

}  // namespace server
