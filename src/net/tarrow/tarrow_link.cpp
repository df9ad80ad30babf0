/*
 * Runs a connection on a thread of its own. The public methods queue commands and wake that thread
 * through an eventfd; Run executes them, lets Step move the connection on, fails what is out of
 * time, and sleeps in poll(). Opening goes through the host's lookup, its addresses in turn, and
 * the answer to the handshake. `_requests` holds the deadlines of waiting requests, and whatever
 * erases an entry reports the outcome. The lock covers just the command queue, so the connection
 * and the deadlines must stay with the thread.
 */
#include "net/tarrow/tarrow_link.h"

#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include "net/stream/look_up.h"

namespace net {

using namespace std::chrono_literals;

constexpr auto kHeartbeat = 3s, kSilence = 10s;  // a link that is silent for longer is lost

struct TarrowLink::Command {
  enum class Kind { Connect, Disconnect, Send, End };
  Kind kind{};
  int attempt = 0;
  std::string host;
  uint16_t port = 0;
  Frame frame;
  Clock::time_point until;
};

// Goes from a valid `lookup` to a `stream`, to isReached when the socket is connected, and to
// isOpen when the server answers the handshake. Until then `deadline` limits the opening; a
// disconnect reuses it to limit the closing.
struct TarrowLink::Connection {
  int attempt = 0;
  std::string host;
  std::future<Addresses> lookup;  // valid until its result is taken
  Addresses addresses;
  const addrinfo* next = nullptr;  // to try when this address fails
  std::string reason;
  Frame handshake;
  std::unique_ptr<FrameStream> stream;
  bool isReached = false, isOpen = false, isClosing = false;
  Clock::time_point deadline, lastReceived, lastHeartbeat, lastStep;
  Clock::time_point nextAt;  // when to try the next address, so that a silent one doesn't use up all the time

