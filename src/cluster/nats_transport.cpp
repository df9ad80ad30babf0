#include "cluster/nats_transport.h"

#include <nats/nats.h>

#include "cluster/tarrow_exception.h"
#include "engine/core/application.h"
#include "engine/core/log.h"
#include "protos/cluster.pb.h"

namespace cluster {

namespace {

void Check(natsStatus status, std::string_view what) {
  if (status != NATS_OK) throw TarrowException(std::string(what) + ": " + natsStatus_GetText(status));
}

Response Failure(std::string_view code, std::string message) {
  Response response;
  response.mutable_error()->set_code(std::string(code));
  response.mutable_error()->set_msg(std::move(message));
  return response;
}

// Repeats a request that times out. A broker that is only just starting, or on a busy machine, accepts
// connections before it can answer, and may then drop them because they took too long.
natsStatus RetryOnTimeout(const std::function<natsStatus()>& ask) {
  natsStatus status = NATS_TIMEOUT;
  for (int attempts = 0; attempts < 10 && (status == NATS_TIMEOUT || status == NATS_PROTOCOL_ERROR);
       ++attempts)
    status = ask();
  return status;
}

class NatsTransport final : public IRpcTransport {
 public:
  NatsTransport(const NatsConfig& config, const std::string& serverId, Handler handler)
      : _config(config), _subject("servers." + serverId), _link(new Link{config}) {
    natsOptions* made = nullptr;
    Check(natsOptions_Create(&made), "no options for the broker");
    const std::unique_ptr<natsOptions, void (*)(natsOptions*)> options(made, natsOptions_Destroy);
    natsOptions_SetURL(made, config.endpoint.c_str());
    natsOptions_SetTimeout(made, config.connectionTimeoutMs);
    natsOptions_SetReconnectBufSize(made, config.reconnectBufSize);
    natsOptions_SetPingInterval(made, config.pingIntervalInMs);
    natsOptions_SetMaxPingsOut(made, config.maxPingsOut);
    natsOptions_SetMaxPendingMsgs(made, INT32_MAX / 1024);  // the limit in bytes is 1024 times this
    // A server that gave up on a restarting broker would be lost to the cluster for good.
    natsOptions_SetMaxReconnect(made, -1);
    natsOptions_SetCustomReconnectDelay(made, ReconnectDelay, _link.get());
    natsOptions_SetDisconnectedCB(made, OnDisconnected, _link.get());
    natsOptions_SetReconnectedCB(made, OnReconnected, _link.get());

    auto link = std::make_unique<std::shared_ptr<Link>>(_link);
    natsOptions_SetClosedCB(made, OnClosed, link.get());

    natsConnection* connection = nullptr;
    Check(WaitForBroker([&] { return natsConnection_Connect(&connection, made); }),
          "the broker at " + WithoutCredentials(config.endpoint) + " doesn't answer");
    link.release();
    _connection.reset(connection, natsConnection_Destroy);
    if (IsNameTaken()) {
      _link->isEnding = true;
      throw TarrowException("there is another server called " + serverId);
    }

    auto incoming = std::make_unique<Incoming>(
        Incoming{_connection, std::move(handler), std::make_shared<Places>(config.serverMaxNumberOfRpcs)});
    Check(natsConnection_Subscribe(&_subscription, connection, _subject.c_str(), OnMessage, incoming.get()),
          "no subject " + _subject);
    natsSubscription_SetPendingLimits(_subscription, config.maxPendingMessages, -1);
    natsSubscription_SetOnCompleteCB(
        _subscription, [](void* incoming) { delete static_cast<Incoming*>(incoming); }, incoming.release());
    const natsStatus status =
        RetryOnTimeout([&] { return natsConnection_FlushTimeout(connection, config.connectionTimeoutMs); });
    if (status != NATS_OK) Leave();  // no destructor runs after a throw, and the name would stay taken
    Check(status, "the broker doesn't answer");
  }

