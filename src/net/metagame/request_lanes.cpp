/*
 * Sends requests over one channel, either one after another from a queue or independently of it,
 * and decides what follows a failure. Request and RequestOffQueue build a request and pass it to
 * Execute, whose callbacks lead to Succeed or Fail. Fail resends after a wait while retries
 * remain; then Handle applies the strategy. Requests wait in their lane for the answer, so that
 * ResumeRequests can send them again after a pause or a lost connection.
 */
#include "net/metagame/request_lanes.h"

#include "engine/core/delay.h"
#include "engine/core/ref.h"
#include "foundation/network/network_utils.h"
#include "foundation/security/unique_id.h"
#include "platform/modules/logger.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace net {

using platform::Logger;

static bool Has(const std::string& code, const char* number) {
  return code.find(number) != std::string::npos;
}

// Without retries and with strategy None, a failure that arrives later goes straight through
// Handle, which takes the request out of its lane without calling back or aborting.
void MetagameClientQueueRequest::Cancel() {
  SuccessCallback = nullptr;
  FailureCallback = nullptr;
  RemainingRetries = 0;
  ErrorStrategy = MetagameErrorHandlingStrategy::None;
  CustomErrorStrategy = nullptr;
  IsCancelled = true;
}

MetagameClientResponseException::MetagameClientResponseException(std::string route,
                                                                 MetagameClientErrorResponse response)
    : Error(route + " failed: " + response.Code + " " + response.Msg),
      Route(std::move(route)),
      Response(std::move(response)) {}

// The two callbacks of one awaited request.
struct Awaited {
  Awaited(std::string route, bool isFailureRecorded)
      : success([source = source](const JsonObject& payload) { source.Complete(payload); }),
        failure([source = source, route = std::move(route),
                 isFailureRecorded](const MetagameClientErrorResponse& error) {
          Logger::LogError("{route} failed: {code} {reason}, {data}",
                           {route, error.Code, error.Msg, json::Write(error.Data)});
          const MetagameClientResponseException exception(route, error);
          source.Fail(isFailureRecorded ? platform::WithObservability(exception) : exception);
        }) {}

  // Must stay the first member: the callbacks copy it while they are initialised, in declaration
  // order.
  core::CompletionSource<JsonObject> source;
  SuccessCallback success;
  FailureCallback failure;
};

// Once this returns, only the request's callbacks hold the source. If the request is dropped
// unanswered, as after Dispose, the task ends as cancelled instead of waiting forever.
core::Task<JsonObject> IMetagameClientQueue::RequestAsync(const std::string& route,
                                                          const JsonObject& parameters,
                                                          const Options& options) {
  const Awaited awaited(route, options.IsFailureRecorded);
  auto task = awaited.source.GetTask();
  Request(route, options, parameters, awaited.success, awaited.failure);
  return task;
}

core::Task<JsonObject> IMetagameClientQueue::RequestOffQueueAsync(const std::string& route,
                                                                  const JsonObject& parameters,
                                                                  const Options& options) {
  const Awaited awaited(route, options.IsFailureRecorded);
  auto task = awaited.source.GetTask();
  RequestOffQueue(route, options, parameters, awaited.success, awaited.failure);
  return task;
}

RequestLanes::Pending RequestLanes::Build(const std::string& route, const Options& options,
                                          const JsonObject& parameters, SuccessCallback success,
                                          FailureCallback failure, Strategy usual) {
  const auto request = std::make_shared<MetagameClientQueueRequest>();
  request->Identifier = ++_counter;
  request->Route = route;
  request->MaxRetries = request->RemainingRetries = options.MaxRetries.value_or(0);
  request->Parameters = parameters;
  // The back end recognises a repeated request by this id. Some requests already name one of their own.
  if (options.ErrorHandlingStrategy == Strategy::Recover && parameters.IsObject() &&
      !parameters.Contains("requestId"))
    request->Parameters.Set("requestId", foundation::UniqueId::Generate().ToString());
  request->Timeout = options.Timeout.value_or(-1);
  request->ErrorStrategy = options.ErrorHandlingStrategy.value_or(usual);
  request->CustomErrorStrategy = options.CustomErrorHandlingStrategy;
  request->MakeParameters = options.MakeParameters;
  request->SuccessCallback = std::move(success);
  request->FailureCallback = std::move(failure);
  // Captures the number, not the request, so that the registration doesn't keep its own owner
  // alive. The lanes may be gone when the token is cancelled, hence the check.
  request->OnCancelled =
      options.Cancel.Register([self = core::Ref<RequestLanes>(this), index = request->Identifier] {
        if (self) self->CancelRequest(index);
      });
  return request;
}

