/*
 * Talks MQTT 3.1 to a broker over one socket, which a background thread opens, reads and writes.
 * Calls from the client build packets and append them to a buffer under a lock, and an eventfd
 * wakes the thread to send them. What the thread receives travels back as steps posted to the
 * dispatch queue, which raise the events there. Packets that need an acknowledgement stay in a map
 * and are repeated until one with their id arrives. InitClient comes first; publishing and
 * subscribing throw until the login is accepted.
 */
#include "net/mqtt/mqtt.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/dispatch_queue.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "engine/core/text.h"
#include "net/stream/byte_stream.h"
#include "net/stream/look_up.h"

namespace net {

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// A type of its own lets Run report TIMEOUT rather than ERROR. As a core::Error it also makes
// Reach go on to the next address.
class Timeout final : public core::Error {
 public:
  Timeout() : Error("the broker doesn't answer") {}
};

class Mqtt final : public IMqtt, public core::Object {
 public:
  Mqtt(std::string clientId, std::string username, std::string password, const MqttTimes& times)
      : _clientId(std::move(clientId)),
        _username(std::move(username)),
        _password(std::move(password)),
        _times(times) {}
  ~Mqtt() override { Disconnect(); }

  void InitClient(const std::string& host, uint16_t port, std::shared_ptr<TlsContext> tls,
                  std::function<void(NetWorkState)> callback) override;
  // Blocks until the thread has ended. Steps still queued then no longer find their connection
  // here and do nothing.
  void Disconnect() override { _connection.reset(); }
  bool IsConnected() const override;
  int32_t Publish(const std::string& topic, const std::string& payload, QoS qos, bool retained) override;
  int32_t Subscribe(const std::vector<Subscription>& subscriptions) override;
  int32_t Unsubscribe(const std::string& topic) override;

 private:
  class Connection;
  uint16_t NextId();
  void Arrived(const PublishArrivedArgs& args, uint16_t id);

  const std::string _clientId, _username, _password;
  const MqttTimes _times;
  uint16_t _lastId = 0;
  // True once `Connected` is raised. Clients can't publish earlier: they haven't subscribed yet, and would
  // miss their own message.
  bool _isOpen = false;
  std::unique_ptr<Connection> _connection;
};

// The connection to the broker, on a thread of its own.
class Mqtt::Connection {
 public:
  using Step = std::function<void(Mqtt&)>;

  Connection(Mqtt& owner, const std::string& host, uint16_t port, std::shared_ptr<TlsContext> tls,
             std::function<void(NetWorkState)> callback)
      : _owner(&owner),
        _times(owner._times),
        _host(host),
        _port(port),
        _tls(std::move(tls)),
        _callback(std::move(callback)) {
    // The login is queued before the thread starts, so it is the first packet out and needs no
    // lock.
    MqttPacket login{MessageType::CONNECT};
    const bool hasName = !core::IsBlank(owner._username);
    const bool hasPassword = hasName && !core::IsBlank(owner._password);
    login.Add("MQIsdp");
    login.body += '\x03';
    // A name and a password give 0xC2, a name alone 0x82, neither 0x02. A password without a name
    // is left out, since MQTT doesn't allow it.
    login.body += static_cast<char>(0x02 | (hasName ? 0x80 : 0) | (hasPassword ? 0x40 : 0));
    // Rounded up, because MQTT takes 0 as no keep-alive: 400 ms becomes 1 s, 1500 ms becomes 2 s.
    login.Add(static_cast<uint16_t>(std::chrono::ceil<std::chrono::seconds>(_times.keepAlive).count()));
    login.Add(owner._clientId);
    if (hasName) login.Add(owner._username);
    if (hasPassword) login.Add(owner._password);
    login.AppendTo(_outgoing);
    _thread = std::thread([this] { Run(); });
  }

  ~Connection() {
    // The goodbye must be queued before the flag is set, and the flag set before the wake-up, as
    // the thread makes only one more pass once it sees the flag. The eventfd is closed after the
    // join because the thread polls it.
    if (_isConnected) Send({MessageType::DISCONNECT});
    _isEnding = true;
    eventfd_write(_wake, 1);
    _thread.join();
    close(_wake);
  }

