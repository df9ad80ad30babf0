#include "backend/http/http_service.h"

#include <arpa/inet.h>
#include <poll.h>

#include "backend/http/httplib_server.h"
#include "engine/core/error.h"

namespace backend {

namespace {

using SteadyClock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr size_t kLargestBody = 1 << 20, kLargestHead = 64 << 10;
constexpr size_t kMostThreads = 256;
constexpr int32_t kMostOfAddress = kMostThreads / 2;  // others needn't wait for one who is slow

// One caller's connection. The library gives each piece of a request its own time: who sends it bit by bit would
// keep a thread for as long as they like. Here a request and its answer have some seconds, and more only for what
// has travelled.
class Connection final : public httplib::Stream {
 public:
  explicit Connection(int socket) : _socket(socket) {}

  bool Awaits(std::chrono::seconds patience) {  // the next request
    _end = SteadyClock::now() + patience;
    return _first < _last || Wait(POLLIN);
  }
  void BeginRequest(size_t largest) {
    _end = SteadyClock::now() + 10s;
    _left = largest;
  }

  bool is_readable() const override { return _first < _last || Wait(POLLIN); }
  bool is_writable() const override { return Wait(POLLOUT); }

  ssize_t read(char* bytes, size_t size) override {
    if (_first == _last) {
      if (!Wait(POLLIN)) return -1;
      const ssize_t count = recv(_socket, _buffer.data(), std::min(_buffer.size(), _left), 0);
      if (count <= 0) return count;
      _first = 0;
      _last = static_cast<size_t>(count);
      _left -= _last;  // none left: nothing more comes, and the request fails
      Extend(count);
    }
    const size_t count = std::min(size, _last - _first);
    std::copy_n(_buffer.data() + _first, count, bytes);
    _first += count;
    return static_cast<ssize_t>(count);
  }
  ssize_t write(const char* bytes, size_t size) override {
    if (!Wait(POLLOUT)) return -1;
    const ssize_t count = send(_socket, bytes, size, MSG_NOSIGNAL | MSG_DONTWAIT);
    if (count > 0) Extend(count);
    return count < 0 && errno == EAGAIN ? 0 : count;
  }

  void get_remote_ip_and_port(std::string& ip, int& port) const override {
    sockaddr_in caller{};
    socklen_t size = sizeof caller;
    char text[INET_ADDRSTRLEN];
    if (getpeername(_socket, reinterpret_cast<sockaddr*>(&caller), &size) != 0 ||
        !inet_ntop(AF_INET, &caller.sin_addr, text, sizeof text))
      return;
    ip = text;
    port = ntohs(caller.sin_port);
  }
  void get_local_ip_and_port(std::string&, int&) const override {}
  socket_t socket() const override { return _socket; }

 private:
  bool Wait(short event) const {
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(_end - SteadyClock::now());
    pollfd file{_socket, event, 0};
    return left > 0ms && poll(&file, 1, static_cast<int>(left.count())) > 0;
  }
  void Extend(ssize_t bytes) {
    constexpr int64_t bytesPerSecond = 8 << 10;
    _end += std::chrono::microseconds(bytes * 1'000'000 / bytesPerSecond);
  }

  const int _socket;
  SteadyClock::time_point _end;
  size_t _left = 0;  // that the request may still have
  std::array<char, 16 << 10> _buffer;
  size_t _first = 0, _last = 0;  // what has been received and not yet read
};

class LimitedServer final : public httplib::Server {
 public:
  // Who has no request on its way needn't be waited for.
  void Stop() {
    stop();
    const std::lock_guard lock(_mutex);
    _isStopping = true;
    for (const socket_t socket : _waiting) shutdown(socket, SHUT_RD);
  }

 private:
  bool AwaitsRequest(Connection& connection) {
    {
      const std::lock_guard lock(_mutex);
      if (_isStopping) return false;
      _waiting.insert(connection.socket());
    }
    const bool hasCome = connection.Awaits(std::chrono::seconds(keep_alive_timeout_sec_));
    const std::lock_guard lock(_mutex);
    _waiting.erase(connection.socket());
    return hasCome;
  }