int32_t RequestLanes::Request(const std::string& route, const Options& options, const JsonObject& parameters,
                              SuccessCallback success, FailureCallback failure) {
  const Pending request =
      Build(route, options, parameters, std::move(success), std::move(failure), Strategy::Abort);
  // Such a request enters no lane and raises no event; it is dropped with its callbacks, though
  // its number is still returned.
  if (_isDisposed || options.Cancel.IsCancelled()) return request->Identifier;
  _queue.push_back(request);
  OnRequestAdded(*request);
  if (_queue.size() == 1 && CanSend()) Execute(request);
  return request->Identifier;
}

int32_t RequestLanes::RequestOffQueue(const std::string& route, const Options& options,
                                      const JsonObject& parameters, SuccessCallback success,
                                      FailureCallback failure) {
  const Pending request =
      Build(route, options, parameters, std::move(success), std::move(failure), Strategy::None);
  if (_isDisposed || options.Cancel.IsCancelled()) return request->Identifier;
  request->IsIndependent = true;
  _independentRequests[request->Identifier] = request;
  OnRequestAdded(*request);
  if (CanSend()) Execute(request);
  return request->Identifier;
}

void RequestLanes::Execute(const Pending& request) {
  // An answer may still come, so a second send is skipped. This lets ResumeRequests call Execute
  // for requests that are under way.
  if (!request->InFlight.expired()) return;
  if (request->MakeParameters) try {
      request->Parameters = request->MakeParameters();
    } catch (const std::exception& error) {  // a retry would throw again
      request->RemainingRetries = 0;
      request->ErrorStrategy = Strategy::None;
      request->CustomErrorStrategy = nullptr;
      return Fail(request, {"", error.what(), {}});
    }
  // Only the callbacks own `flight`, so `InFlight` expires with them, even if no readable answer comes.
  const auto flight = std::make_shared<char>();
  request->InFlight = flight;
  ++request->Attempts;
  const core::Ref<RequestLanes> self = this;
  OnRequestExecuted(*request);
  if (!self || _isDisposed) return;  // a listener has disposed of the lanes
  _channel->Request(
      request->Route, request->Parameters, request->Timeout,
      [self, request, flight](const JsonObject& payload) {
        request->InFlight.reset();
        if (self) self->Succeed(request, payload);
      },
      [self, request, flight](const MetagameClientErrorResponse& error) {
        // The running callback still owns `flight`, so the mark is cleared by hand. Otherwise a
        // resend from within it would be taken for a duplicate and skipped.
        request->InFlight.reset();
        if (self) self->Fail(request, error);
      });
}

void RequestLanes::Succeed(const Pending& request, const JsonObject& payload) {
  OnRequestSuccess(*request);
  _independentRequests.erase(request->Identifier);  // before the callback, which may resume the lanes
  // A request that was cleared or skipped in the meantime is no longer at the front, and its late
  // answer must not remove another one.
  if (IsQueued(request)) Advance();
  if (const auto success = request->SuccessCallback) success(payload);
}

void RequestLanes::Advance() {
  _queue.pop_front();
  SkipCancelled();
  // Execute takes a reference and may change the queue through its callbacks, so it gets a copy of
  // the pointer, not the deque's element.
  if (!_queue.empty() && CanSend()) Execute(Pending(_queue.front()));
}

void RequestLanes::SkipCancelled() {
  while (_skipsCancelled && !_queue.empty() && _queue.front()->IsCancelled) {
    const Pending dropped = _queue.front();
    _queue.pop_front();
    OnRequestDropped(*dropped);
  }
}

void RequestLanes::Fail(const Pending& request, const MetagameClientErrorResponse& error) {
  OnRequestError(*request, error.Msg, error.Code);
  if (request->RemainingRetries < 1) return Handle(request, error);

  // Counts from 1: with MaxRetries 3, the first failure finds 3 remaining and gives 1, the third
  // finds 1 and gives 3. The wait is in milliseconds, so 1500 becomes 1.5 seconds below.
  const int32_t attempt = request->MaxRetries - request->RemainingRetries + 1;
  const int32_t wait = foundation::NetworkUtils::CalculateRetryBackoffInMs(attempt, 1000, 5000);
  // The weak pointer lets a cleared request go at once instead of after the wait. A resend in the
  // meantime raises Attempts, say from 1 to 2, which tells this timer that it is outdated.
  core::Delay(wait / 1000.0)
      .Then(this, [this, waiting = std::weak_ptr(request), error, pauses = _pauseCount,
                   attempts = request->Attempts](const core::Task<>& pause) {
        if (pause.IsCancelled()) return;         // the program ends
        const Pending request = waiting.lock();  // null: the lanes were cleared
        // If the lanes were resumed in the meantime, the request has been sent already.
        if (!request || !CanSend() || pauses != _pauseCount || attempts != request->Attempts) return;
        if (request->IsCancelled) return Handle(request, error);
        --request->RemainingRetries;
        Execute(request);
      });
}

