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

constexpr auto kHeartbeat = 3s, kSilence = 30s;  // clients send a heartbeat as often
constexpr uint32_t kLargestFromClients = 256 * 1024;
constexpr size_t kMostUnread = 256 * 1024;  // then a client's next request waits until he has read that
constexpr size_t kMostMemory = 512 << 20;   // for what all of them together haven't read yet
constexpr auto kLongestFarewell = 10s;      // for which somebody's requests are served who has hung up
constexpr size_t kMostOfPlayer = 8;  // several devices, each with the platform's connection beside the game's

class ChannelServer::Worker : public std::enable_shared_from_this<Worker> {
 public:
  Worker(const std::string& host, uint16_t port, std::shared_ptr<net::TlsContext> tls,
         std::shared_ptr<Turns> turns, OnFrame onFrame, OnClosed onClosed)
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
      epoll_event event{EPOLLIN, {}};  // of no session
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
    _mostStrangers = ofAddress;
    _mostOfProxy = ofProxy;
  }

 private:
  struct Outgoing {
    Session session;
    Frame frame;
  };
  struct Client {
    std::unique_ptr<net::FrameStream> stream;
    uint32_t address = 0;
    std::string player;  // empty: a stranger
    SteadyClock::time_point heard = SteadyClock::now();
    std::optional<SteadyClock::time_point> end;   // at the latest, of one who has been told to go
    std::optional<SteadyClock::time_point> left;  // when he hung up
    bool hasMore = false;                         // than its turn allowed
    uint32_t watchedFor = 0;                      // which events
    size_t memory = 0;                            // that it takes of all clients'
    bool isServed = false;  // one request after the other, so that nobody has more than his turn
    bool unpacks = false;   // as games of earlier builds don't
  };

  struct Asked {
    uint32_t address;
    Frame frame;
  };

  void CloseAll() const {
    for (const int own : {_listener, _wake, _watched}) close(own);
  }

  void Run() {
    SteadyClock::time_point nextRound;  // of all clients, for those that are silent
    while (!_isStopping) {
      const bool isRound = SteadyClock::now() >= nextRound;
      if (isRound) nextRound = SteadyClock::now() + 1s;
      auto next = nextRound;
      std::vector<Outgoing> outgoing;
      std::vector<std::pair<Session, std::string>> trusted;
      std::vector<Session> served;
      {  // the main thread waits for it with each answer
        std::lock_guard lock(_lock);
        while (!_outgoing.empty() && _outgoing.begin()->first <= SteadyClock::now())
          outgoing.push_back(std::move(_outgoing.extract(_outgoing.begin()).mapped()));
        trusted.swap(_trusted);
        served.swap(_served);
        if (!_outgoing.empty()) next = std::min(next, _outgoing.begin()->first);
      }
      for (Outgoing& each : outgoing) {
        auto [session, frame] = std::move(each);  // its memory is free before the next one needs some
        const auto client = _clients.find(session);
        if (client == _clients.end() || client->second.left) continue;
        if (client->second.unpacks) frame.Pack();
        client->second.stream->Send(frame);
        _due.insert(session);
      }
      for (const auto& [session, player] : trusted)
        if (const auto client = _clients.find(session); client != _clients.end())
          Know(client->second, player);
      for (const Session session : served)
        if (const auto client = _clients.find(session); client != _clients.end()) {
          client->second.isServed = false;
          _due.insert(session);
        }
      if (isRound)
        for (const auto& [session, client] : _clients) _due.insert(session);
      for (const Session session : std::exchange(_due, {})) {
        const auto client = _clients.find(session);
        if (client == _clients.end()) continue;
        if (!Advance(session, client->second)) {
          Drop(client);
          continue;
        }
        Weigh(client->second, MemoryOf(client->second));
        Watch(session, client->second, client->second.left ? 0 : client->second.stream->Events());
        if (MayTake(client->second) && client->second.hasMore) _due.insert(session);
      }
      if (!_due.empty()) next = SteadyClock::now();
      while (_memory > kMostMemory) HangUpOnDeafest();

      const auto pause = std::chrono::ceil<std::chrono::milliseconds>(next - SteadyClock::now());
      std::array<epoll_event, 256> events;  // the others come next time
      const int count =
          epoll_wait(_watched, events.data(), events.size(), std::max(0, static_cast<int>(pause.count())));
      for (int i = 0; i < count; ++i) _due.insert(events[i].data.u64);
      eventfd_t wakes;
      eventfd_read(_wake, &wakes);
      Accept();
    }
    _clients.clear();
  }

  void Accept() {
    while (const auto newcomer = backend::Accept(_listener)) {
      const auto& [socket, address] = *newcomer;
      const auto strangers = _strangers.find(address);
      const int64_t most = address == htonl(INADDR_LOOPBACK) ? _mostOfProxy : _mostStrangers;
      const bool isFlood = strangers != _strangers.end() && strangers->second >= most;
      if (isFlood || (_clients.size() >= _mostClients && !HangUpOnOne())) {
        close(socket);
        continue;
      }
      Client& client = _clients[++_lastSession];
      client.address = address;
      Count(client, 1);
      client.stream = std::make_unique<net::FrameStream>(socket, _tls);
      client.stream->mostReceived = kLargestFromClients + sizeof(uint32_t);
      _due.insert(_lastSession);
    }
  }

  // It tells of a client as long as something is there, as his turn takes only a part. Watched for nothing, a socket
  // would still tell that the other side is gone, again and again.
  void Watch(Session session, Client& client, uint32_t events) {
    if (client.watchedFor == events) return;
    epoll_event event{events, {.u64 = session}};
    const int change = events == 0 ? EPOLL_CTL_DEL : client.watchedFor == 0 ? EPOLL_CTL_ADD : EPOLL_CTL_MOD;
    if (epoll_ctl(_watched, change, client.stream->Socket(), &event) == 0) client.watchedFor = events;
  }

  void Weigh(Client& client, size_t memory) { _memory += memory - std::exchange(client.memory, memory); }

  // Of those who have the most connections, the most silent one; strangers first. False: nobody has more than a player
  // needs, for the game and the platform.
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

  static size_t MemoryOf(const Client& client) { return client.stream->unsent.size(); }
  // Others' requests push to clients, too, however little these read. Who has most waiting loses his largest connection.
  void HangUpOnDeafest() {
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
    Weigh(client->second, 0);
    // Closing isn't enough: a process that is just being started still has the socket.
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

  // With one connection too many he loses the oldest.
  void Know(Client& client, const std::string& player) {
    Count(client, -1);
    client.player = player;
    Count(client, 1);
    const auto isHis = [&](const auto& entry) { return entry.second.player == player && !entry.second.end; };
    if (static_cast<size_t>(std::ranges::count_if(_clients, isHis)) <= kMostOfPlayer) return;
    auto& [session, oldest] = *std::ranges::find_if(_clients, isHis);
    oldest.stream->Send({Frame::Kind::Kick});
    oldest.end = SteadyClock::now() + 1s;
    _due.insert(session);
  }

  static bool MayTake(const Client& client) {
    return !client.isServed && !client.end && client.stream->unsent.size() < kMostUnread;
  }

  // False when the client is gone.
  bool Advance(Session session, Client& client) try {
    constexpr int mostFrames = 100;  // then it is somebody else's turn
    const size_t unsent = client.stream->unsent.size();
    Transmit(client);
    if (client.stream->unsent.size() < unsent) client.heard = SteadyClock::now();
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
          client.unpacks = frame->id == Frame::kUnpacks;
          if (frame->body.empty()) break;
          [[fallthrough]];  // it says who connects
        case Frame::Kind::Request:
        case Frame::Kind::Notify:
          client.isServed = true;
          Ask(session, client, std::move(*frame));
          break;
        default: return false;
      }
    }
    if (client.end)
      return client.isServed ||
             (!client.left && !client.stream->HasSentAll() && SteadyClock::now() < *client.end);
    if (client.left)
      return (client.isServed || client.hasMore) && SteadyClock::now() - *client.left < kLongestFarewell;
    // Who waits long for an answer isn't heard meanwhile, and would take us for dead.
    if (client.isServed && SteadyClock::now() - client.heard > kHeartbeat) {
      client.stream->Send({Frame::Kind::Heartbeat});
      client.heard = SteadyClock::now();
    }
    if (!client.stream->HasSentAll()) Transmit(client);
    return SteadyClock::now() - client.heard < kSilence;
  } catch (const core::Error&) {
    return false;
  }

  // What a client has sent is served for a while also when he has left.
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
    if (!asked) return;  // he has been dropped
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
  const std::shared_ptr<Turns> _turns;
  const OnFrame _onFrame;
  const OnClosed _onClosed;
  const int _listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  const int _wake = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
  const int _watched = epoll_create1(EPOLL_CLOEXEC);  // both of them, and clients by their sessions
  uint16_t _port = 0;
  std::mutex _lock;
  std::multimap<SteadyClock::time_point, Outgoing> _outgoing;
  std::vector<Session> _served;                           // their requests, since the last turn
  std::vector<std::pair<Session, std::string>> _trusted;  // since the last turn, with their players
  std::unordered_map<Session, Asked> _asked;              // what waits for its turn
  const size_t _mostClients =
      std::max<size_t>(MostFiles() / 2, 1);  // the database and all else need some, too
  std::map<Session, Client> _clients;
  std::set<Session> _due;                  // something has come for them, or from them; some may be gone
  size_t _memory = 0;                      // what clients haven't read yet
  std::map<Crowd, int64_t> _crowds;        // how many are in each
  std::map<uint32_t, int64_t> _strangers;  // how many, by address
  std::atomic<int64_t> _mostStrangers = INT64_MAX, _mostOfProxy = INT64_MAX;
  Session _lastSession = 0;
  std::atomic<bool> _isStopping = false;
  std::thread _thread;
};

ChannelServer::ChannelServer(const std::string& host, uint16_t port, std::shared_ptr<net::TlsContext> tls,
                             std::shared_ptr<Turns> turns, OnFrame onFrame, OnClosed onClosed)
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

}  // namespace backend
