#pragma once

#include "engine/core/cancel.h"
#include "engine/core/enumeration.h"
#include "engine/core/object.h"
#include "engine/core/task.h"
#include "foundation/network/tarrow_codes.h"
#include "foundation/tasks/request_canceler.h"
#include "net/metagame/i_metagame_client.h"

namespace net {

// What happens once a request has failed for good. Retry connects again and repeats it, Abort calls the abort
// callback, and Recover does one of the two, depending on the error. None does nothing, and StrictAbortOrNone
// only aborts after the server's own errors.
ENUM(MetagameErrorHandlingStrategy, int32_t, Retry, Abort, Recover, None, StrictAbortOrNone)
using MetagameCustomErrorHandlingStrategy =
    std::function<MetagameErrorHandlingStrategy(const MetagameClientErrorResponse&)>;

struct MetagameClientQueueRequestOptions {
  std::optional<int32_t> MaxRetries;                                   // default: none
  std::optional<int32_t> Timeout;                                      // default: the usual one
  std::optional<MetagameErrorHandlingStrategy> ErrorHandlingStrategy;  // default: Abort; None off the queue
  MetagameCustomErrorHandlingStrategy CustomErrorHandlingStrategy;     // if set, it decides instead
  // Makes the parameters whenever the request is sent, in place of those given. If it throws, the request
  // fails.
  std::function<JsonObject()> MakeParameters;
  core::CancelToken Cancel;        // calls CancelRequest when nobody wants the answer any more
  bool IsFailureRecorded = false;  // by crash reporting; only for awaited requests
};

struct MetagameClientQueueRequest {
  int32_t Identifier = 0;
  std::string Route;
  int32_t MaxRetries = 0;
  JsonObject Parameters;
  int32_t Timeout = -1;
  int32_t RemainingRetries = 0;
  MetagameErrorHandlingStrategy ErrorStrategy{};
  MetagameCustomErrorHandlingStrategy CustomErrorStrategy;
  std::function<JsonObject()> MakeParameters;
  net::SuccessCallback SuccessCallback;
  net::FailureCallback FailureCallback;
  bool IsIndependent = false, IsCancelled = false;
  core::CancelRegistration OnCancelled;
  std::weak_ptr<void> InFlight;  // alive as long as an answer may come
  int32_t Attempts = 0;

  std::string ToString() const { return Route + " (#" + std::to_string(Identifier) + ")"; }
  void Cancel();  // drops the callbacks; the request itself goes on
};

// The error with which awaited requests fail.
class MetagameClientResponseException final : public core::Error {
 public:
  MetagameClientResponseException(std::string route, MetagameClientErrorResponse response);
  const std::string& Code() const { return Response.Code; }

  std::string Route;
  MetagameClientErrorResponse Response;
};

// How feature clients send requests:
//
//   const json::Value payload = co_await queue->RequestAsync("metagame.titlesHandler.get");
//
// Requests are sent one at a time, in order; those "off queue" are sent at once, independent of the others.
// The forms with callbacks, which may be null, return the request's number.
class IMetagameClientQueue : public foundation::ICancelableClient {
 public:
  using Options = MetagameClientQueueRequestOptions;

  // Returns the answer's payload. Fails with a MetagameClientResponseException, which has been logged.
  core::Task<JsonObject> RequestAsync(const std::string& route, const JsonObject& parameters = json::Object(),
                                      const Options& options = {});
  core::Task<JsonObject> RequestOffQueueAsync(const std::string& route,
                                              const JsonObject& parameters = json::Object(),
                                              const Options& options = {});

  virtual int32_t Request(const std::string& route, const Options& options, const JsonObject& parameters,
                          SuccessCallback success, FailureCallback failure) = 0;
  virtual int32_t RequestOffQueue(const std::string& route, const Options& options,
                                  const JsonObject& parameters, SuccessCallback success,
                                  FailureCallback failure) = 0;

