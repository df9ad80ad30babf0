/*
 * Keeps a game connected to its metagame server and carries its requests. Connect authenticates
 * the account and then starts or joins the one shared attempt in _attempt. The client's events, a
 * connect that throws, a plain Disconnect and Dispose end that attempt through EndAttempt, which
 * tells the listeners, resumes the lanes if there is a connection and completes the waiting
 * callers. Requests enter the lanes through Send or Queue, and reply or error comes back through
 * one Answer. When a queued request fails, Handle decides what happens to the queue and the
 * connection.
 */
#include "platform/metagame/metagame_connection.h"

#include "engine/core/ref.h"
#include "platform/accounts/platform_account_manager.h"
#include "platform/metagame/metagame_client.h"

namespace platform {

using Strategy = net::MetagameErrorHandlingStrategy;

static const char* const kNoCode = "TBD";  // callers check for it
static const char* const kFailedToConnect =
    "failed to connected due to error: {0}.";  // operators search the log for it

static MetagameConnectionError Canceled() { return {kNoCode, "Connection was canceled."}; }

// Equal sizes make a one-way search enough: {a:1} against {a:1, b:2} fails on the size, while
// {a:1, b:2} and {b:2, a:1} match by key. Metadata without members is settled by its size alone,
// so Members() isn't called on it.
bool MetagameServerError::operator==(const MetagameServerError& other) const {
  return Code == other.Code && std::string_view(what()) == other.what() &&
         Metadata.Size() == other.Metadata.Size() &&
         (Metadata.Size() == 0 || std::ranges::all_of(Metadata.Members(), [&](const auto& member) {
            const json::Value* const same = other.Metadata.Find(member.key);
            return same && *same == member.value;
          }));
}

static std::shared_ptr<IHistogram> RequestDuration(IPlatformTelemetry& telemetry) {
  IPlatformMetrics* const metrics = telemetry.Metrics();
  return metrics ? metrics->CreateHistogram("orvane.platform.sdk.metagame.request_duration",
                                            "Metagame request duration in milliseconds", "ms")
                 : nullptr;
}

// Members are initialised in the order of their declaration, which matters here: the error handler
// is copied before options is moved from, and the client is built from _options and _services, not
// from the emptied parameters.
MetagameConnection::MetagameConnection(MetagameConnectionOptions options, Services services,
                                       IPlatformTelemetry& telemetry)
    : QueueServerErrorHandler(options.CustomQueueServerErrorHandler),
      _options(std::move(options)),
      _services(std::move(services)),
      _client(core::Make<MetagameClient>(_options.ToMetagameClientOptions(), _services.Identification,
                                         _services.DeviceInfo, _services.Logger, RequestDuration(telemetry))),
      _lanes(core::Make<net::RequestLanes>(_client)) {
  _services.Logger->WithPrefix("[MetagameConnection]");
  if (IPlatformMetrics* const metrics = telemetry.Metrics())
    _disconnections = metrics->CreateCounter("orvane.platform.sdk.metagame.disconnections",
                                             "Number of metagame disconnections");
  if (_options.RemoveCanceledQueuedRequests) _lanes->SkipCancelledRequests();
  // Carries out the Abort that Handle returns. It goes straight to the client, so _disconnections,
  // which only Disconnect adds to, doesn't count it.
  _lanes->SetAbortCallback(
      [client = core::Ref<MetagameClient>(_client)](const auto&, const auto&) { client->ForceDisconnect(); });
  FollowRequests();
  FollowClient();
}

MetagameConnection::~MetagameConnection() { _lanes->Dispose(); }

// The flag stops a Connect that is still waiting for authentication. The client raises no event
// for Disconnect, so the attempt must be ended by hand, and last, because EndAttempt would resume
// the lanes if the client were still connected.
void MetagameConnection::Dispose() {
  _isDisposed = true;
  _lanes->Dispose();
  _client->Disconnect();
  EndAttempt(Result<>::Error(Canceled()));
}

void MetagameConnection::FollowRequests() {
  using Request = net::MetagameClientQueueRequest;
  // Stores each connection in _events, so the handlers that capture this are held by the object
  // they use.
  const auto follow = [this](auto& event, auto handler) { _events.push_back(event.Add(std::move(handler))); };
  IPlatformLogger& logger = *_services.Logger;
  follow(_lanes->OnRequestAdded, [this, &logger](const Request& request) {
    if (request.IsIndependent)
      logger.LogDebug("Started a new request {0}, bringing the independent request list to {1} requests.",
                      {request.ToString(), _lanes->GetIndependentSize()});
    else
      logger.LogDebug("Added a new request on route {0}, bringing the queue to {1} requests.",
                      {request.Route, _lanes->GetQueueSize()});
  });
  follow(_lanes->OnRequestExecuted, [this, &logger](const Request& request) {
    if (!request.IsIndependent) logger.LogDebug("Triggered new request.");
    logger.LogDebug("Requesting {0}", {request.ToString()});
    OnRequest(request.Route, request.Parameters);
  });
  follow(_lanes->OnRequestDropped, [&logger](const Request& request) {
    logger.LogDebug("Removing cancelled request.", {}, {{"requestId", request.Identifier}});
  });

  const auto logEnd = [this, &logger](const Request& request) {
    // The finished request may still be counted when the event is raised, so one is taken off: 3
    // in the queue are logged as 2. Zero stays zero, as an unsigned size would wrap round to a
    // huge number.
    const size_t all = request.IsIndependent ? _lanes->GetIndependentSize() : _lanes->GetQueueSize();
    logger.LogDebug(
        request.IsIndependent
            ? "Received the response for independent request {0} and cleaned up its entry, leaving {1} "
              "requests in the list."
            : "Finished queued request {0} and cleaned up its entry, leaving {1} requests in the queue.",
        {request.ToString(), all ? all - 1 : 0});  // the request may have been removed already
  };
  follow(_lanes->OnRequestSuccess, logEnd);
  follow(_lanes->OnRequestError,
         [&logger, logEnd](const Request& request, const std::string& message, const std::string& code) {
           logger.LogWarning("Request {0} failed with error code {1} and message \"{2}\".",
                             {request.ToString(), code, message});
           if (request.IsIndependent) logEnd(request);
         });
}

// Each event of the client ends the current attempt, if there is one. Log line and public event
// sit in the function given to EndAttempt, so both are left out while _isListening is false, but
// callers waiting in Connect still get their outcome.
void MetagameConnection::FollowClient() {
  IPlatformLogger& logger = *_services.Logger;
  _events.push_back(_client->OnConnected.Add([this, &logger] {
    EndAttempt(Result<>::Success(), [this, &logger] {
      logger.LogInfo("connected to host '{0}' on port '{1}'.", {_options.Host, _options.Port});
      OnConnected();
    });
  }));
  _events.push_back(_client->OnReconnected.Add([this, &logger] {
    EndAttempt(Result<>::Success(), [this, &logger] {
      logger.LogInfo("reconnected to server.");
      OnReconnected();
    });
  }));
  _events.push_back(_client->OnKicked.Add([this, &logger] {
    EndAttempt(Result<>::Error(Canceled()), [this, &logger] {
      logger.LogInfo("kicked from server.");
      OnKicked();
    });
  }));
  _events.push_back(_client->OnDisconnected.Add([this, &logger](const net::NetworkError* why) {
    std::optional<MetagameConnectionError> error;
    if (why) error.emplace(why->Error, why->Description);
    // Without a reason the waiting callers get the "canceled" error, while listeners get null. The
    // lambda may capture the local error by reference because EndAttempt calls it before it
    // returns; listeners mustn't keep the pointer.
    EndAttempt(Result<>::Error(error.value_or(Canceled())), [&, this] {
      if (error)
        logger.LogInfo("disconnected from server due to error: {0}.", {error->ToString()});
      else
        logger.LogInfo("disconnected from server.");
      OnDisconnected(error ? &*error : nullptr);
    });
  }));
  _events.push_back(_client->OnFailedToConnect.Add([this, &logger](const net::NetworkError* why) {
    const MetagameConnectionError error(why ? why->Error : kNoCode, why ? why->Description : "");
    EndAttempt(Result<>::Error(error), [&, this] {
      logger.LogInfo(kFailedToConnect, {error.ToString()});
      OnFailedToConnect(error);
    });
  }));
}

// Reports failure and cancellation in the Result. The token ends only this caller's wait: the
// attempt itself goes on for the others that share it.
core::Task<Result<>> MetagameConnection::Connect(core::CancelToken token) {
  const bool isAuthenticated = co_await Authenticate(token);
  if (!isAuthenticated) {
    const MetagameConnectionError error(
        kNoCode, "Could not connect to Metagame server because authentication failed.");
    // This caller hasn't joined an attempt yet, so the event is raised directly and not through
    // EndAttempt, whatever _isListening says.
    _services.Logger->LogInfo(kFailedToConnect, {error.ToString()});
    OnFailedToConnect(error);
    co_return Result<>::Error(error);
  }
  // Dispose may have run while the player was being authenticated.
  if (_isDisposed) co_return Result<>::Error(Canceled());
  // Set before the attempt starts, so that listeners hear how it ends.
  _isListening = true;
  if (IsConnected()) co_return Result<>::Success();
  // Each caller gets a source of its own, since cancelling the shared one would end the wait of
  // every other caller too.
  core::CompletionSource<Result<>> source;
  source.CancelWith(token);
  const core::Task<Result<>> outcome = source.GetTask();
  Attempt().Then([source = std::move(source)](const core::Task<Result<>>& attempt) {
    if (!attempt.IsCancelled()) source.Complete(attempt.Get());
  });
  // Waits for the end without taking the result, so that a cancelled wait can be turned into an
  // error below.
  co_await outcome.Ended();
  if (outcome.IsCancelled()) co_return Result<>::Error(Canceled());
  co_return outcome.Get();
}

// Returns false both when authentication fails and when the token is cancelled. The two handlers
// share one source, and their connections are locals, kept until the wait is over.
core::Task<bool> MetagameConnection::Authenticate(core::CancelToken token) {
  PlatformAccountManager& accounts = *_services.Accounts;
  if (accounts.IsAuthenticated()) co_return true;
  core::CompletionSource<bool> source;
  source.CancelWith(token);
  const core::Task<bool> outcome = source.GetTask();
  const core::Connection success = accounts.OnAuthenticated.Add([source] { source.Complete(true); });
  const core::Connection failure = accounts.OnFailedToAuthenticate.Add(
      [source = std::move(source)](const PlatformAccountError&) { source.Complete(false); });
  // Comes after the handlers are added, so an answer raised during the call isn't missed. In any
  // other status this only waits for one of the two events.
  if (accounts.AuthenticationStatus() == AuthenticationStatus::Unauthenticated)
    accounts.CreateOrAuthenticate();
  co_await outcome.Ended();
  co_return !outcome.IsCancelled() && outcome.Get();
}

// Calls during an attempt share its outcome, and so do calls during a reconnection.
core::Task<Result<>> MetagameConnection::Attempt() {
  if (_attempt) return _attempt->GetTask();
  // The attempt is stored before the client connects, so that an event raised during the call
  // finds it. The task is taken now because EndAttempt empties _attempt.
  const core::Task<Result<>> outcome = _attempt.emplace().GetTask();
  // A client that is already connecting, as in a reconnection, isn't told to connect again; its
  // next event ends this attempt.
  if (!_client->IsConnecting()) try {
      _client->Connect(_services.Accounts->Account());
    } catch (const core::Error& error) {  // the port is invalid
      // No function to tell is passed, so the caller gets the error but OnFailedToConnect isn't
      // raised.
      EndAttempt(Result<>::Error(MetagameConnectionError(kNoCode, error.what())));
    }
  return outcome;
}

// Copies what it needs first, as a listener may begin the next attempt or destroy this object.
void MetagameConnection::EndAttempt(const Result<>& outcome, const std::function<void()>& tell) {
  const auto attempt = std::exchange(_attempt, std::nullopt);
  const auto client = _client;
  const auto lanes = _lanes;
  // Listeners run before the lanes resume and before the callers of Connect go on. From here on
  // only local copies are used.
  if (_isListening && tell) tell();
  // Asks the client again instead of trusting the outcome, as a listener may have disconnected in
  // the meantime.
  if (client->IsConnected()) lanes->ResumeRequests();
  if (attempt) attempt->Complete(outcome);
}

// A forced disconnect ends the attempt through the client's OnDisconnected. The plain one raises
// no event, so it has to end the attempt itself.
void MetagameConnection::Disconnect(bool isForceful) {
  if (_disconnections) _disconnections->Add(1);
  if (isForceful) return _client->ForceDisconnect();
  _client->Disconnect();
  EndAttempt(Result<>::Error(Canceled()));
}

bool MetagameConnection::IsConnected() const { return _client->IsConnected(); }

// ---- Requests ----

template <class Answer>
static std::pair<net::SuccessCallback, net::FailureCallback> CallbacksOf(const Answer& answer) {
  return {[answer](const json::Value& reply) { answer(reply, nullptr); },
          [answer](const net::MetagameClientErrorResponse& error) {
            // Lives only during the call, so an answer mustn't keep the pointer.
            const MetagameServerError told(error);
            answer({}, &told);
          }};
}

// Passes no error strategy, so Handle isn't asked when such a request fails.
void MetagameConnection::Send(const std::string& route, const json::Value& parameters, Answer answer) {
  const auto [success, failure] = CallbacksOf(answer);
  _lanes->RequestOffQueue(route, parameters, success, failure);
}

QueuedRequestMetadata MetagameConnection::Queue(const std::string& route,
                                                std::function<json::Value()> parameters,
                                                QueuedRequestOptions options, Answer answer) {
  // Shared because the error strategy needs the identifier, which is known only once the lanes
  // have taken the request. Until then it is 0.
  const auto metadata = std::make_shared<QueuedRequestMetadata>(0, route, options);
  // Both callbacks hold this token. When the lanes let go of them, the weak pointer in _queued
  // expires, which marks the request as over without any bookkeeping when it ends.
  const auto waits = std::make_shared<char>();
  const auto [success, failure] =
      CallbacksOf([answer = std::move(answer), waits](
                      const json::Value& reply, const MetagameServerError* error) { answer(reply, error); });
  const net::MetagameClientQueueRequestOptions how{
      .CustomErrorHandlingStrategy = [this, metadata](const auto& error) { return Handle(*metadata, error); },
      .MakeParameters = std::move(parameters)};
  const core::Ref<MetagameConnection> self = this;
  metadata->Identifier = _lanes->Request(route, how, json::Object(), success, failure);
  if (!self) return *metadata;  // a listener has destroyed this object
  // Sweeps out requests that are over, so the map doesn't grow with every request ever queued.
  std::erase_if(_queued, [](const auto& request) { return request.second.Waits.expired(); });
  // The name is for the log: route "shop.open" with identifier 7 becomes "shop.open (#7)".
  _queued[metadata->Identifier] = {route + " (#" + std::to_string(metadata->Identifier) + ")", waits};
  return *metadata;
}

// True for any error with a message, and for any code that doesn't end in three digits below 400.
static bool IsCritical(const net::MetagameClientErrorResponse& error) {
  constexpr size_t length = 3;
  const std::string_view code = error.Code;
  // The length is tested first, as the subtraction below would wrap for a shorter code.
  if (code.size() < length || !error.Msg.empty()) return true;
  const std::string_view number = code.substr(code.size() - length);
  // The first digit decides: "X302" without a message gives "302" and isn't critical, "X404" gives
  // "404" and is.
  return number.find_first_not_of("0123456789") != number.npos || number[0] >= '4';
}

Strategy MetagameConnection::Handle(const QueuedRequestMetadata& request,
                                    const net::MetagameClientErrorResponse& error) {
  // Works on a copy, as the handler may replace itself or destroy this object; no member is
  // touched after the call.
  if (const auto handler = QueueServerErrorHandler) {
    handler(request, MetagameServerError(error));
    return Strategy::None;
  }
  if (!request.Options.ShouldHandleError) return Strategy::None;
  // An uncritical error leaves the other requests in the queue, but Abort is returned all the
  // same.
  if (IsCritical(error)) _lanes->ClearQueue();
  return Strategy::Abort;
}

void MetagameConnection::CancelQueuedRequest(int32_t identifier) {
  // Taking the entry out means that a second call with the same identifier ends in the warning.
  // The extracted node still owns the name for the log.
  const auto request = _queued.extract(identifier);
  if (!request || request.mapped().Waits.expired())
    return _services.Logger->LogWarning(
        "Attempted to cancel request with identifier '{0}' but it wasn't found.", {identifier});
  _services.Logger->LogDebug("Canceled queued request: {0}.", {request.mapped().Name});
  _lanes->CancelRequest(identifier);
}

// Doesn't depend on _isListening, so pushes still arrive after ClearAllSubscriptions.
void MetagameConnection::Listen(const std::string& route, std::function<void(const json::Value&)> callback) {
  _client->Subscribe(route, std::move(callback));
}

void MetagameConnection::ClearRouteSubscriptions(const std::string& route) { _client->Unsubscribe(route); }

}  // namespace platform