  ~NatsTransport() override { Leave(); }

  std::string Address() const override { return _subject; }

  Response Call(const std::string& address, const Request& request) override {
    // While reconnecting, the library would buffer the call and deliver it long after the caller was told
    // that it failed.
    const auto end = Clock::now() + std::chrono::milliseconds(_config.requestTimeoutMs);
    while (natsConnection_IsReconnecting(_connection.get())) {
      if (Clock::now() >= end) return Failure(codes::Timeout, "the broker is gone");
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    const std::string bytes = request.SerializeAsString();
    natsMsg* received = nullptr;
    natsStatus status;
    while (true) {
      status = natsConnection_Request(&received, _connection.get(), address.c_str(), bytes.data(),
                                      static_cast<int>(bytes.size()), _config.requestTimeoutMs);
      // After a broker's restart, other servers may take a moment longer to reconnect.
      if (status != NATS_NO_RESPONDERS || !IsJustBack()) break;
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    const std::unique_ptr<natsMsg, void (*)(natsMsg*)> message(received, natsMsg_Destroy);
    if (status == NATS_TIMEOUT) return Failure(codes::Timeout, "no answer from " + address);
    if (status == NATS_NO_RESPONDERS) return Failure(codes::NotFound, address + " is gone");
    if (status != NATS_OK) return Failure(codes::Failed, natsStatus_GetText(status));
    Response response;
    if (!response.ParseFromArray(natsMsg_GetData(received), natsMsg_GetDataLength(received)))
      return Failure(codes::Failed, "unreadable answer from " + address);
    return response;
  }

  void Stop() override {
    if (natsConnection_IsClosed(_connection.get())) return;
    _link->isEnding = true;
    // Calls that have arrived are still answered, and later ones fail at once. While disconnected there is
    // nothing to drain.
    if (!natsConnection_IsReconnecting(_connection.get())) {
      if (natsSubscription_DrainTimeout(_subscription, _config.serverShutdownDeadlineMs) == NATS_OK)
        natsSubscription_WaitForDrainCompletion(_subscription, _config.serverShutdownDeadlineMs);
      natsConnection_FlushTimeout(_connection.get(), _config.flushTimeoutMs);
    }
    natsConnection_Close(_connection.get());
  }

 private:
  using Clock = std::chrono::steady_clock;

  // State that the library's threads use until they report that the connection is closed.
  struct Link {
    NatsConfig config;
    std::atomic<Clock::time_point> reconnected = Clock::time_point();
    std::atomic<uint64_t> returns = 0;  // reconnections that the library has reported
    std::atomic<bool> isEnding = false;
  };

  // Limits how many calls are served at the same time.
  class Places {
   public:
    explicit Places(int32_t count) : _free(std::max(count, 1)) {}
    void Take() {
      std::unique_lock lock(_lock);
      _changed.wait(lock, [this] { return _free > 0; });
      --_free;
    }
    void GiveBack() {
      std::lock_guard lock(_lock);
      ++_free;
      _changed.notify_one();
    }

   private:
    std::mutex _lock;
    std::condition_variable _changed;
    int32_t _free;
  };

  // What OnMessage needs. Deleted once the library has handed over the last message.
  struct Incoming {
    std::shared_ptr<natsConnection> connection;
    Handler handler;
    std::shared_ptr<Places> places;
  };

  // Waits while the broker is away: it may be about to start again, and running servers wait for it, too.
  natsStatus WaitForBroker(const std::function<natsStatus()>& connect) const {
    natsStatus status = RetryOnTimeout(connect);
    if (status == NATS_NO_SERVER)
      logging::Warning("Waits for the broker at {endpoint}", {WithoutCredentials(_config.endpoint)});
    while (status == NATS_NO_SERVER && !core::Application::IsQuitting()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(_config.reconnectWaitInMs));
      status = RetryOnTimeout(connect);
    }
    return status;
  }

  void Leave() {
    Stop();
    natsSubscription_Destroy(_subscription);
  }

  // True if the broker was away until a moment ago. The library counts a reconnection before it reports it.
  bool IsJustBack() const {
    natsStatistics* made = nullptr;
    uint64_t returns = 0;
    if (natsStatistics_Create(&made) == NATS_OK &&
        natsConnection_GetStats(_connection.get(), made) == NATS_OK)
      natsStatistics_GetCounts(made, nullptr, nullptr, nullptr, nullptr, &returns);
    natsStatistics_Destroy(made);
    return returns > _link->returns || Clock::now() - _link->reconnected.load() <= std::chrono::seconds(2);
  }

  // Two servers with the same name would take each other's calls. The empty message only asks whether one is
  // there.
  bool IsNameTaken() const {
    natsMsg* answer = nullptr;
    const natsStatus status = RetryOnTimeout([&] {
      return natsConnection_Request(&answer, _connection.get(), _subject.c_str(), "", 0,
                                    _config.connectionTimeoutMs);
    });
    natsMsg_Destroy(answer);
    return status == NATS_OK;
  }

  static void OnMessage(natsConnection*, natsSubscription*, natsMsg* received, void* closure) {
    const std::unique_ptr<natsMsg, void (*)(natsMsg*)> message(received, natsMsg_Destroy);
    const auto& incoming = *static_cast<Incoming*>(closure);
    const char* replyTo = natsMsg_GetReply(received);
    auto reply = [connection = incoming.connection,
                  to = std::string(replyTo ? replyTo : "")](const Response& response) {
      if (to.empty()) return;
      const auto send = [&](const Response& answer) {
        const std::string bytes = answer.SerializeAsString();
        return natsConnection_Publish(connection.get(), to.c_str(), bytes.data(),
                                      static_cast<int>(bytes.size()));
      };
      if (send(response) == NATS_MAX_PAYLOAD)
        send(Failure(codes::Failed, "the answer is larger than the broker allows"));
    };
    if (natsMsg_GetDataLength(received) == 0) return reply(Response());
    Request request;
    if (!request.ParseFromArray(natsMsg_GetData(received), natsMsg_GetDataLength(received)))
      return reply(Failure(codes::Failed, "unreadable request"));
    incoming.places->Take();
    incoming.handler(request, [reply = std::move(reply), places = incoming.places](const Response& response) {
      reply(response);
      places->GiveBack();
    });
  }

  static void OnDisconnected(natsConnection*, void* closure) {
    const Link& link = *static_cast<const Link*>(closure);
    if (!link.isEnding)
      logging::Warning("The broker at {endpoint} is gone", {WithoutCredentials(link.config.endpoint)});
  }

  static void OnReconnected(natsConnection*, void* closure) {
    Link& link = *static_cast<Link*>(closure);
    link.reconnected = Clock::now();
    ++link.returns;
    logging::Warning("The broker at {endpoint} is back", {WithoutCredentials(link.config.endpoint)});
  }

  static void OnClosed(natsConnection*, void* closure) {
    delete static_cast<std::shared_ptr<Link>*>(closure);
  }

  static int64_t ReconnectDelay(natsConnection*, int attempts, void* closure) {
    const NatsConfig& config = static_cast<const Link*>(closure)->config;
    if (attempts > config.maxReconnectionAttempts) return 1000;
    return config.reconnectWaitInMs + std::rand() % (config.reconnectJitterInMs + 1);
  }

  const NatsConfig _config;
  const std::string _subject;
  const std::shared_ptr<Link> _link;
  std::shared_ptr<natsConnection> _connection;
  natsSubscription* _subscription = nullptr;
};

}  // namespace

std::unique_ptr<IRpcTransport> MakeNatsTransport(const NatsConfig& config, const std::string& serverId,
                                                 IRpcTransport::Handler handler) {
  return std::make_unique<NatsTransport>(config, serverId, std::move(handler));
}

}  // namespace cluster
