/*
 * Keeps the callbacks of requests and routes on the main thread, while a TarrowLink does the
 * network work on its own. Calls go to the link as frames. The link's events come back through the
 * dispatch queue to Shared::On, which updates the state, tells the client's subscribers, and hands
 * frames to Receive. A request's id picks its callbacks out of `requests` when an answer, an error
 * or a timeout comes. A Connected event must have arrived before Request sends anything.
 */
#include "net/tarrow/tarrow_client.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "net/tarrow/tarrow_link.h"

namespace net {

// The try block covers the whole function, so an error that isn't valid JSON still reaches the
// request's callback, with the parser's message.
static TarrowError ReadError(const std::string& body) try {
  const json::Value error = json::Parse(body, "an error from the metagame");
  TarrowError result{json::ToText(error["code"]), json::ToText(error["msg"]), {{}}};
  if (const json::Value& metadata = error["metadata"]; metadata.IsObject())
    for (const auto& [key, value] : metadata.Members())
      result.Metadata->emplace_back(key, json::ToText(value));
  return result;
} catch (const core::Error& error) {
  return {"TRW-LIB-INT", error.what(), {}};
}

static TarrowLogLevel logLevel = TarrowLogLevel::Disable;

static void Log(TarrowLogLevel level, std::string_view text, logging::Values values) {
  constexpr logging::Level levels[] = {logging::Level::Debug, logging::Level::Information,
                                       logging::Level::Warning, logging::Level::Error};
  const logging::Level written = levels[static_cast<size_t>(level)];
  if (level >= logLevel && logging::IsEnabled(written))
    logging::Write(written, text, {values.begin(), values.size()});
}

// Outlives the client for as long as callbacks run.
struct TarrowClient::Shared : std::enable_shared_from_this<Shared> {
  struct Pending {
    Answer action;
    ErrorAnswer errorAction;
  };

  TarrowClient* client;  // null once the client is gone
  std::unique_ptr<TarrowLink> link;
  TarrowClientState state = TarrowClientState::Inited;
  // What the link returned for the latest Connect; On compares it with an event's number.
  int attempt = 0;
  uint32_t lastRequest = 0;
  std::map<uint32_t, Pending> requests;
  std::map<std::string, std::vector<Answer>> routes;

  void Fail(uint32_t id, const TarrowError& error) {
    // Taken out of the map before the callback runs, as that may itself change `requests`. An
    // unknown id does nothing.
    const auto request = requests.extract(id);
    if (request && request.mapped().errorAction) request.mapped().errorAction(error);
  }

  void Tell(TarrowNetWorkState networkState, const NetworkError* error = nullptr) {
    if (error)
      Log(TarrowLogLevel::Warn, "OnEvent | ev={event}: {error}, {description}",
          {core::Name(networkState), error->Error, error->Description});
    else
      Log(TarrowLogLevel::Info, "OnEvent | ev={event}", {core::Name(networkState)});
    if (client) client->NetWorkStateChangedEvent.Raise(networkState, error);
  }

  void On(const TarrowLink::Event& event) {
    using Kind = TarrowLink::Event::Kind;
    const NetworkError* error = event.error.Error.empty() ? nullptr : &event.error;
    // The end of an earlier connection says nothing about the one that is being made.
    const bool isOfConnection =
        event.kind != Kind::Frame && event.kind != Kind::RequestFailed && event.kind != Kind::NotifyFailed;
    // For example, Connect while attempt 1 is closing makes attempt 2. The Disconnected of 1 is
    // still told to subscribers, but the state stays Connecting.
    if (isOfConnection && event.attempt == attempt)
      state = event.kind == Kind::Connected ? TarrowClientState::Connected : TarrowClientState::Inited;
    switch (event.kind) {
      case Kind::Connected: return Tell(TarrowNetWorkState::Connected);
      case Kind::FailedToConnect: return Tell(TarrowNetWorkState::FailToConnect, error);
      case Kind::Disconnected: return Tell(TarrowNetWorkState::Disconnected, error);
      // A handler of the first event may destroy the client; the second Tell then finds it null
      // and raises nothing.
      case Kind::Kicked: Tell(TarrowNetWorkState::Kicked); return Tell(TarrowNetWorkState::Disconnected);
      case Kind::RequestFailed: return Fail(event.frame.id, {event.error.Error, "Internal Tarrow error", {}});
      case Kind::NotifyFailed: return Log(TarrowLogLevel::Error, "OnNotify | rc={code}", {event.error.Error});
      case Kind::Frame: return Receive(event.frame);
    }
  }

