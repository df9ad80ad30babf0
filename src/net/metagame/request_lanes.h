#pragma once

#include "engine/core/cancel.h"
#include "engine/core/enumeration.h"
#include "engine/core/object.h"
#include "engine/core/task.h"
#include "foundation/network/tarrow_codes.h"
#include "foundation/tasks/request_canceler.h"
#include "net/metagame/i_metagame_client.h"

namespace net {

// What happens once a request has failed for good: the connection is made anew and the request repeated, the
// game is told to abort, one of the two by the error, nothing, or an abort only for the server's own errors.
ENUM(MetagameErrorHandlingStrategy, int32_t, Retry, Abort, Recover, None, StrictAbortOrNone)
using MetagameCustomErrorHandlingStrategy =
    std::function<MetagameErrorHandlingStrategy(const MetagameClientErrorResponse&)>;

struct MetagameClientQueueRequestOptions {
  std::optional<int32_t> MaxRetries;                                   // none
  std::optional<int32_t> Timeout;                                      // the usual one
  std::optional<MetagameErrorHandlingStrategy> ErrorHandlingStrategy;  // Abort in the queue, else None
  MetagameCustomErrorHandlingStrategy CustomErrorHandlingStrategy;     // decides instead, when there is one
  // Makes the parameters whenever the request is sent, in place of those given. If it throws, the request fails.
  std::function<JsonObject()> MakeParameters;
  core::CancelToken Cancel;        // by then nobody wants the answer: CancelRequest does the rest
  bool IsFailureRecorded = false;  // by crash reporting, if the request is awaited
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
  core::CancelRegistration WhenUnwanted;
  std::weak_ptr<void> OnItsWay;  // as long as an answer may come
  int32_t Attempts = 0;

  std::string ToString() const { return Route + " (#" + std::to_string(Identifier) + ")"; }
  void Cancel();  // it still runs, but nobody hears of it
};

// How an awaited request fails, whoever sent it.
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
// Requests go one at a time, in this order; those "off queue" at once, beside everything else. The forms with
// callbacks, which may be null, return the request's number.
class IMetagameClientQueue : public foundation::ICancelableClient {
 public:
  using Options = MetagameClientQueueRequestOptions;

  // Ends with the answer's payload or fails with a MetagameClientResponseException, which is in the log then.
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

// Ends with what `read` makes of the payload. One that it can't read fails as the server's own errors do.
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
  RequestEvent OnRequestDropped;  // cancelled, and the queue goes on without it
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

  size_t GetQueueSize() const { return _queue.size(); }  // with the request in progress
  size_t GetIndependentSize() const { return _independentRequests.size(); }
  void SetAbortCallback(AbortCallback callback) { _abortCallback = std::move(callback); }
  bool IsPaused() const { return _isPaused; }
  void PauseRequests();
  void ResumeRequests();    // sends again what isn't on its way
  void ClearQueue();        // whoever waits there ends as cancelled
  void ClearAllRequests();  // also the independent ones
  // From now on the queue doesn't send what has been cancelled, nor wait for its answer.
  void SkipCancelledRequests() { _skipsCancelled = true; }
  void Dispose();  // forgets all requests, also those to come: they end as cancelled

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
