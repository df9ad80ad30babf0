#pragma once

#include "engine/core/event.h"
#include "net/tarrow/tarrow_types.h"

namespace net {

class TlsContext;

// A connection to the metagame's front end: requests with answers, notifications, and pushes by route. For
// the main thread, which also gets all callbacks. Time-outs are seconds, -1 means 15.
class ITarrowClient {
 public:
  using Answer = std::function<void(const std::string&)>;
  using ErrorAnswer = std::function<void(const TarrowError&)>;

  virtual ~ITarrowClient() = default;
  core::Event<TarrowNetWorkState, const NetworkError*> NetWorkStateChangedEvent;  // null: no error

  virtual int32_t Quality() const = 0;  // the last round trip, in milliseconds
  virtual TarrowClientState State() const = 0;
  // The options are a JSON object, or nothing. Throws core::InvalidOperation when a connection stands or is
  // being made.
  virtual void Connect(const std::string& host, int32_t port, const std::string& handshakeOpts) = 0;
  virtual void Disconnect() = 0;

  virtual void Request(const std::string& route, const std::string& msg, int32_t timeout, Answer action,
                       ErrorAnswer errorAction) = 0;
  // Nobody answers. One that can't be sent in time stands in the log.
  virtual void Notify(const std::string& route, const std::string& msg, int32_t timeout = -1) = 0;

  virtual void OnRoute(const std::string& route, Answer action) = 0;  // one more subscriber
  virtual void OffRoute(const std::string& route) = 0;                // without any of them
  virtual void ClearAllCallbacks() = 0;                               // of requests
};

class TarrowClient final : public ITarrowClient {
 public:
  // With a context, the connection is secure. The timeout is for making connections.
  explicit TarrowClient(std::shared_ptr<TlsContext> tls = nullptr, int32_t connectionTimeout = 30);
  ~TarrowClient() override;  // pending requests fail with "TRW-LIB-INT"
  static void SetLogLevel(
      TarrowLogLevel level);  // of what connections log themselves; at first they log nothing

  int32_t Quality() const override;
  TarrowClientState State() const override;
  void Connect(const std::string& host, int32_t port, const std::string& handshakeOpts) override;
  void Disconnect() override;
  void Request(const std::string& route, const std::string& msg, int32_t timeout, Answer action,
               ErrorAnswer errorAction) override;
  void Notify(const std::string& route, const std::string& msg, int32_t timeout = -1) override;
  void OnRoute(const std::string& route, Answer action) override;
  void OffRoute(const std::string& route) override;
  void ClearAllCallbacks() override;

 private:
  struct Shared;
  std::shared_ptr<Shared> _shared;
};

}  // namespace net
