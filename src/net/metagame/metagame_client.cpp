/*
 * Carries requests and pushes between callers and an ITarrowClient, and passes the link's events
 * to the current handler. Both Request overloads end in RequestInternal, which sends the text and
 * turns the answer into a call of success or failure. FrameworkLink does the retries and tells
 * first connections from later ones. After Dispose the link has no client, and requests,
 * subscriptions and late answers are dropped without a callback.
 */
#include "net/metagame/metagame_client.h"

#include "engine/core/ref.h"
#include "net/metagame/failure.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace net {

using platform::ObservabilityToolsWrapper;

namespace {

// A reply whose code isn't a success goes to `failure` as a whole, any other to `success`. A reply
// without a payload gives an empty object, while a payload that isn't an object, such as 5, gives
// null.
void Tell(const JsonObject& reply, const SuccessCallback& success, const FailureCallback& failure) {
  const std::string code = reply.Contains("code") ? reply["code"].Text() : "";
  if (!IsSuccess(code)) {
    if (failure) failure({code, reply["msg"].IsText() ? reply["msg"].Text() : "", reply});
  } else if (success) {
    const JsonObject* payload = reply.Find("payload");
    success(!payload ? json::Object() : payload->IsObject() ? *payload : JsonObject());
  }
}

// Puts the metadata under "payload", where MetagameClientErrorResponse::Payload looks for it, so
// these errors can be read like the server's. Without metadata the object stays empty.
JsonObject DataOf(const TarrowError& error) {
  JsonObject data = json::Object();
  if (!error.Metadata) return data;
  JsonObject payload = json::Object();
  for (const auto& [key, value] : *error.Metadata) payload.Set(key, value);
  data.Set("payload", payload);
  return data;
}

}  // namespace

MetagameClient::MetagameClient(std::string host, int32_t port, std::shared_ptr<ITarrowClient> client,
                               std::shared_ptr<const foundation::IJsonProcessor> jsonProcessor,
                               int32_t connectionRetries)
    : _link(core::Make<FrameworkLink>(std::move(host), port, std::move(client), connectionRetries)),
      _jsonProcessor(std::move(jsonProcessor)) {
  // Copies the handler each time, because it may be replaced during the call.
  const auto tell = [this](auto call) {
    if (const auto handler = _handler) call(*handler);
  };
  _events.push_back(_link->Connected.Add([=, this] { tell([this](auto& h) { h.OnConnected(*this); }); }));
  _events.push_back(_link->Reconnected.Add([=, this] { tell([this](auto& h) { h.OnReconnected(*this); }); }));
  _events.push_back(_link->Kicked.Add([=, this] { tell([this](auto& h) { h.OnKicked(*this); }); }));
  _events.push_back(_link->FailedToConnect.Add(
      [=, this](const NetworkError* error) { tell([&](auto& h) { h.OnFailedToConnect(*this, error); }); }));
  _events.push_back(_link->Disconnected.Add(
      [=, this](const NetworkError* error) { tell([&](auto& h) { h.OnDisconnected(*this, error); }); }));
}

void MetagameClient::Connect() {
  ObservabilityToolsWrapper::Log("MetagameClient::Connect");
  _link->Connect();
}

void MetagameClient::Reconnect() {
  ObservabilityToolsWrapper::Log("MetagameClient::Reconnect");
  _link->Reconnect();
}

// Goes past the link, which stays in its mode, so the loss can still be reported to the handler.
// Disconnect, by contrast, silences the link first.
void MetagameClient::ForceDisconnect() {
  ObservabilityToolsWrapper::Log("MetagameClient::ForceDisconnect");
  if (_link->Client()) _link->Client()->Disconnect();
}

bool MetagameClient::TryDisconnect() {
  ObservabilityToolsWrapper::Log("MetagameClient::TryDisconnect");
  // Read first, because disconnecting changes the state.
  const bool wasConnected = IsConnected();
  if (wasConnected) ForceDisconnect();
  return wasConnected;
}

void MetagameClient::Dispose() {
  ObservabilityToolsWrapper::Log("MetagameClient::Dispose");
  // Replaced first, so that nothing raised while the link is disposed reaches the old handler.
  _handler = std::make_shared<NullMetagameClientHandler>();
  _link->Dispose();
}

// A reply with a success code is enough; its payload is ignored. The request has a timeout of 2
// seconds instead of the usual one.
void MetagameClient::HealthCheck(std::function<void()> success, FailureCallback failure) {
  const auto onSuccess = [success = std::move(success)](const JsonObject&) {
    if (success) success();
  };
  Request("connector.healthCheckHandler.healthCheck", json::Object(), 2, onSuccess, std::move(failure));
}

void MetagameClient::Subscribe(const std::string& route, SuccessCallback callback) {
  if (!_link->Client()) return;
  // The callback holds the JSON processor itself, so it needs nothing from this object when a push
  // arrives.
  _link->Client()->OnRoute(
      route, [processor = _jsonProcessor, callback = std::move(callback)](const std::string& text) {
        callback(processor->DeserializeObject(text));
      });
}

void MetagameClient::Unsubscribe(const std::string& route) {
  if (_link->Client()) _link->Client()->OffRoute(route);
}

void MetagameClient::Request(const std::string& route, const JsonObject& parameters, int32_t timeout,
                             SuccessCallback success, FailureCallback failure) {
  RequestInternal(route, parameters, timeout, std::move(success), std::move(failure),
                  std::make_shared<foundation::NullStartupLoadingTimeAnalytics>());
}

void MetagameClient::Request(const std::string& route, const JsonObject& parameters, SuccessCallback success,
                             FailureCallback failure, Timing timing) {
  RequestInternal(route, parameters, -1, std::move(success), std::move(failure), std::move(timing));
}

void MetagameClient::RequestInternal(const std::string& route, const JsonObject& parameters, int32_t timeout,
                                     SuccessCallback success, FailureCallback failure, Timing timing) {
  const std::string className = "MetagameClient", memberName = "RequestInternal_" + route;
  timing->RegisterMethodStart(className, memberName);
  const auto end = [timing, className, memberName] { timing->RegisterMethodEnd(className, memberName); };
  // After Dispose neither callback is called; only the timing is closed.
  if (!_link->Client()) return end();

  // Calls the caller back, unless this client is gone by then.
  const auto guarded = [link = core::Ref<FrameworkLink>(_link), route, end](const auto& tell) {
    if (!link || !link->Client()) return end();
    try {
      tell();
    } catch (const std::exception& error) {
      // Parsing errors and those from the caller's callbacks get the route added, are recorded and
      // then go on to whoever delivered the answer. The failure callback isn't called for them.
      const FailedClientRequestException failed(route, error);
      ObservabilityToolsWrapper::RecordException(failed);
      end();
      throw failed;
    }
  };
  const auto onAnswer = [=, processor = _jsonProcessor](const std::string& text) {
    guarded([&] {
      const JsonObject reply = processor->DeserializeObject(text);
      // Comes after parsing and before the callbacks, so the caller's own work isn't timed.
      end();
      Tell(reply, success, failure);
    });
  };
  const auto onError = [=](const TarrowError& error) {
    guarded([&] {
      end();
      if (failure) failure({error.Code, error.Msg, DataOf(error)});
    });
  };
  // Null parameters become an empty text, whereas an empty object is written as JSON.
  _link->Client()->Request(route, parameters.IsNull() ? "" : json::Write(parameters), timeout, onAnswer,
                           onError);
}

}  // namespace net