  // A proxy on this machine speaks for everybody.
  bool LetIn(uint32_t address) {
    const std::lock_guard lock(_mutex);
    return ++_callers[address] <= kMostOfAddress || address == htonl(INADDR_LOOPBACK);
  }
  void LetGo(uint32_t address) {
    const std::lock_guard lock(_mutex);
    if (--_callers[address] == 0) _callers.erase(address);
  }

  bool process_and_close_socket(socket_t socket) override {
    sockaddr_in caller{};
    socklen_t size = sizeof caller;
    getpeername(socket, reinterpret_cast<sockaddr*>(&caller), &size);
    const uint32_t address = caller.sin_addr.s_addr;
    const bool isServed = LetIn(address) && Serve(socket);
    LetGo(address);
    shutdown(socket, SHUT_RDWR);
    close(socket);
    return isServed;
  }

  bool Serve(socket_t socket) {
    Connection connection(socket);
    bool isClosed = false, isServed = true;
    for (size_t left = keep_alive_max_count_; left > 0 && isServed && !isClosed; --left) {
      if (!AwaitsRequest(connection)) break;
      connection.BeginRequest(payload_max_length_ + kLargestHead);
      isServed = process_request(connection, left == 1, isClosed, nullptr);
    }
    return isServed;
  }

  std::mutex _mutex;
  std::set<socket_t> _waiting;                     // for their next request
  std::unordered_map<uint32_t, int32_t> _callers;  // how many, by address
  bool _isStopping = false;
};

// As many as there are callers, or nearly: one who is slow keeps his own busy.
class Threads final : public httplib::TaskQueue {
 public:
  void enqueue(std::function<void()> work) override {
    const std::lock_guard lock(_mutex);
    _work.push_back(std::move(work));
    if (_idle < _work.size() && _threads.size() < kMostThreads) _threads.emplace_back([this] { Run(); });
    _wake.notify_one();
  }
  void shutdown() override {
    {
      const std::lock_guard lock(_mutex);
      _isStopping = true;
    }
    _wake.notify_all();
    for (std::thread& thread : _threads) thread.join();
  }

 private:
  void Run() {
    for (std::unique_lock lock(_mutex);;) {
      ++_idle;
      _wake.wait(lock, [this] { return _isStopping || !_work.empty(); });
      --_idle;
      if (_work.empty()) return;
      const std::function<void()> work = std::move(_work.front());
      _work.pop_front();
      lock.unlock();
      work();
      lock.lock();
    }
  }

  std::mutex _mutex;
  std::condition_variable _wake;
  std::deque<std::function<void()>> _work;
  size_t _idle = 0;
  bool _isStopping = false;
  std::vector<std::thread> _threads;
};

}  // namespace

HttpService::HttpService(const std::string& host, uint16_t port,
                         const std::function<void(httplib::Server&)>& addRoutes)
    : _server(std::make_unique<LimitedServer>()), _port(port) {
  _server->set_payload_max_length(kLargestBody);
  addRoutes(*_server);
  _server->new_task_queue = [] { return new Threads; };
  _server->set_tcp_nodelay(true);
  _server->set_keep_alive_timeout(1);
  // No client of ours compresses, and a little of that unpacks to any size.
  _server->set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
    if (!request.has_header("Content-Encoding")) return httplib::Server::HandlerResponse::Unhandled;
    response.status = 415;
    return httplib::Server::HandlerResponse::Handled;
  });
  // Two servers on one port would share its callers.
  int listener = -1;
  _server->set_socket_options([&listener](socket_t socket) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    listener = socket;
  });
  const int bound = port ? (_server->bind_to_port(host.c_str(), port) ? port : -1)
                         : _server->bind_to_any_port(host.c_str());
  if (bound <= 0) throw core::InvalidOperation("can't listen on " + host + ":" + std::to_string(port));
  listen(listener, SOMAXCONN);  // the library lets only five wait
  _port = static_cast<uint16_t>(bound);
  _thread = std::thread([this] { _server->listen_after_bind(); });
  while (!_server->is_running()) std::this_thread::yield();
}

HttpService::~HttpService() {
  if (!_thread.joinable()) return;
  static_cast<LimitedServer&>(*_server).Stop();
  _thread.join();
}

}  // namespace backend
