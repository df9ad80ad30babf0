#include "backend/http/http_service.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/eventfd.h>

#include "backend/accept.h"
#include "backend/http/httplib_server.h"
#include "backend/http/request_end.h"
#include "engine/core/guard.h"
#include "engine/core/json_limit.h"
#include "net/stream/byte_stream.h"

namespace backend {

namespace {

using SteadyClock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr size_t kLargestBody = 1 << 20;
constexpr size_t kMaxThreads = 256;
constexpr size_t kMostValues = 300'000;  // in all JSON that a request parses: each takes up to 100 bytes
constexpr int32_t kMaxCallersPerAddress = 512;  // hundreds of games may share an address
constexpr size_t kPiece = 128 << 10;  // bytes of a large request or answer that are read or made at a time
constexpr size_t kMaxMemory = 512 << 20;  // for requests without a thread and unread answers, all together

// How many requests may be served at once. `atWork` leaves out those that only wait for the main thread.
struct Limits {
  size_t atWork, served;
};
constexpr Limits kOfAddress{4, 32};  // otherwise a few addresses could take all threads
// A proxy on this machine speaks for everybody, so only requests above `kPiece` have a limit: parsed, they
// could fill the memory and keep all processors busy. Half of the threads stay free for others.
constexpr Limits kLargeOfProxy{8, kMaxThreads / 2};
bool IsProxy(uint32_t address) { return address == htonl(INADDR_LOOPBACK); }

// What is still to be written of a large answer.
struct Rest {
  httplib::ContentProvider provider;
  size_t offset = 0, end = 0;
};

// A whole request as the library reads it, and the answer that it writes.
class Exchange final : public httplib::Stream {
 public:
  Exchange(std::string request, uint32_t address) : _request(std::move(request)), _address(address) {}

  bool is_readable() const override { return true; }
  bool is_writable() const override { return true; }
  ssize_t read(char* bytes, size_t size) override {
    const size_t count = _request.copy(bytes, size, _read);
    _read += count;
    return static_cast<ssize_t>(count);
  }
  ssize_t write(const char* bytes, size_t size) override {
    answer.append(bytes, size);
    return static_cast<ssize_t>(size);
  }
  void get_remote_ip_and_port(std::string& ip, int&) const override {
    char text[INET_ADDRSTRLEN];
    if (inet_ntop(AF_INET, &_address, text, sizeof text)) ip = text;
  }
  void get_local_ip_and_port(std::string&, int&) const override {}
  socket_t socket() const override { return INVALID_SOCKET; }

  std::string answer;
  std::optional<Rest> rest;