  // Starts to connect to the next address. Returns false if none is left.
  bool TryNext(const std::shared_ptr<TlsContext>& tls) {
    isReached = false;
    int left = 0;
    for (const addrinfo* address = next; address; address = address->ai_next) ++left;
    // Shares the remaining time among the addresses left. With 30 s and three of them, the first
    // gets 10 s; if it fails at once, the second gets 15 s.
    if (left > 0) nextAt = Clock::now() + (deadline - Clock::now()) / left;
    for (stream.reset(); next; next = next->ai_next) {
      const int socket = ::socket(next->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
      if (socket < 0) continue;
      const int on = 1;
      setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
      if (connect(socket, next->ai_addr, next->ai_addrlen) == 0 || errno == EINPROGRESS) {
        // Moves on before returning, so that a later failure tries the following address.
        next = next->ai_next;
        stream = std::make_unique<FrameStream>(socket, tls, host);
        stream->Send(handshake);
        return true;
      }
      reason = std::strerror(errno);
      close(socket);
    }
    return false;
  }

  // Goes on connecting. Returns true once the other side is reached, and throws core::InvalidOperation if no
  // address leads there.
  bool Reach(const std::shared_ptr<TlsContext>& tls, Clock::time_point now) {
    if (lookup.valid()) {
      if (lookup.wait_for(10ms) != std::future_status::ready) return false;
      // get() makes `lookup` invalid, so this happens once. For an unknown host it throws, `next`
      // stays null, and Run reports FailedToConnect.
      addresses = lookup.get();
      next = addresses.get();
      if (!TryNext(tls)) throw core::InvalidOperation(reason);
    }
    // Applies even to an address that was reached but hasn't answered the handshake. The last one
    // has no successor and may use the time up to `deadline`.
    if (!isOpen && next && now >= nextAt && !TryNext(tls)) throw core::InvalidOperation(reason);
    if (isReached) return true;
    pollfd file{stream->Socket(), POLLOUT, 0};
    if (poll(&file, 1, 0) == 0) return false;
    // A connect in progress makes the socket writable when it ends, even in failure; SO_ERROR
    // tells which it was.
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(stream->Socket(), SOL_SOCKET, SO_ERROR, &error, &size);
    if (error) throw core::InvalidOperation(std::strerror(error));
    return isReached = true;
  }

  void KeepAlive(Clock::time_point now) {
    if (!isOpen || now - lastHeartbeat <= kHeartbeat) return;
    lastHeartbeat = now;
    stream->Send({Frame::Kind::Heartbeat});
  }
};

TarrowLink::TarrowLink(std::shared_ptr<TlsContext> tls, int32_t connectionTimeout,
                       std::function<void(Event)> onEvent)
    : _tls(std::move(tls)),
      _connectionTimeout(connectionTimeout),
      _onEvent(std::move(onEvent)),
      _wake(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)),
      _thread([this] { Run(); }) {}

TarrowLink::~TarrowLink() {
  // End waits its turn behind earlier commands. Run then returns without reporting what is still
  // pending, which TarrowClient's destructor has already failed.
  Give({Command::Kind::End});
  _thread.join();
  close(_wake);
}

void TarrowLink::Give(Command command) {
  {
    std::lock_guard lock(_lock);
    _commands.push_back(std::move(command));
  }
  eventfd_write(_wake, 1);
}

int TarrowLink::Connect(std::string host, uint16_t port, std::string handshakeOptions) {
  Give({Command::Kind::Connect,
        ++_attempts,
        std::move(host),
        port,
        {Frame::Kind::Handshake, Frame::kClientCanUnpack, "", std::move(handshakeOptions)}});
  return _attempts;
}

void TarrowLink::Disconnect() { Give({Command::Kind::Disconnect}); }

void TarrowLink::Send(Frame frame, int32_t timeout) {
  // The time limit starts here, so waiting in the queue counts.
  Give({Command::Kind::Send, 0, "", 0, std::move(frame), Clock::now() + std::chrono::seconds(timeout)});
}

void TarrowLink::Run() {
  while (true) {
    std::deque<Command> commands;
    {
      std::lock_guard lock(_lock);
      commands.swap(_commands);
    }
    for (Command& command : commands)
      if (!Execute(command)) return;
    const auto now = Clock::now();
    try {
      Step();
    } catch (const core::Error& error) {
      // Step() throws only while there is a connection. Until that is open, an error costs just
      // the address being tried.
      _connection->reason = error.what();
      if (_connection->isOpen)
        Close(Event::Kind::Disconnected, {"connection lost", error.what()});
      else if (!_connection->TryNext(_tls))
        Close(Event::Kind::FailedToConnect, {"connection failed", _connection->reason});
    }
    // By now, answers that arrived while the device slept or was busy have been handled.
    FailRequests("TRW-LIB-TIMEOUT", now);
    // A notification gets no answer, so having left the buffer is its success. This must come
    // before the timeouts are checked.
    if (_connection && _connection->stream && _connection->stream->HasSentAll()) _notifications.clear();
    FailNotifications("TRW-LIB-TIMEOUT", now);

    // Deadlines are noticed within about 200 ms. With nothing to time, the thread sleeps until a
    // command comes.
    auto wait = _connection || !_requests.empty() ? 200ms : std::chrono::milliseconds(-1);
    if (_connection && _connection->lookup.valid()) wait = 0ms;  // Step() waits for the lookup
    pollfd files[2] = {{_wake, POLLIN, 0}, {-1, 0, 0}};
    if (_connection && _connection->stream) {
      const short events = _connection->isReached ? _connection->stream->Events() : POLLOUT;
      files[1] = {_connection->stream->Socket(), events, 0};
    }
    poll(files, 2, static_cast<int>(wait.count()));
    eventfd_t count;
    // Reset after poll() and before the queue is swapped again, so that a command given in between
    // is either found by the swap or ends the next poll().
    eventfd_read(_wake, &count);
  }
}

// Returns false if the thread must end.
bool TarrowLink::Execute(Command& command) {
  switch (command.kind) {
    case Command::Kind::Connect: Open(command); break;
    case Command::Kind::Disconnect:
      if (_connection && _connection->isOpen) {
        _connection->isClosing = true;
        // An open connection gets 1 s to send what is queued; Step() closes it sooner if nothing
        // is left.
        _connection->deadline = Clock::now() + 1s;
      } else if (_connection) {
        Close(Event::Kind::Disconnected);
      }
      break;
    case Command::Kind::Send:
      if (command.frame.kind == Frame::Kind::Request) _requests[command.frame.id] = command.until;
      if (command.frame.kind == Frame::Kind::Notify) _notifications.push_back(command.until);
      if (_connection && _connection->isOpen && !_connection->isClosing) {
        _connection->stream->Send(command.frame);
      } else {
        // max() covers all deadlines, so the entry just added fails now.
        FailRequests("TRW-LIB-DISCONNECTED", Clock::time_point::max());
        FailNotifications("TRW-LIB-DISCONNECTED", Clock::time_point::max());
      }
      break;
    case Command::Kind::End: return false;
  }
  return true;
}

void TarrowLink::Open(const Command& command) {
  if (_connection) Close(Event::Kind::Disconnected);  // the old connection was still closing
  _connection = std::make_unique<Connection>();
  Connection& c = *_connection;
  c.attempt = command.attempt;
  c.host = command.host;
  c.handshake = command.frame;
  c.lastStep = Clock::now();
  c.deadline = c.lastStep + std::chrono::seconds(_connectionTimeout);
  c.lookup = LookUp(command.host, command.port);
}

void TarrowLink::Step() {
  if (!_connection) return;
  const auto now = Clock::now();
  Connection& c = *_connection;
  // Time in which the device slept doesn't count as the server's silence.
  if (const auto pause = now - std::exchange(c.lastStep, now); pause > kHeartbeat) c.lastReceived += pause;
  if (!c.isOpen && now >= c.deadline) return Close(Event::Kind::FailedToConnect, {"timeout", "no answer"});
  if (!c.Reach(_tls, now)) return;

  // Comes before Advance, which can then send the heartbeat in this round.
  c.KeepAlive(now);
  // What arrived before the connection's end still counts.
  std::exception_ptr end;
  try {
    c.stream->Advance();
  } catch (const core::Error&) {
    end = std::current_exception();
  }
  // Tests `_connection` and not `c`, because a Kick makes Handle close the connection, which
  // leaves `c` dangling.
  while (_connection)
    if (auto frame = c.stream->Take())
      Handle(*frame);
    else
      break;
  if (!_connection) return;
  // Comes before the rethrow, so a connection that is closing ends without an error, even if the
  // other side closes first.
  if (c.isClosing && (end || (c.stream->HasSentAll()) || now >= c.deadline))
    return Close(Event::Kind::Disconnected);
  if (end) std::rethrow_exception(end);
  if (c.isOpen && now - c.lastReceived > kSilence) throw core::InvalidOperation("the other side is silent");
}

void TarrowLink::Handle(Frame& frame) {
  Connection& c = *_connection;
  c.lastReceived = Clock::now();
  frame.Unpack();  // first: if the frame is damaged, its request fails with the connection
  switch (frame.kind) {
    case Frame::Kind::Handshake:
      c.isOpen = true;
      c.lastHeartbeat = c.lastReceived;
      return _onEvent({Event::Kind::Connected, c.attempt});
    case Frame::Kind::Heartbeat:
      // The time since the last heartbeat was queued, in whole milliseconds: 45.9 ms gives 45.
      _roundTripTime = static_cast<int32_t>((c.lastReceived - c.lastHeartbeat) / 1ms);
      return;
    case Frame::Kind::Kick: return Close(Event::Kind::Kicked);
    case Frame::Kind::Response:
    case Frame::Kind::Error:
      if (_requests.erase(frame.id) == 0) return;  // the request has timed out
      [[fallthrough]];
    default: return _onEvent({Event::Kind::Frame, c.attempt, {}, std::move(frame)});
  }
}

// Requests fail before the end is reported, so their callers hear of it first. `error` is a copy,
// because Run makes it from `_connection->reason`, which reset() destroys.
void TarrowLink::Close(Event::Kind kind, NetworkError error) {
  const int attempt = _connection->attempt;
  if (_connection->stream && _connection->stream->HasSentAll()) _notifications.clear();
  _connection.reset();
  FailRequests("TRW-LIB-DISCONNECTED", Clock::time_point::max());
  FailNotifications("TRW-LIB-DISCONNECTED", Clock::time_point::max());
  _onEvent({kind, attempt, std::move(error)});
}

void TarrowLink::FailNotifications(const char* code, Clock::time_point until) {
  std::erase_if(_notifications, [&](Clock::time_point end) {
    if (end > until) return false;
    _onEvent({Event::Kind::NotifyFailed, 0, {code, ""}});
    return true;
  });
}

void TarrowLink::FailRequests(const char* code, Clock::time_point until) {
  for (auto request = _requests.begin(); request != _requests.end();) {
    if (request->second > until) {
      ++request;
      continue;
    }
    const uint32_t id = request->first;
    request = _requests.erase(request);
    // The frame isn't sent anywhere: it carries the id by which the client finds the callbacks.
    _onEvent({Event::Kind::RequestFailed, 0, {code, ""}, {Frame::Kind::Error, id}});
  }
}

}  // namespace net