  bool IsConnected() const { return _isConnected; }

  // Packets with an id are sent again until the broker acknowledges them.
  void Send(const MqttPacket& packet, uint16_t id = 0) {
    std::lock_guard lock(_lock);
    packet.AppendTo(_outgoing);
    if (id) _pending[id] = {packet, Clock::now() + _times.resend};
    // A publish shows the broker that the client is alive, so it puts off the ping: with 30 s
    // between pings, a publish 20 s after the last one moves the next from 30 s to 50 s.
    if (packet.type == MessageType::PUBLISH) _nextPing = Clock::now() + _times.keepAlive;
    eventfd_write(_wake, 1);
  }

 private:
  struct Pending {
    MqttPacket packet;
    Clock::time_point due;
  };

  // Runs `step` later from the queue, if this is still the owner's connection by then. The
  // captured pointer is only compared, not followed, as the connection may be gone.
  void Post(Step step) const {
    core::DispatchQueue::Post([owner = _owner, connection = this, step = std::move(step)] {
      if (Mqtt* mqtt = owner.Get(); mqtt && mqtt->_connection.get() == connection) step(*mqtt);
    });
  }

  void Report(NetWorkState state) {
    Post([callback = std::move(_callback), state](Mqtt&) {
      if (callback) callback(state);
    });
  }

  void Run() {
    _nextPing = Clock::now() + _times.keepAlive;
    try {
      RunSession(Clock::now() + _times.connection);
      return;
    } catch (const Timeout&) {
      Report(NetWorkState::TIMEOUT);
    } catch (const std::exception& error) {
      logging::Information("Connection to the broker {host}: {reason}", {_host, error.what()});
      // The old value tells a failed login, which the callback hears of, from a lost connection,
      // which raises Disconnected. Clearing it here makes IsConnected false before that event
      // runs.
      if (!_isConnected.exchange(false)) return Report(NetWorkState::ERROR);
      Post([](Mqtt& mqtt) { mqtt.Disconnected.Raise(); });
    }
  }

  // Returns the connected socket, or -1 if this connection is ending.
  int Reach(Clock::time_point deadline) {
    auto lookup = LookUp(_host, _port);
    while (lookup.wait_for(10ms) != std::future_status::ready) {
      if (_isEnding) return -1;
      if (Clock::now() >= deadline) throw Timeout();
    }
    const Addresses addresses = lookup.get();
    // The number of addresses still to try, which share the remaining time. With 6 s left and
    // three addresses the first gets 2 s; if it fails at once, the second gets about 3 s.
    int left = 0;
    for (const addrinfo* each = addresses.get(); each; each = each->ai_next) ++left;
    for (const addrinfo* each = addresses.get();; each = each->ai_next, --left) {
      try {
        // A silent address doesn't use up the time of the others.
        return Reach(*each, Clock::now() + (deadline - Clock::now()) / left);
      } catch (const core::Error&) {
        if (left == 1) throw;
      }
    }
  }

  int Reach(const addrinfo& address, Clock::time_point deadline) {
    const int socket = ::socket(address.ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    int error = connect(socket, address.ai_addr, address.ai_addrlen) == 0 ? 0 : errno;
    while (error == EINPROGRESS && !_isEnding && Clock::now() < deadline) {
      pollfd files[] = {{socket, POLLOUT, 0}, {_wake, POLLIN, 0}};
      poll(files, 2, 100);
      socklen_t size = sizeof error;
      // SO_ERROR replaces EINPROGRESS with 0 or the reason for the failure. Without an event the
      // error stays EINPROGRESS and the loop waits on.
      if (files[0].revents) getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size);
    }
    if (error == 0) return socket;
    close(socket);
    if (_isEnding) return -1;
    if (error == EINPROGRESS || error == ETIMEDOUT) throw Timeout();
    throw core::InvalidOperation(std::strerror(error));
  }