void RequestLanes::Handle(const Pending& request, const MetagameClientErrorResponse& error) {
  const auto custom = request->CustomErrorStrategy;  // it may cancel the request
  Strategy strategy = custom ? custom(error) : request->ErrorStrategy;
  // The request may not have arrived. It is sent again over the next connection, which resumes the lanes.
  constexpr int32_t mostConnections = 3;
  // With Attempts at 1 or 2, the request stays in its lane and its caller isn't told yet. At 3,
  // the error is resolved below like the others.
  if (strategy == Strategy::Recover && error.IsConnectionError() && request->Attempts < mostConnections) {
    if (_channel->IsConnected()) _channel->ForceDisconnect();
    return;
  }
  // Without a message, the code "500" leads to Abort and an empty code to Retry. With a message,
  // the code doesn't matter and the result is Abort.
  if (strategy == Strategy::Recover)
    strategy = !error.Msg.empty() || Has(error.Code, "500") || Has(error.Code, "400") ? Strategy::Abort
                                                                                      : Strategy::Retry;
  if (strategy == Strategy::StrictAbortOrNone)
    strategy = Has(error.Code, "500") ? Strategy::Abort : Strategy::None;

  // Copied before the abort callback, which may cancel the request and so null the field. The
  // caller is told all the same.
  const auto failure = request->FailureCallback;
  if (strategy == Strategy::Retry) {
    if (!request->IsIndependent && _queue.size() > 1) _queue.erase(_queue.begin(), _queue.end() - 1);
    _channel->ForceDisconnect();
  } else if (strategy != Strategy::None) {
    if (!request->IsIndependent)
      Logger::LogError(
          "<MetagameClientQueue> Invalid queued request {request} in context. Invoking abort callback.",
          {request->ToString()});
    if (const auto abort = _abortCallback) abort(*request, error);
    if (request->IsCancelled) strategy = Strategy::None;  // cancelled by the callback, so the game goes on
  }
  // After an abort that didn't cancel it, a queued request keeps its place at the front, so those
  // behind it wait until the lanes are resumed or cleared.
  if (strategy == Strategy::None) {
    _independentRequests.erase(request->Identifier);
    if (IsQueued(request)) Advance();
  }
  if (failure) failure(error);
}

// Requests under way go on, and their answers are handled. The count rises once per pause, so a
// retry timer can tell that one has begun since it started, even if it is over.
void RequestLanes::PauseRequests() {
  if (_isPaused) return;
  _isPaused = true;
  ++_pauseCount;
}

void RequestLanes::ResumeRequests() {
  _isPaused = false;
  SkipCancelled();
  const auto independent = _independentRequests;  // a copy, as answers may come at once
  const core::Ref<RequestLanes> self = this;
  // Unlike the other places that send, this doesn't check CanSend, so the channel should be
  // connected by now. Only the front goes out; Advance sends the rest.
  if (!_queue.empty()) Execute(Pending(_queue.front()));
  for (const auto& [index, request] : independent)
    if (self) Execute(request);
}

void RequestLanes::CancelRequest(int32_t index) {
  if (const auto request = _independentRequests.find(index); request != _independentRequests.end())
    return request->second->Cancel();
  const auto queued = std::ranges::find(_queue, index, &MetagameClientQueueRequest::Identifier);
  if (queued == _queue.end()) return;
  // Cancel destroys the callbacks, and waiting callers who learn of it may change the queue, so
  // the iterator isn't used after this.
  const Pending request = *queued;
  request->Cancel();
  if (!_skipsCancelled || !IsQueued(request)) return;
  SkipCancelled();
  if (!_queue.empty() && CanSend()) Execute(Pending(_queue.front()));
}

void RequestLanes::ClearQueue() { const auto forgotten = std::exchange(_queue, {}); }

// Empties the members first: waiting callers are told, and may send new requests.
void RequestLanes::ClearAllRequests() {
  const auto queue = std::exchange(_queue, {});
  const auto independent = std::exchange(_independentRequests, {});
}

void RequestLanes::Dispose() {
  // Set before clearing, so that callers who respond with new requests are turned away.
  _isDisposed = true;
  _abortCallback = nullptr;
  ClearAllRequests();
}

}  // namespace net
