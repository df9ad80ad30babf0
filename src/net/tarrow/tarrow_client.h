#pragma once

#include "engine/core/event.h"
#include "net/tarrow/tarrow_types.h"

namespace net {

class TlsContext;

// A connection to the metagame's front end: requests with answers, notifications, and pushes by route. Main
// thread only; callbacks run there, too. Timeouts are in seconds, -1 means 15.
class ITarrowClient {
 public:
  using Answer = std::function<void(const std::string&)>;
  using ErrorAnswer = std::function<void(const TarrowError&)>;

  virtual ~ITarrowClient() = default;
  core::Event<TarrowNetWorkState, const NetworkError*> NetWorkStateChangedEvent;  // null: no error

  virtual int32_t Quality() const = 0;  // the last round trip, in milliseconds
  virtual TarrowClientState State() const = 0;
  // `handshakeOpts` is a JSON object or empty. Throws core::InvalidOperation if there is a connection, or one
  // is being made.
  virtual void Connect(const std::string& host, int32_t port, const std::string& handshakeOpts) = 0;
  virtual void Disconnect() = 0;

  virtual void Request(const std::string& route, const std::string& msg, int32_t timeout, Answer action,
                       ErrorAnswer errorAction) = 0;
  // Sends a message that gets no answer. If it can't be sent in time, that is logged.
  virtual void Notify(const std::string& route, const std::string& msg, int32_t timeout = -1) = 0;

  virtual void OnRoute(const std::string& route, Answer action) = 0;  // adds a subscriber
  virtual void OffRoute(const std::string& route) = 0;                // removes all subscribers
  virtual void ClearAllCallbacks() = 0;                               // drops those of pending requests
};

class TarrowClient final : public ITarrowClient {
 public:
  // If `tls` is null, the connection isn't encrypted. `connectionTimeout` is in seconds.
  explicit TarrowClient(std::shared_ptr<TlsContext> tls = nullptr, int32_t connectionTimeout = 30);
  ~TarrowClient() override;  // pending requests fail with "TRW-LIB-INT"
  // Sets how much connections write to the log. By default, they write nothing.
  static void SetLogLevel(TarrowLogLevel level);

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