 private:
  const std::string _request;
  const uint32_t _address;
  size_t _read = 0;
};

// Runs work on several threads, at least one. If all are busy and the system gives no more, work waits.
class Threads {
 public:
  Threads() {
    _threads.emplace_back([this] { Run(); });
  }
  ~Threads() {
    {
      const std::lock_guard lock(_mutex);
      _isStopping = true;
    }
    _wake.notify_all();
    for (std::thread& thread : _threads) thread.join();
  }
  void Do(std::function<void()> work) {
    const std::lock_guard lock(_mutex);
    _work.push_back(std::move(work));
    if (_idle < _work.size() && _threads.size() < kMaxThreads) try {
        _threads.emplace_back([this] { Run(); });
      } catch (const std::system_error&) {
      }
    _wake.notify_one();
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

// One thread does the network traffic of all callers. Other threads only turn complete requests into answers.
// A request and its answer may take some seconds, and longer only while data moves.
class PatientServer final : public httplib::Server {
 public:
  PatientServer() {
    // Large answers are made piece by piece, or slow readers would keep them in memory.
    set_post_routing_handler([](const httplib::Request& request, httplib::Response& response) {
      if (response.content_provider_ && response.content_length_ > 0 && request.method != "HEAD")
        _exchange->rest = {std::exchange(response.content_provider_, nullptr), 0, response.content_length_};
    });
  }
  ~PatientServer() override {
    _threads.reset();
    close(_wake);
  }

  void Run(int listener) {
    fcntl(listener, F_SETFL, O_NONBLOCK);
    while (!_isStopping || !_callers.empty()) {
      std::vector<pollfd> files{{_wake, POLLIN, 0}, {_isStopping ? -1 : listener, POLLIN, 0}};
      for (const auto& [id, caller] : _callers) {
        const short events = caller.hasLeft ? POLLOUT : caller.stream.Events();
        files.push_back({caller.isServed || caller.isInLine ? -1 : caller.stream.Socket(), events, 0});
      }
      poll(files.data(), files.size(), 1000);
      eventfd_t count;
      eventfd_read(_wake, &count);
      const auto now = SteadyClock::now();
      auto file = files.begin() + 2;
      for (auto caller = _callers.begin(); caller != _callers.end(); ++file) {
        const bool isWaiting = file->revents == 0 && !_isStopping;
        const bool stays =
            caller->second.isServed || (caller->second.isInLine && !_isStopping) ||
            (now < caller->second.end && (isWaiting || Advance(caller->first, caller->second)));
        caller = stays ? std::next(caller) : _callers.erase(caller);
      }
      RunPosted();
      while (MemoryOf(_callers) > kMaxMemory) HangUpOnOne(SizeOf);
      if (!_isStopping) Accept(listener);
    }
    close(listener);
  }
  static const httplib::Request* Served() { return _served; }
  static void LetNextBegin() {
    if (_served) _letNextBegin();
  }
  // Drops all callers except those whose request is being served.
  void Stop() {
    _isStopping = true;
    eventfd_write(_wake, 1);
  }

 private:
  struct Caller {
    Caller(int socket, uint32_t address) : stream(socket), address(address), client(address) {}

    net::ByteStream stream;
    const uint32_t address;
    uint32_t client;  // the address for which a proxy speaks, otherwise `address`
    // Deadline for the caller's next step. First bytes come late from slow phones, and after a lost packet.
    SteadyClock::time_point end = SteadyClock::now() + 10s;
    std::optional<RequestEndFinder> request;  // the request being received
    std::shared_ptr<Rest> rest;
    bool isInLine = false;   // waits until its address may have one more request served
    bool isServed = false;   // another thread makes the answer
    bool isReading = false;  // an answer is being sent
    bool isLast = false;     // hang up after this answer
    bool hasLeft = false;    // the caller closed the connection, or its sending side
  };
  using Callers = std::map<uint64_t, Caller>;
  struct Answer {
    std::string bytes;
    std::shared_ptr<Rest> rest;
    bool isLast;
  };
  // An address's callers whose requests are limited. Those behind a proxy take turns by their own addresses.
  struct Crowd {
    Limits most;
    std::set<uint64_t> served, atWork;  // `atWork` are those served who don't only wait for the main thread
    std::map<uint32_t, std::deque<uint64_t>> lines;  // waiting callers, by `client`
    uint32_t lastClient = 0;

    bool HasRoom() const { return atWork.size() < most.atWork && served.size() < most.served; }
    uint64_t TakeNext() {
      auto next = lines.upper_bound(lastClient);
      if (next == lines.end()) next = lines.begin();
      auto& [client, line] = *next;
      lastClient = client;
      const uint64_t id = line.front();
      line.pop_front();
      if (line.empty()) lines.erase(next);
      return id;
    }
  };

  void Accept(int listener) {
    std::unordered_map<uint32_t, int32_t> callers;  // by address, counted once: there may be thousands
    for (const auto& [id, caller] : _callers) ++callers[caller.address];
    for (const auto& [socket, address] : backend::Accept(listener)) {
      if (!IsProxy(address) && ++callers[address] > kMaxCallersPerAddress) {
        close(socket);
        continue;
      }
      if (_callers.size() >= _mostCallers) HangUpOnOne([](const Caller&) { return size_t{1}; });
      Caller& caller = _callers.try_emplace(++_lastCaller, socket, address).first->second;
      caller.stream.receiveLimit = payload_max_length_ + RequestEndFinder::kLargestHead;
      caller.stream.mostAtOnce = kPiece;  // large, as this thread may wait for a processor before each piece
    }
  }

  // Returns the memory that a caller takes. A large request gets all of it early, so its size says too little.
  static size_t SizeOf(const Caller& caller) {
    return caller.stream.received.capacity() + caller.stream.unsent.capacity();
  }
  static size_t MemoryOf(const Callers& callers) {
    size_t sum = 0;
    for (const auto& [id, caller] : callers) sum += SizeOf(caller);
    return sum;
  }
  // Hangs up on the largest caller (by `size`) of the client whose callers are the largest together.
  void HangUpOnOne(const std::function<size_t(const Caller&)>& size) {
    std::unordered_map<uint32_t, size_t> sums;
    for (const auto& [id, caller] : _callers) sums[caller.client] += size(caller);
    _callers.erase(std::ranges::max_element(_callers, {}, [&](const auto& entry) {
      return std::pair(sums[entry.second.client], size(entry.second));
    }));
  }

  static void Transmit(Caller& caller) {
    const auto count = [&] { return caller.stream.received.size() - caller.stream.unsent.size(); };
    const size_t before = count();
    try {
      caller.stream.Advance();
    } catch (const core::Error&) {
      if (std::exchange(caller.hasLeft, true) && count() == before) caller.end = {};
    }
    constexpr int64_t bytesPerSecond = 8 << 10;
    caller.end += std::chrono::microseconds((count() - before) * 1'000'000 / bytesPerSecond);
  }

  // Returns false when the caller is done.
  bool Advance(uint64_t id, Caller& caller) {
    Transmit(caller);
    std::string& received = caller.stream.received;
    if (_isStopping) return false;
    if (!caller.stream.HasSentAll()) return true;
    if (caller.rest) {
      if (MayBegin(id, caller, kPiece))
        Begin(id, caller, [rest = std::move(caller.rest)] { return Continue(rest); });
      return true;
    }
    if (std::exchange(caller.isReading, false)) caller.end = SteadyClock::now() + 1s;
    if (caller.isLast) {  // callers that still send would lose the answer if we hung up first
      shutdown(caller.stream.Socket(), SHUT_WR);
      return !caller.hasLeft && received.size() < caller.stream.receiveLimit;
    }
    if (received.empty()) return !caller.hasLeft;
    if (!caller.request) {
      caller.request.emplace(payload_max_length_);
      caller.end += 10s;
    }
    const std::optional<size_t> size = caller.request->Find(received);
    if (IsProxy(caller.address)) caller.client = caller.request->Client().value_or(caller.address);
    if (caller.request->IsTooLarge()) return Refuse(caller, "413 Payload Too Large");
    if (caller.request->ConsumeExpectContinue()) caller.stream.unsent += "HTTP/1.1 100 Continue\r\n\r\n";
    if (!size) {
      // Otherwise the string would grow by copying, and large requests from many callers do so all at once.
      // The stream gives back memory of which less than a quarter is used.
      if (const size_t least = caller.request->LeastSize(); received.size() > least / 4)
        received.reserve(least);
      return !caller.hasLeft;
    }
    // The library compares each further blank with all that follow.
    const std::string_view line = std::string_view(received).substr(0, received.find('\n'));
    if (std::ranges::count(line, ' ') > 2 || line.find('\t') != line.npos)
      return Refuse(caller, "400 Bad Request");
    if (!MayBegin(id, caller, *size)) return true;
    std::string rest = received.substr(*size);
    received.resize(*size);
    Begin(id, caller,
          [this, address = caller.address,
           request = std::make_shared<std::string>(std::exchange(received, std::move(rest)))] {
            return Serve(address, std::move(*request));
          });
    caller.request.reset();
    return true;
  }

  static bool Refuse(Caller& caller, const std::string& status) {
    caller.stream.received.clear();
    caller.isLast = true;
    caller.stream.unsent += "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: 0\r\n\r\n";
    return true;
  }

  // Returns false if the caller's address has enough requests served. The caller then waits in line, without
  // a thread, and Advance is called again when it is the caller's turn. `size` is that of the request, or of
  // the answer's next piece.
  bool MayBegin(uint64_t id, Caller& caller, size_t size) {
    const bool isProxy = IsProxy(caller.address);
    if (isProxy && size <= kPiece) return true;
    Crowd& crowd = _crowds.try_emplace(caller.address, isProxy ? kLargeOfProxy : kOfAddress).first->second;
    caller.isInLine = !crowd.HasRoom();
    if (caller.isInLine) {
      crowd.lines[caller.client].push_back(id);
      return false;
    }
    crowd.served.insert(id);
    crowd.atWork.insert(id);
    return true;
  }
  // Call when the thread that serves a caller has ended its work, or only waits for the main thread.
  void LetNextBegin(uint64_t id, uint32_t address, bool hasEnded) {
    const auto found = _crowds.find(address);
    if (found == _crowds.end()) return;
    Crowd& crowd = found->second;
    crowd.atWork.erase(id);
    if (hasEnded) crowd.served.erase(id);
    while (!crowd.lines.empty() && crowd.HasRoom()) {
      const auto next = _callers.find(crowd.TakeNext());
      if (next == _callers.end()) continue;
      next->second.isInLine = false;
      if (!Advance(next->first, next->second)) _callers.erase(next);
    }
    if (crowd.served.empty()) _crowds.erase(found);
  }

  void Begin(uint64_t id, Caller& caller, std::function<Answer()> work) {
    caller.isServed = true;
    _threads->Do([this, id, address = caller.address, work = std::move(work)] {
      _letNextBegin = [=, this] { Post([=, this] { LetNextBegin(id, address, false); }); };
      Post([=, this, answer = std::make_shared<Answer>(work())] {
        LetNextBegin(id, address, true);
        TakeAnswer(id, std::move(*answer));
      });
    });
  }

  // Runs on one of `_threads`.
  Answer Serve(uint32_t address, std::string request) {
    Exchange exchange(std::move(request), address);
    _exchange = &exchange;
    json::AllowValues(kMostValues);
    bool isLast = false;
    const bool isValid = process_request(exchange, false, isLast, [](httplib::Request& request) {
      _served = &request;
      request.headers.erase("Expect");  // it has been answered
      // Otherwise the library would pack the answer with brotli at its highest level, which takes too long.
      if (request.get_header_value("Accept-Encoding").find("br") != std::string::npos)
        request.headers.erase("Accept-Encoding");
      request.ranges.clear();  // always send everything: one request could ask for each part many times
    });
    _served = nullptr;
    return {std::move(exchange.answer),
            exchange.rest ? std::make_shared<Rest>(*std::move(exchange.rest)) : nullptr, isLast || !isValid};
  }
  static Answer Continue(const std::shared_ptr<Rest>& rest) {
    std::string piece;
    httplib::DataSink sink;
    sink.write = [&](const char* bytes, size_t size) {
      piece.append(bytes, size);
      return true;
    };
    sink.is_writable = [] { return true; };
    core::Guarded("a large answer",
                  [&] { rest->provider(rest->offset, std::min(kPiece, rest->end - rest->offset), sink); });
    rest->offset += piece.size();
    const bool isBroken = piece.empty(), isWhole = rest->offset >= rest->end;
    return {std::move(piece), isBroken || isWhole ? nullptr : rest, isBroken};
  }

  // Runs work on the thread that does the network traffic.
  void Post(std::function<void()> work) {
    {
      const std::lock_guard lock(_mutex);
      _posted.push_back(std::move(work));
    }
    eventfd_write(_wake, 1);
  }
  void RunPosted() {
    std::vector<std::function<void()>> posted;
    {
      const std::lock_guard lock(_mutex);
      posted.swap(_posted);
    }
    for (const auto& work : posted) work();
  }

  void TakeAnswer(uint64_t id, Answer answer) {
    const auto found = _callers.find(id);
    if (found == _callers.end()) return;
    Caller& caller = found->second;
    caller.isServed = false;
    caller.isLast |= answer.isLast;
    caller.rest = std::move(answer.rest);
    caller.stream.unsent += answer.bytes;
    caller.isReading = true;
    caller.end = SteadyClock::now() + 10s;
    if (!Advance(id, caller)) _callers.erase(found);
  }

  static thread_local Exchange* _exchange;  // the one that this thread serves
  static thread_local const httplib::Request* _served;
  static thread_local std::function<void()> _letNextBegin;

  const int _wake = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
  const size_t _mostCallers = std::max<size_t>(MaxOpenFiles() / 16, 1);  // there are several such services
  Callers _callers;
  std::unordered_map<uint32_t, Crowd> _crowds;  // of addresses for which threads work
  uint64_t _lastCaller = 0;
  std::atomic<bool> _isStopping = false;
  std::mutex _mutex;
  std::vector<std::function<void()>> _posted;  // by other threads
  std::optional<Threads> _threads{std::in_place};
};

thread_local Exchange* PatientServer::_exchange = nullptr;
thread_local const httplib::Request* PatientServer::_served = nullptr;
thread_local std::function<void()> PatientServer::_letNextBegin;

}  // namespace

HttpService::HttpService(const std::string& host, uint16_t port,
                         const std::function<void(httplib::Server&)>& addRoutes)
    : _server(std::make_unique<PatientServer>()), _port(port) {
  _server->set_payload_max_length(kLargestBody);
  addRoutes(*_server);
  _server->set_keep_alive_timeout(1);  // only shows in the answers' headers
  // No client of ours compresses, and a small compressed request can unpack to any size. None sends forms with
  // files either, in which the library searches for seconds.
  _server->set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
    if (!request.has_header("Content-Encoding") && !request.is_multipart_form_data())
      return httplib::Server::HandlerResponse::Unhandled;
    response.status = 415;
    return httplib::Server::HandlerResponse::Handled;
  });
  // Replaces the library's options, with which two servers could share one port and its callers.
  int listener = -1;
  _server->set_socket_options([&listener](socket_t socket) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    listener = socket;
  });
  const int bound = port ? (_server->bind_to_port(host.c_str(), port) ? port : -1)
                         : _server->bind_to_any_port(host.c_str());
  if (bound <= 0)
    throw core::InvalidOperation(
        "can't listen on " + host + ":" + std::to_string(port) +
        ": does another program use this port? data/environment.json can name another one, see --help");
  listen(listener, SOMAXCONN);  // the library's own backlog is only five
  _port = static_cast<uint16_t>(bound);
  _thread = std::thread([this, listener] { static_cast<PatientServer&>(*_server).Run(listener); });
}

const httplib::Request* HttpService::Served() { return PatientServer::Served(); }
void HttpService::LetNextBegin() { PatientServer::LetNextBegin(); }

uint32_t AddressOf(const httplib::Request& request) { return inet_addr(request.remote_addr.c_str()); }

std::string SchemeFor(const httplib::Request& request) {
  return request.get_header_value("X-Forwarded-Proto") == "https" ? "https://" : "http://";
}

HttpService::~HttpService() {
  if (!_thread.joinable()) return;
  static_cast<PatientServer&>(*_server).Stop();
  _thread.join();
}

}  // namespace backend
