#pragma once

#include "engine/core/fields.h"
#include "engine/core/task.h"
#include "platform/api/result.h"

namespace google::protobuf {
class Message;
}

namespace platform {

ENUM(HTTPMethod, int32_t, Unknown, Get, Post, Patch, Put, Delete)

// Query parameters or headers, in order. A name may occur more than once.
using NameValues = std::vector<std::pair<std::string, std::string>>;

struct PlatformNetworkingOptions {
  int32_t RequestTimeoutInSeconds = 30;  // of one attempt
  int32_t ExponentialBackoffRetryIntervalInSeconds = 1;
  int32_t ExponentialBackoffMaxAttempts = 5;
  int32_t MaxRetryIntervalInSeconds = 0;  // 0: no cap
  bool NormalizeDefaultPort = false;      // leave :443 and :80 out of the address
  bool OverridePlatformHeaders = false;   // the request's headers win over the platform's
  bool EnablePlatformHeaders = false;     // send the platform's headers to other hosts, too
};

struct NetworkRequest {
  HTTPMethod Method = HTTPMethod::Unknown;
  std::string Url;
  std::optional<std::string> Body;  // as it is sent; JsonBody(record) makes one
  NameValues QueryParameters, Headers;
  std::optional<PlatformNetworkingOptions> Options;  // default: those of the service
};

template <class T>
std::string JsonBody(const T& record) {
  return json::Write(json::From(record));
}

enum class NetworkError : int32_t { InternalError = -1, Timeout = -2 };

struct NetworkResponseError {
  std::string Message;
};

struct NetworkResponse {
  std::string RawData;
  int32_t StatusCode = 0;                     // HTTP status; 0: no answer came; negative: a NetworkError
  std::optional<NetworkResponseError> Error;  // set if the request failed
  ExceptionPtr DeserializationException;      // set if the body can't be read as a T, whatever the status
};

template <class T>
struct PlatformNetworkResponse : NetworkResponse {
  T Data{};
};

// Reads JSON by the standard mapping of Protocol Buffers. Throws core::Format if it doesn't fit, or has
// unknown fields.
void ReadMessage(const std::string& body, google::protobuf::Message& message);

// Sends requests to the platform's web services, with the headers that these need, and repeats them if that
// may help. Thread-safe. Each callback runs on the main thread, exactly once, whatever happened.
//
//   const auto response = co_await networking->SendRequestAsync<Scopes>(request);
//   if (response.Error) ...
class IPlatformNetworking {
 public:
  virtual ~IPlatformNetworking() = default;

  // If T is std::string, it gets the body as it came. Any other T is read from JSON: a record, or a generated
  // Protocol Buffers message.
  template <class T>
  void SendRequest(NetworkRequest request,
                   std::function<void(const PlatformNetworkResponse<T>&)> callback = nullptr) {
    auto response = std::make_shared<PlatformNetworkResponse<T>>();
    Target target{response.get(), &typeid(T), [response] {
                    if constexpr (std::is_same_v<T, std::string>)
                      response->Data = response->RawData;
                    else if constexpr (std::derived_from<T, google::protobuf::Message>)
                      ReadMessage(response->RawData, response->Data);
                    else
                      response->Data = json::Read<T>(json::Parse(response->RawData));
                  }};
    Send(std::move(request), std::move(target), [response, callback = std::move(callback)] {
      if (callback) callback(*response);
    });
  }

  template <class T>
  core::Task<PlatformNetworkResponse<T>> SendRequestAsync(NetworkRequest request) {
    core::CompletionSource<PlatformNetworkResponse<T>> source;
    SendRequest<T>(std::move(request),
                   [source](const PlatformNetworkResponse<T>& response) { source.Complete(response); });
    return source.GetTask();
  }

 protected:
  // Where an answer goes. `read` turns its RawData into the caller's type, and throws when it can't.
  struct Target {
    NetworkResponse* response;
    const std::type_info* type;
    std::function<void()> read;
  };
  virtual void Send(NetworkRequest request, Target target, std::function<void()> done) = 0;
};

}  // namespace platform