  int32_t Request(const std::string& route, const JsonObject& parameters, SuccessCallback success,
                  FailureCallback failure) {
    return Request(route, Options(), parameters, std::move(success), std::move(failure));
  }
  int32_t RequestOffQueue(const std::string& route, const JsonObject& parameters, SuccessCallback success,
                          FailureCallback failure) {
    return RequestOffQueue(route, Options(), parameters, std::move(success), std::move(failure));
  }
};

// Returns what `read` makes of the payload. If `read` throws, this fails like after an error on the server.
template <class Read>
core::Task<std::decay_t<std::invoke_result_t<Read, const JsonObject&>>> ReadAnswer(
    core::Task<JsonObject> request, Read read) {
  const JsonObject payload = co_await request;
  try {
    co_return read(payload);
  } catch (const core::Error& error) {
    throw MetagameClientResponseException(
        "Reading the answer", {std::string(foundation::TarrowCodes::Internal), error.what(), payload});
  }
}

// Two lanes of requests over one channel: a queue of those that depend on each other, and independent ones.
class RequestLanes : public IMetagameClientQueue, public core::Object {
 public:
  using RequestEvent = core::Event<const MetagameClientQueueRequest&>;
  using AbortCallback =
      std::function<void(const MetagameClientQueueRequest&, const MetagameClientErrorResponse&)>;

  RequestEvent OnRequestAdded, OnRequestExecuted, OnRequestSuccess;
  RequestEvent OnRequestDropped;  // cancelled, so the queue goes on without it
  core::Event<const MetagameClientQueueRequest&, const std::string&, const std::string&>
      OnRequestError;  // message, code

  explicit RequestLanes(std::shared_ptr<IRequestChannel> channel) : _channel(std::move(channel)) {}

  using IMetagameClientQueue::Request;
  using IMetagameClientQueue::RequestOffQueue;
  int32_t Request(const std::string& route, const Options& options, const JsonObject& parameters,
                  SuccessCallback success, FailureCallback failure) override;
  int32_t RequestOffQueue(const std::string& route, const Options& options, const JsonObject& parameters,
                          SuccessCallback success, FailureCallback failure) override;
  void CancelRequest(int32_t index) override;

  size_t GetQueueSize() const { return _queue.size(); }  // including the request in progress
  size_t GetIndependentSize() const { return _independentRequests.size(); }
  void SetAbortCallback(AbortCallback callback) { _abortCallback = std::move(callback); }
  bool IsPaused() const { return _isPaused; }
  void PauseRequests();
  void ResumeRequests();    // sends all requests that aren't under way
  void ClearQueue();        // tasks that wait for its requests are cancelled
  void ClearAllRequests();  // also the independent ones
  // From now on, the queue neither sends cancelled requests nor waits for their answers.
  void SkipCancelledRequests() { _skipsCancelled = true; }
  void Dispose();  // cancels all requests, also later ones

 private:
  using Pending = std::shared_ptr<MetagameClientQueueRequest>;
  using Strategy = MetagameErrorHandlingStrategy;

  Pending Build(const std::string& route, const Options& options, const JsonObject& parameters,
                SuccessCallback success, FailureCallback failure, Strategy usual);
  bool CanSend() const { return !_isPaused && _channel->IsConnected(); }
  void Execute(const Pending& request);
  void Succeed(const Pending& request, const JsonObject& payload);
  void Fail(const Pending& request, const MetagameClientErrorResponse& error);
  void Handle(const Pending& request, const MetagameClientErrorResponse& error);
  bool IsQueued(const Pending& request) const { return !_queue.empty() && _queue.front() == request; }
  void Advance();  // from the queue's first request to the next
  void SkipCancelled();

  std::shared_ptr<IRequestChannel> _channel;
  std::deque<Pending> _queue;  // the first is in progress
  std::map<int32_t, Pending> _independentRequests;
  int32_t _counter = 0;
  bool _isPaused = false, _isDisposed = false, _skipsCancelled = false;
  int32_t _pauseCount = 0;
  AbortCallback _abortCallback;
};

}  // namespace net
