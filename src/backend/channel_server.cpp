#include "backend/channel_server.h"

#include <arpa/inet.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include "backend/accept.h"
#include "backend/turns.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/guard.h"

namespace backend {

using namespace std::chrono_literals;
using SteadyClock = std::chrono::steady_clock;
using net::Frame;

constexpr auto kHeartbeat = 3s, kSilence = 30s;  // clients send heartbeats at the same interval
constexpr uint32_t kLargestFromClients = 256 * 1024;
constexpr size_t kMaxUnread = 256 * 1024;  // a client that has more isn't served until it has read some
constexpr auto kLongestFarewell = 10s;     // how long requests are still served after their client hung up
constexpr size_t kMaxConnectionsPerPlayer =
    8;  // several devices, each with the platform's connection beside the game's

class ChannelServer::Worker : public std::enable_shared_from_this<Worker> {
 public:
  Worker(const std::string& host, uint16_t port, std::shared_ptr<net::TlsContext> tls,
         std::shared_ptr<FairQueue> turns, OnFrame onFrame, OnClosed onClosed)
      : _tls(std::move(tls)),
        _turns(std::move(turns)),
        _onFrame(std::move(onFrame)),
        _onClosed(std::move(onClosed)) {
    const int on = 1;
    setsockopt(_listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    socklen_t size = sizeof address;
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    auto* const any = reinterpret_cast<sockaddr*>(&address);
    if (inet_pton(AF_INET, host.c_str(), &address.sin_addr) != 1 || bind(_listener, any, size) != 0 ||
        listen(_listener, SOMAXCONN) != 0) {
      const std::string reason = std::strerror(errno);
      CloseAll();
      throw core::InvalidOperation("can't listen on " + host + ":" + std::to_string(port) + ": " + reason);
    }
    getsockname(_listener, any, &size);
    _port = ntohs(address.sin_port);
    for (const int own : {_listener, _wake}) {
      epoll_event event{EPOLLIN, {}};  // session 0 stands for these two sockets
      epoll_ctl(_watched, EPOLL_CTL_ADD, own, &event);
    }
  }

  ~Worker() { CloseAll(); }

  void Start() {
    _thread = std::thread([this] { Run(); });
  }
  void Stop() {
    _isStopping = true;
    eventfd_write(_wake, 1);
    _thread.join();
  }

  uint16_t Port() const { return _port; }

  void Send(Session session, Frame frame, double delay) {
    const auto due = SteadyClock::now() +
                     std::chrono::duration_cast<SteadyClock::duration>(std::chrono::duration<double>(delay));
    {
      std::lock_guard lock(_lock);
      _outgoing.emplace(due, Outgoing{session, std::move(frame)});
    }
    eventfd_write(_wake, 1);
  }

  void Trust(Session session, const std::string& player) {
    std::lock_guard lock(_lock);
    _trusted.emplace_back(session, player);
  }
  void LimitStrangers(int64_t ofAddress, int64_t ofProxy) {
    _maxAnonymous = ofAddress;
    _maxPerProxy = ofProxy;
  }
  void LimitMemory(size_t bytes) { _mostMemory = bytes; }

 private:
  struct Outgoing {
    Session session;
    Frame frame;
  };
  struct Client {
    std::unique_ptr<net::FrameStream> stream;
    uint32_t address = 0;
    std::string player;  // empty: not logged in
    SteadyClock::time_point heard = SteadyClock::now();
    std::optional<SteadyClock::time_point> end;   // set once the client was told to leave: when it is dropped
    std::optional<SteadyClock::time_point> left;  // when the client hung up
    bool hasMore = false;                         // some of what it sent must still be looked at
    uint32_t watchedFor = 0;                      // epoll events
    size_t memory = 0;                            // the client's part of `_memory`
    bool isServed = false;                        // a request is being served, and further ones wait
    size_t requestSize = 0;                       // of the request that is being served
    bool unpacks = false;                         // can read packed frames; earlier builds can't
  };

  struct Asked {
    uint32_t address;
    Frame frame;
  };

  void CloseAll() const {
    for (const int own : {_listener, _wake, _watched}) close(own);
  }

  void Run() {
    SteadyClock::time_point nextRound;  // when all clients are checked for silence
    while (!_isStopping) {
      if (SteadyClock::now() >= nextRound) {
        nextRound = SteadyClock::now() + 1s;
        for (const auto& [session, client] : _clients) _due.insert(session);
      }
      const SteadyClock::time_point nextFrame = TakeFromMainThread();
      AdvanceDue();
      while (_memory > _mostMemory) DisconnectLargestBacklog();
      const bool isIdle = _due.empty() && _handshakes.empty();
      WaitUntil(isIdle ? std::min(nextRound, nextFrame) : SteadyClock::now());
      Accept();
    }
    _clients.clear();
  }

  // Takes what the main thread has left for this one: frames to send, logins and served requests. Returns
  // when the next delayed frame is to be sent.
  SteadyClock::time_point TakeFromMainThread() {
    auto next = SteadyClock::time_point::max();
    std::vector<Outgoing> outgoing;
    std::vector<std::pair<Session, std::string>> trusted;
    std::vector<Session> served;
    {  // keep this short: the main thread needs the lock for each answer
      std::lock_guard lock(_lock);
      while (!_outgoing.empty() && _outgoing.begin()->first <= SteadyClock::now())
        outgoing.push_back(std::move(_outgoing.extract(_outgoing.begin()).mapped()));
      trusted.swap(_trusted);
      served.swap(_served);
      if (!_outgoing.empty()) next = _outgoing.begin()->first;
    }
    for (Outgoing& each : outgoing) {
      auto [session, frame] = std::move(each);  // frees each frame before the next one needs memory
      const auto client = _clients.find(session);
      if (client == _clients.end() || client->second.left) continue;
      if (client->second.unpacks) frame.Pack();
      client->second.stream->Send(frame);
      _due.insert(session);
    }
    for (const auto& [session, player] : trusted)
      if (const auto client = _clients.find(session); client != _clients.end())
        AssignPlayer(client->second, player);
    for (const Session session : served)
      if (const auto client = _clients.find(session); client != _clients.end()) {
        client->second.isServed = false;
        _due.insert(session);
      }
    return next;
  }

  // Reads from and writes to all clients that are due. Those with more to read are due again. A TLS handshake
  // takes a millisecond, and any number can begin at once. So each round continues only one for each address,
  // and stops after 10 ms; the next round goes on with the other addresses.
  void AdvanceDue() {
    for (const Session session : std::exchange(_due, {})) {
      const auto client = _clients.find(session);
      if (client == _clients.end()) continue;
      if (client->second.stream->IsInHandshake())
        _handshakes[client->second.address].insert(session);
      else
        AdvanceOrDrop(client);
    }
    const auto end = SteadyClock::now() + 10ms;
    for (size_t left = _handshakes.size(); left > 0 && SteadyClock::now() < end; --left) {
      auto next = _handshakes.upper_bound(_lastHandshake);
      if (next == _handshakes.end()) next = _handshakes.begin();
      auto& [address, sessions] = *next;
      _lastHandshake = address;
      const auto client = _clients.find(sessions.extract(sessions.begin()).value());
      if (sessions.empty()) _handshakes.erase(next);
      if (client != _clients.end()) AdvanceOrDrop(client);
    }
  }

  void AdvanceOrDrop(std::map<Session, Client>::iterator found) {
    auto& [session, client] = *found;
    if (!Advance(session, client)) return Drop(found);
    UpdateMemory(client, MemoryOf(client));
    Watch(session, client, client.left ? 0 : client.stream->Events());
    if (MayTake(client) && client.hasMore) _due.insert(session);
  }

  // Returns earlier if clients have sent something or can receive more, or if the main thread has work.
  void WaitUntil(SteadyClock::time_point end) {
    const auto pause = std::chrono::ceil<std::chrono::milliseconds>(end - SteadyClock::now());
    std::array<epoll_event, 256> events;  // any others are reported next time
    const int count =
        epoll_wait(_watched, events.data(), events.size(), std::max(0, static_cast<int>(pause.count())));
    for (int i = 0; i < count; ++i) _due.insert(events[i].data.u64);
    eventfd_t wakes;
    eventfd_read(_wake, &wakes);
  }

  void Accept() {
    for (const auto& [socket, address] : backend::Accept(_listener)) {
      const auto strangers = _strangers.find(address);
      const int64_t most = address == htonl(INADDR_LOOPBACK) ? _maxPerProxy : _maxAnonymous;
      const bool isFlood = strangers != _strangers.end() && strangers->second >= most;
      if (isFlood || (_clients.size() >= _mostClients && !HangUpOnOne())) {
        close(socket);
        continue;
      }
      Client& client = _clients[++_lastSession];
      client.address = address;
      Count(client, 1);
      client.stream = std::make_unique<net::FrameStream>(socket, _tls);
      client.stream->receiveLimit = kLargestFromClients + sizeof(uint32_t);
      _due.insert(_lastSession);
    }
  }

  // Level-triggered, because a client's turn may leave input unread. `events` = 0 removes the client from
  // epoll, which would otherwise report a closed connection again and again.
  void Watch(Session session, Client& client, uint32_t events) {
    if (client.watchedFor == events) return;
    epoll_event event{events, {.u64 = session}};
    const int change = events == 0 ? EPOLL_CTL_DEL : client.watchedFor == 0 ? EPOLL_CTL_ADD : EPOLL_CTL_MOD;
    if (epoll_ctl(_watched, change, client.stream->Socket(), &event) == 0) client.watchedFor = events;
  }

  void UpdateMemory(Client& client, size_t memory) {
    _memory += memory - std::exchange(client.memory, memory);
  }

  // Closes a connection of the crowd with the most connections: the longest silent one, preferably without
  // login. Returns false, and closes none, if that would hit a player with only two: one for the game and one
  // for the platform.
  bool HangUpOnOne() {
    const auto most = std::ranges::max_element(_crowds, {}, [](const auto& crowd) { return crowd.second; });
    auto found = _clients.end();
    for (auto client = _clients.begin(); client != _clients.end(); ++client) {
      const auto rank = [](const Client& one) { return std::pair(!one.player.empty(), one.heard); };
      if (CrowdOf(client->second.address, client->second.player) == most->first &&
          (found == _clients.end() || rank(client->second) < rank(found->second)))
        found = client;
    }
    if (found == _clients.end() || (!found->second.player.empty() && most->second <= 2)) return false;
    Drop(found);
    return true;
  }

  static size_t MemoryOf(const Client& client) {
    return client.stream->unsent.size() + client.stream->received.size() +
           (client.isServed ? client.requestSize : 0);
  }
  // Finds the crowd (see turns.h) that takes the most memory, and drops its largest client. Unread data can
  // grow without limit, because other players' requests cause pushes to clients that read nothing.
  void DisconnectLargestBacklog() {
    std::map<Crowd, size_t> sums;
    for (const auto& [session, client] : _clients)
      sums[CrowdOf(client.address, client.player)] += MemoryOf(client);
    Drop(std::ranges::max_element(_clients, {}, [&](const auto& entry) {
      const Client& client = entry.second;
      return std::pair(sums[CrowdOf(client.address, client.player)], MemoryOf(client));
    }));
  }

  void Drop(std::map<Session, Client>::iterator client) {
    Count(client->second, -1);
    UpdateMemory(client->second, 0);
    // Closing the socket may not remove it from epoll: a child process that is just starting may still hold
    // it.
    Watch(client->first, client->second, 0);
    {
      std::lock_guard lock(_lock);
      _asked.erase(client->first);
    }
    Post([session = client->first](Worker& self) { self._onClosed(session); });
    _clients.erase(client);
  }

  void Count(const Client& client, int64_t change) {
    const auto add = [&](auto& counts, const auto& key) {
      if ((counts[key] += change) == 0) counts.erase(key);
    };
    add(_crowds, CrowdOf(client.address, client.player));
    if (client.player.empty()) add(_strangers, client.address);
  }

  // Assigns a connection to a player. If the player has too many, the oldest is closed.
  void AssignPlayer(Client& client, const std::string& player) {
    Count(client, -1);
    client.player = player;
    Count(client, 1);
    const auto isTheirs = [&](const auto& entry) {
      return entry.second.player == player && !entry.second.end;
    };
    if (static_cast<size_t>(std::ranges::count_if(_clients, isTheirs)) <= kMaxConnectionsPerPlayer) return;
    auto& [session, oldest] = *std::ranges::find_if(_clients, isTheirs);
    oldest.stream->Send({Frame::Kind::Kick});
    oldest.end = SteadyClock::now() + 1s;
    _due.insert(session);
  }

  static bool MayTake(const Client& client) {
    return !client.isServed && !client.end && client.stream->unsent.size() < kMaxUnread;
  }

  // Handles what a client has sent. Returns false if something in it is invalid.
  bool TakeFrames(Session session, Client& client) {
    constexpr int mostFrames = 100;  // then other clients have their turn
    client.hasMore = false;
    for (int frames = 0; MayTake(client); ++frames) {
      if (frames == mostFrames) {
        client.hasMore = true;
        break;
      }
      auto frame = client.stream->Take(kLargestFromClients);
      if (!frame) break;
      client.heard = SteadyClock::now();
      switch (frame->kind) {
        case Frame::Kind::Heartbeat: client.stream->Send({frame->kind}); break;
        case Frame::Kind::Handshake:
          client.stream->Send({frame->kind});
          client.unpacks = frame->id == Frame::kClientCanUnpack;
          if (frame->body.empty()) break;
          [[fallthrough]];  // the body says who logs in, so the handshake is served like a request
        case Frame::Kind::Request:
        case Frame::Kind::Notify:
          client.isServed = true;
          client.requestSize = frame->body.size();
          Ask(session, client, std::move(*frame));
          break;
        default: return false;
      }
    }
    return true;
  }

  // Returns false if the client must be dropped.
  bool Advance(Session session, Client& client) try {
    const size_t unsent = client.stream->unsent.size();
    Transmit(client);
    if (client.stream->unsent.size() < unsent) client.heard = SteadyClock::now();
    if (!TakeFrames(session, client)) return false;
    if (client.end)
      return client.isServed ||
             (!client.left && !client.stream->HasSentAll() && SteadyClock::now() < *client.end);
    if (client.left)
      return (client.isServed || client.hasMore) && SteadyClock::now() - *client.left < kLongestFarewell;
    // While a client waits for an answer, its heartbeats get no reply. This one shows that we are alive.
    if (client.isServed && SteadyClock::now() - client.heard > kHeartbeat) {
      client.stream->Send({Frame::Kind::Heartbeat});
      client.heard = SteadyClock::now();
    }
    if (!client.stream->HasSentAll()) {
      const size_t received = client.stream->received.size();
      Transmit(client);
      client.hasMore |= client.stream->received.size() > received;  // Transmit also receives
    }
    return SteadyClock::now() - client.heard < kSilence;
  } catch (const core::Error&) {
    return false;
  }

  // A client that hung up stays for a while, as what it has sent is still served.
  static void Transmit(Client& client) try {
    if (!client.left) client.stream->Advance();
  } catch (const core::Error&) {
    client.left = SteadyClock::now();
  }

  void Ask(Session session, const Client& client, Frame frame) {
    {
      std::lock_guard lock(_lock);
      _asked[session] = {client.address, std::move(frame)};
    }
    _turns->Wait(client.address, client.player, [weak = weak_from_this(), session] {
      if (const auto self = weak.lock(); self && !self->_isStopping) self->Serve(session);
    });
  }

  // On the main thread.
  void Serve(Session session) {
    std::unique_lock lock(_lock);
    const auto asked = _asked.extract(session);
    lock.unlock();
    if (!asked) return;  // the client was dropped
    core::Guarded("a client's request",
                  [&] { _onFrame(session, asked.mapped().address, asked.mapped().frame); });
    lock.lock();
    _served.push_back(session);
    lock.unlock();
    eventfd_write(_wake, 1);
  }

  void Post(std::function<void(Worker&)> step) {
    core::DispatchQueue::Post([weak = weak_from_this(), step = std::move(step)] {
      if (const auto self = weak.lock(); self && !self->_isStopping) step(*self);
    });
  }

  const std::shared_ptr<net::TlsContext> _tls;
  const std::shared_ptr<FairQueue> _turns;
  const OnFrame _onFrame;
  const OnClosed _onClosed;
  const int _listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  const int _wake = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
  const int _watched = epoll_create1(EPOLL_CLOEXEC);  // epoll: the two above, and all clients
  uint16_t _port = 0;
  std::mutex _lock;
  std::multimap<SteadyClock::time_point, Outgoing> _outgoing;
  std::vector<Session> _served;                           // clients served since the thread's last round
  std::vector<std::pair<Session, std::string>> _trusted;  // logins since the thread's last round
  std::unordered_map<Session, Asked> _asked;              // requests that wait for their turn
  const size_t _mostClients =
      std::max<size_t>(MaxOpenFiles() / 2, 1);  // the rest is for the database and everything else
  std::map<Session, Client> _clients;
  std::set<Session> _due;                             // clients with data to read or write; may be gone
  std::map<uint32_t, std::set<Session>> _handshakes;  // by address: clients whose TLS handshake can go on
  uint32_t _lastHandshake = 0;                        // the address that had the last turn
  size_t _memory = 0;                                 // bytes that clients haven't read or are sending
  std::atomic<size_t> _mostMemory = 512 << 20;
  std::map<Crowd, int64_t> _crowds;        // connections in each
  std::map<uint32_t, int64_t> _strangers;  // connections without login, by address
  std::atomic<int64_t> _maxAnonymous = INT64_MAX, _maxPerProxy = INT64_MAX;
  Session _lastSession = 0;
  std::atomic<bool> _isStopping = false;
  std::thread _thread;
};

ChannelServer::ChannelServer(const std::string& host, uint16_t port, std::shared_ptr<net::TlsContext> tls,
                             std::shared_ptr<FairQueue> turns, OnFrame onFrame, OnClosed onClosed)
    : _worker(std::make_shared<Worker>(host, port, std::move(tls), std::move(turns), std::move(onFrame),
                                       std::move(onClosed))) {
  _worker->Start();
}

ChannelServer::~ChannelServer() { _worker->Stop(); }

uint16_t ChannelServer::Port() const { return _worker->Port(); }

void ChannelServer::Send(Session session, Frame frame, double delay) {
  _worker->Send(session, std::move(frame), delay);
}

void ChannelServer::Trust(Session session, const std::string& player) { _worker->Trust(session, player); }

void ChannelServer::LimitStrangers(int64_t ofAddress, int64_t ofProxy) {
  _worker->LimitStrangers(ofAddress, ofProxy);
}

void ChannelServer::LimitMemory(size_t bytes) { _worker->LimitMemory(bytes); }

}  // namespace backend
