#pragma once

#include "net/tarrow/frame_stream.h"
#include "net/tarrow/tarrow_types.h"

namespace net {

// The network's side of a TarrowClient: one connection at a time, on a thread of its own.
class TarrowLink {
 public:
  struct Event {
    enum class Kind { Connected, FailedToConnect, Disconnected, Kicked, Frame, RequestFailed, NotifyFailed };
    Kind kind{};
    int attempt = 0;     // the connection that this is about
    NetworkError error;  // empty when the disconnection was asked for
    net::Frame frame;    // for a failed request, only its id
  };

  // `onEvent` is called on the link's thread. `connectionTimeout` is in seconds and limits how long
  // connecting may take.
  TarrowLink(std::shared_ptr<TlsContext> tls, int32_t connectionTimeout, std::function<void(Event)> onEvent);
  ~TarrowLink();

  int Connect(std::string host, uint16_t port, std::string handshakeOptions);  // returns the attempt's number
  void Disconnect();  // after everything has been sent
  // A request fails after `timeout` seconds without an answer, or as soon as the connection is lost. So does
  // a notification that can't be sent.
  void Send(Frame frame, int32_t timeout);
  int32_t RoundTripTime() const { return _roundTripTime; }  // of the last heartbeat, in milliseconds

 private:
  using Clock = std::chrono::steady_clock;
  struct Command;
  struct Connection;

  void Give(Command command);
  void Run();
  bool Execute(Command& command);
  void Open(const Command& command);
  void Step();
  void Handle(Frame& frame);
  void Close(Event::Kind kind, NetworkError error = {});
  void FailRequests(const char* code, Clock::time_point until);
  void FailNotifications(const char* code, Clock::time_point until);

  const std::shared_ptr<TlsContext> _tls;
  const int32_t _connectionTimeout;
  const std::function<void(Event)> _onEvent;
  std::mutex _lock;
  std::deque<Command> _commands;
  int _attempts = 0;
  int _wake;  // an eventfd that wakes the thread
  std::atomic<int32_t> _roundTripTime = 0;
  std::unique_ptr<Connection> _connection;
  std::map<uint32_t, Clock::time_point> _requests;  // deadlines, by request
  std::vector<Clock::time_point> _notifications;    // deadlines; cleared once everything is sent
  std::thread _thread;
};

}  // namespace net