  void RunSession(Clock::time_point deadline) {
    const int socket = Reach(deadline);
    if (socket < 0) return;
    ByteStream stream(socket, _tls, _host);
    while (true) {
      // Read before the buffer is taken: if the flag is set, the goodbye is already in the buffer,
      // and Advance gets one try at sending it before the return. Read afterwards, the flag could
      // be seen while the goodbye still waits.
      const bool isEnding = _isEnding;
      {
        std::lock_guard lock(_lock);
        if (_isConnected) AppendDuePackets();
        stream.unsent += std::exchange(_outgoing, {});
      }
      const size_t before = stream.received.size();
      std::exception_ptr end;
      try {
        stream.Advance();
      } catch (const core::Error&) {
        // Kept until the packets already received are handled, so a refused login is reported with
        // its code even if the broker closes the connection right behind it.
        end = std::current_exception();
      }
      if (isEnding) return;
      if (stream.received.size() > before) _silentSince.reset();
      while (auto packet = MqttPacket::Take(stream.received)) Handle(std::move(*packet));
      if (end) std::rethrow_exception(end);
      if (!_isConnected && Clock::now() >= deadline) throw Timeout();
      if (_silentSince && Clock::now() - *_silentSince > _times.keepAlive)
        throw core::InvalidOperation("the broker has fallen silent");

      pollfd files[] = {{stream.Socket(), stream.Events(), 0}, {_wake, POLLIN, 0}};
      // Bounds how late pings, repeats and deadlines are noticed: with the default times, 1000 / 4
      // = 250 ms.
      const auto wait = std::min({_times.resend, _times.keepAlive, _times.connection, 1000ms}) / 4;
      poll(files, 2, static_cast<int>(wait.count()));
      eventfd_t count;
      // Resets the counter, or poll would return at once from then on. The eventfd is
      // non-blocking, so this doesn't hang when nothing was written.
      eventfd_read(_wake, &count);
    }
  }

  // Called with the lock held, so it appends directly; Send would lock the mutex a second time.
  void AppendDuePackets() {
    const auto now = Clock::now();
    const bool pings = now >= _nextPing;
    if (pings) {
      MqttPacket{MessageType::PINGREQ}.AppendTo(_outgoing);
      _nextPing = now + _times.keepAlive;
    }
    for (auto& [id, pending] : _pending) {
      if (now < pending.due) continue;
      pending.packet.isDuplicate = true;
      pending.packet.AppendTo(_outgoing);
      pending.due = now + _times.resend;
    }
    // The clock starts only when an answer is owed. On an idle connection with the default times a
    // ping goes out at 30 s, and without any reply the session fails just after 60 s.
    if (!_silentSince && (pings || !_pending.empty())) _silentSince = now;
  }

  void Handle(MqttPacket packet) {
    // Releases the lock before it returns, so that the PUBREC case can pass the id to Send, which
    // takes the lock again.
    const auto acknowledged = [&] {
      const uint16_t id = packet.TakeNumber();
      std::lock_guard lock(_lock);
      _pending.erase(id);
      return id;
    };
    switch (packet.type) {
      case MessageType::CONNACK:
        if (const int code = packet.TakeNumber() & 0xFF)
          throw core::InvalidOperation("the broker refuses the login with code " + std::to_string(code));
        _isConnected = true;
        Report(NetWorkState::CONNECTING);
        return Post([](Mqtt& mqtt) {
          mqtt._isOpen = true;
          mqtt.Connected.Raise();
        });
      case MessageType::PUBLISH: {
        // The body is consumed from its front, so the order is fixed: the topic, then the id if
        // there is one, and what remains is the payload.
        PublishArrivedArgs args{packet.TakeText(), "", packet.isRetained, packet.qos};
        const uint16_t id = packet.qos == QoS::BestEfforts ? 0 : packet.TakeNumber();
        args.Payload = std::move(packet.body);
        return Post([args = std::move(args), id](Mqtt& mqtt) { mqtt.Arrived(args, id); });
      }
      case MessageType::PUBACK:
      case MessageType::PUBCOMP:
      case MessageType::SUBACK:
      case MessageType::UNSUBACK: return Post([id = acknowledged()](Mqtt& mqtt) { mqtt.Answered.Raise(id); });
      case MessageType::PUBREC: return Send(MqttPacket{MessageType::PUBREL}.Add(acknowledged()));
      // The broker chose this id, so it belongs to none of our packets.
      case MessageType::PUBREL: return Send(MqttPacket{MessageType::PUBCOMP}.Add(packet.TakeNumber()));
      case MessageType::PINGREQ: return Send({MessageType::PINGRESP});
      case MessageType::PINGRESP: return;
      case MessageType::DISCONNECT: throw core::InvalidOperation("the broker has said goodbye");
      default: throw core::Format("Unsupported Message Type");
    }
  }

