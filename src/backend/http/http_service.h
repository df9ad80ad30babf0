#pragma once

namespace httplib {
struct Request;
class Server;
}  // namespace httplib

namespace backend {

// An HTTP server on threads of its own.
class HttpService {
 public:
  // Port 0 takes a free one. Throws core::InvalidOperation when the port can't be had.
  HttpService(const std::string& host, uint16_t port, const std::function<void(httplib::Server&)>& addRoutes);
  ~HttpService();
  uint16_t Port() const { return _port; }

  // The request that this thread is serving, or null.
  static const httplib::Request* Served();

  // Each address has only four requests at work. Call this when the request that this thread is serving only
  // waits for the main thread from now on: the next request from its address may begin.
  static void LetNextBegin();

 private:
  std::unique_ptr<httplib::Server> _server;
  uint16_t _port = 0;
  std::thread _thread;
};

uint32_t AddressOf(const httplib::Request& request);  // of the caller

// Returns what addresses of this service begin with in an answer: "https://" if a proxy says that it speaks TLS
// with the caller (X-Forwarded-Proto), otherwise "http://".
std::string SchemeFor(const httplib::Request& request);

}  // namespace backend
