#pragma once

#include "engine/core/fields.h"
#include "net/metagame/request_lanes.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/api/result.h"
#include "platform/api/service_options.h"

namespace platform {

class DeviceRecord;
class Identification;
class MetagameClient;
class PlatformAccountManager;

class MetagameConnectionError final : public core::Error {
 public:
  MetagameConnectionError(std::string code, const std::string& message)
      : Error(message), Code(std::move(code)) {}
  std::string ToString() const { return "MetagameConnectionError: Code=" + Code + ", Exception=" + what(); }

  std::string Code;
};

// Why the server has refused a request, in its own words.
class MetagameServerError final : public core::Error {
 public:
  explicit MetagameServerError(const net::MetagameClientErrorResponse& error)
      : Error(error.Msg), Code(error.Code), Metadata(error.Data) {}
  std::string ToString() const {
    return "MetagameServerError: Code=" + Code + ", Metadata={" + json::Write(Metadata) +
           "}, Exception=" + what();
  }

  std::string Code;
  json::Value Metadata;  // an object, or null

  bool operator==(const MetagameServerError& other) const;  // ignores the order of the metadata's members
};

struct QueuedRequestMetadata {
  int32_t Identifier = 0;
  std::string Route;
  QueuedRequestOptions Options;
};

// A game's connection to its metagame server, in the name of the player's account:
//
//   const auto connected = co_await metagame->Connect();
//   const auto opening = metagame->Request<Prize>("shop.open", Bag{id});
//   const auto prize = co_await opening;                                              // prize.Value()
//   auto [metadata, reply] = metagame->QueueRequest<Prize>("shop.open", [=] { return Bag{id}; });
//   metagame->Subscribe<Gift>("shop.gift", [](const Gift& gift) { ... });
//
// Queued requests are sent one at a time, in order, others at once. Without a connection, both wait for one.
// Members of records are sent in snake case. When a queued request fails, the server's state is in doubt: the
// queue is emptied, which cancels the requests in it, and the connection ends. The request's options can
// prevent that, and so does a QueueServerErrorHandler, which gets the error instead. Main thread.
class MetagameConnection final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<PlatformAccountManager> Accounts;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<const DeviceRecord> DeviceInfo;
    std::shared_ptr<IPlatformLogger> Logger;
  };
  MetagameConnection(MetagameConnectionOptions options, Services services, IPlatformTelemetry& telemetry);
  ~MetagameConnection() override;

  core::Event<> OnConnected, OnReconnected, OnKicked;
  core::Event<const MetagameConnectionError*> OnDisconnected;  // null if it was closed on purpose
  core::Event<const MetagameConnectionError&> OnFailedToConnect;
  // Raised for each request when it is sent, and when it is repeated.
  core::Event<const std::string& /*route*/, const json::Value& /*parameters*/> OnRequest;
  MetagameConnectionOptions::ErrorHandler QueueServerErrorHandler;

  // Authenticates the player first, if necessary.
  core::Task<Result<>> Connect(core::CancelToken token = {});
  void Disconnect(bool isForceful = false);  // raises OnDisconnected only if forceful
  bool IsConnected() const;
  void Dispose();  // ends everything for good, without events; waiting tasks are cancelled

  template <class T = json::Value, class P = json::Value>
  core::Task<Result<T>> Request(const std::string& route, const P& parameters = json::Object()) {
    core::CompletionSource<Result<T>> source;
    auto reply = source.GetTask();
    Send(route, json::From(parameters, kSnakeCase), Completing<T>(std::move(source)));
    return reply;
  }

  // The parameters are made when the request is sent.
  template <class T = json::Value, std::invocable F>
  std::pair<QueuedRequestMetadata, core::Task<Result<T>>> QueueRequest(const std::string& route, F parameters,
                                                                       QueuedRequestOptions options = {}) {
    core::CompletionSource<Result<T>> source;
    auto reply = source.GetTask();
    auto make = [parameters = std::move(parameters)]() mutable {
      return json::From(parameters(), kSnakeCase);
    };
    return {Queue(route, std::move(make), options, Completing<T>(std::move(source))), std::move(reply)};
  }
  void CancelQueuedRequest(int32_t identifier);  // its task ends as cancelled

  template <class T>
  void Subscribe(const std::string& route, std::function<void(const T&)> callback) {
    Listen(route, [route, callback = std::move(callback)](const json::Value& push) {
      callback(json::Read<T>(push, kSnakeCase, route));
    });
  }
  void ClearRouteSubscriptions(const std::string& route);
  // Silences OnConnected and the connection's other events until the next Connect. Route subscriptions stay.
  void ClearAllSubscriptions() { _isListening = false; }

 private:
  static constexpr json::Options kSnakeCase{.ignoreCase = true, .naming = json::Naming::Snake};
  using Answer = std::function<void(const json::Value& reply, const MetagameServerError* error)>;

  template <class T>
  static Answer Completing(core::CompletionSource<Result<T>> source) {
    return [source = std::move(source)](const json::Value& reply, const MetagameServerError* error) {
      if (error) return void(source.Complete(Result<T>::Error(*error)));
      try {
        source.Complete(json::Read<T>(reply, kSnakeCase, "the reply"));
      } catch (const core::Error& unreadable) {
        source.Complete(Result<T>::Error(unreadable));
      }
    };
  }

  void Send(const std::string& route, const json::Value& parameters, Answer answer);
  QueuedRequestMetadata Queue(const std::string& route, std::function<json::Value()> parameters,
                              QueuedRequestOptions options, Answer answer);
  void Listen(const std::string& route, std::function<void(const json::Value&)> callback);
  net::MetagameErrorHandlingStrategy Handle(const QueuedRequestMetadata& request,
                                            const net::MetagameClientErrorResponse& error);

  core::Task<bool> Authenticate(core::CancelToken token);
  core::Task<Result<>> Attempt();
  void EndAttempt(const Result<>& outcome, const std::function<void()>& tell = nullptr);
  void FollowClient();
  void FollowRequests();

  const MetagameConnectionOptions _options;
  const Services _services;
  const std::shared_ptr<MetagameClient> _client;
  const std::shared_ptr<net::RequestLanes> _lanes;
  std::shared_ptr<ICounter> _disconnections;  // null without metrics
  std::optional<core::CompletionSource<Result<>>> _attempt;
  bool _isListening = true, _isDisposed = false;
  struct QueuedRequest {
    std::string Name;
    std::weak_ptr<void> Waits;  // alive as long as somebody may get the answer
  };
  std::map<int32_t, QueuedRequest> _queued;
  std::vector<core::Connection> _events;
};

}  // namespace platform