  const core::Ref<Mqtt> _owner;
  const MqttTimes _times;
  const std::string _host;
  const uint16_t _port;
  const std::shared_ptr<TlsContext> _tls;
  std::function<void(NetWorkState)> _callback;
  const int _wake = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
  // Since when the broker owes an answer without having sent anything. Used only by the thread.
  std::optional<Clock::time_point> _silentSince;
  std::atomic<bool> _isConnected = false, _isEnding = false;
  std::mutex _lock;  // guards the next three members
  std::string _outgoing;
  std::map<uint16_t, Pending> _pending;
  Clock::time_point _nextPing;
  std::thread _thread;
};

void Mqtt::InitClient(const std::string& host, uint16_t port, std::shared_ptr<TlsContext> tls,
                      std::function<void(NetWorkState)> callback) {
  if (_connection) throw core::InvalidOperation("an MQTT client connects once");
  _connection = std::make_unique<Connection>(*this, host, port, std::move(tls), std::move(callback));
}

bool Mqtt::IsConnected() const { return _isOpen && _connection && _connection->IsConnected(); }

uint16_t Mqtt::NextId() {
  if (++_lastId == 0) ++_lastId;  // 0 means that there is no id
  return _lastId;
}

int32_t Mqtt::Publish(const std::string& topic, const std::string& payload, QoS qos, bool retained) {
  if (!IsConnected())
    throw MqttNotConnectedException("You need to connect to a broker before trying to Publish");
  // A best-effort message uses up a number too and returns it, but its packet doesn't carry the
  // number and isn't kept for repeating.
  const uint16_t id = NextId();
  MqttPacket packet{MessageType::PUBLISH, qos, false, retained};
  packet.Add(topic);
  if (qos != QoS::BestEfforts) packet.Add(id);
  packet.body += payload;
  _connection->Send(packet, qos == QoS::BestEfforts ? 0 : id);
  return id;
}

int32_t Mqtt::Subscribe(const std::vector<Subscription>& subscriptions) {
  if (subscriptions.empty()) throw core::Argument("nothing to subscribe to");
  if (!IsConnected())
    throw MqttNotConnectedException("You need to connect to a broker before trying to Subscribe");
  const uint16_t id = NextId();
  MqttPacket packet{MessageType::SUBSCRIBE, QoS::AtLeastOnce};
  packet.Add(id);
  // The topic "a/b" with AtLeastOnce adds six bytes: the length as 0 and 3, the text, and a 1.
  for (const auto& [topic, qos] : subscriptions) packet.Add(topic).body += static_cast<char>(qos);
  _connection->Send(packet, id);
  return id;
}

int32_t Mqtt::Unsubscribe(const std::string& topic) {
  if (!IsConnected())
    throw MqttNotConnectedException("You need to connect to a broker before trying to Unsubscribe");
  const uint16_t id = NextId();
  _connection->Send(MqttPacket{MessageType::UNSUBSCRIBE, QoS::AtLeastOnce}.Add(id).Add(topic), id);
  return id;
}

// Answers the broker only after the handler has returned true, so a refused message stays
// unacknowledged. The handler may call Disconnect, hence the test of the connection after it has
// run.
void Mqtt::Arrived(const PublishArrivedArgs& args, uint16_t id) {
  bool isAccepted = false;
  core::Guarded("PublishArrived", [&] { isAccepted = PublishArrived && PublishArrived(args); });
  if (!isAccepted || !id || !_connection) return;
  _connection->Send(
      MqttPacket{args.QoS == QoS::AtLeastOnce ? MessageType::PUBACK : MessageType::PUBREC}.Add(id));
}

}  // namespace

std::shared_ptr<IMqtt> MqttClientFactory::CreateClient(const std::string& clientId,
                                                       const std::string& username,
                                                       const std::string& password, const MqttTimes& times) {
  return core::Make<Mqtt>(clientId, username, password, times);
}

}  // namespace net