  void Receive(const Frame& frame) {
    if (frame.kind == Frame::Kind::Error) return Fail(frame.id, ReadError(frame.body));
    if (frame.kind == Frame::Kind::Response) {
      const auto request = requests.extract(frame.id);
      if (request && request.mapped().action) request.mapped().action(frame.body);
    } else if (frame.kind == Frame::Kind::Push) {
      const auto subscribers = routes.find(frame.route);
      if (subscribers == routes.end()) return;
      // Goes through a copy, because a callback may add or remove subscribers. One that is removed
      // meanwhile still gets this push.
      for (const Answer& action : std::vector(subscribers->second)) action(frame.body);
    }
  }
};

TarrowClient::TarrowClient(std::shared_ptr<TlsContext> tls, int32_t connectionTimeout)
    : _shared(std::make_shared<Shared>()) {
  _shared->client = this;
  // An event still queued when the client goes finds no Shared, or one without a client, and is
  // dropped.
  const auto onEvent = [weak = std::weak_ptr(_shared)](TarrowLink::Event event) {
    core::DispatchQueue::Post([weak, event = std::move(event)] {
      if (const auto shared = weak.lock(); shared && shared->client) shared->On(event);
    });
  };
  _shared->link = std::make_unique<TarrowLink>(std::move(tls), connectionTimeout, onEvent);
}

TarrowClient::~TarrowClient() {
  const auto shared = _shared;
  shared->client = nullptr;
  // The map is emptied first, so callbacks can't change what is being iterated.
  for (const auto& [id, request] : std::exchange(shared->requests, {}))
    if (request.errorAction) request.errorAction({"TRW-LIB-INT", "tarrow exited", {}});
  shared->routes.clear();
  shared->link.reset();
}

int32_t TarrowClient::Quality() const { return _shared->link->RoundTripTime(); }
TarrowClientState TarrowClient::State() const { return _shared->state; }

void TarrowClient::Connect(const std::string& host, int32_t port, const std::string& handshakeOpts) {
  if (!handshakeOpts.empty() && !json::Parse(handshakeOpts, "handshake options").IsObject())
    throw core::Argument("Cannot connect: invalid handshake options json data");
  // Disconnecting is allowed: the link closes the old connection before it opens the new one. The
  // range matters for the cast below, where 65536 would become 0.
  if (port <= 0 || port > UINT16_MAX || State() == TarrowClientState::Connecting ||
      State() == TarrowClientState::Connected)
    throw core::InvalidOperation("Error when Connect was called");
  _shared->state = TarrowClientState::Connecting;
  _shared->attempt = _shared->link->Connect(host, static_cast<uint16_t>(port), handshakeOpts);
}

void TarrowClient::Disconnect() {
  if (State() == TarrowClientState::Inited) return;
  // Stays so until the link's Disconnected event arrives and On sets Inited.
  _shared->state = TarrowClientState::Disconnecting;
  _shared->link->Disconnect();
}

void TarrowClient::Request(const std::string& route, const std::string& msg, int32_t timeout, Answer action,
                           ErrorAnswer errorAction) {
  if (State() != TarrowClientState::Connected) {
    // Runs before Request returns, unlike the callbacks for answers.
    if (errorAction) errorAction({"TRW-LIB-NOT-CONNECTED", "Failed to send request", {}});
    return;
  }
  // The first id is 1; Notify sends 0.
  const uint32_t id = ++_shared->lastRequest;
  _shared->requests[id] = {std::move(action), std::move(errorAction)};
  _shared->link->Send({Frame::Kind::Request, id, route, msg}, timeout < 0 ? 15 : timeout);
}

void TarrowClient::Notify(const std::string& route, const std::string& msg, int32_t timeout) {
  // The state isn't checked here: without an open connection, the link reports NotifyFailed, which
  // On logs.
  _shared->link->Send({Frame::Kind::Notify, 0, route, msg}, timeout < 0 ? 15 : timeout);
}

void TarrowClient::SetLogLevel(TarrowLogLevel level) { logLevel = level; }

void TarrowClient::OnRoute(const std::string& route, Answer action) {
  _shared->routes[route].push_back(std::move(action));
}

void TarrowClient::OffRoute(const std::string& route) { _shared->routes.erase(route); }
// The link still knows these requests, but their answers and timeouts then find no entry here and
// have no effect.
void TarrowClient::ClearAllCallbacks() { _shared->requests.clear(); }

}  // namespace net
