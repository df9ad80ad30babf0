#pragma once

#include "engine/core/event.h"
#include "net/mqtt/mqtt_packet.h"

namespace net {

class TlsContext;

enum class NetWorkState : int32_t { CLOSED, CONNECTING, CONNECTED, DISCONNECTED, TIMEOUT, ERROR };

class MqttNotConnectedException final : public core::Error {
 public:
  using Error::Error;
};

struct Subscription {
  std::string Topic;
  net::QoS QoS{};
};

struct PublishArrivedArgs {
  std::string Topic, Payload;
  bool Retained = false;
  net::QoS QoS{};
};

// A client of an MQTT broker, for one connection: to connect again, create another client. For the main
// thread, on which all callbacks run, too.
class IMqtt {
 public:
  core::Event<> Connected;        // the broker has accepted the login
  core::Event<> Disconnected;     // the connection is lost, or the broker hangs
  core::Event<int32_t> Answered;  // the number of a message that the broker has processed
  std::function<bool(const PublishArrivedArgs&)> PublishArrived;  // true: accepted, don't send it again

  virtual ~IMqtt() = default;
  // Gets exactly one state: CONNECTING once the broker has accepted the login, otherwise TIMEOUT or ERROR.
  // Without TLS the context is null.
  virtual void InitClient(const std::string& host, uint16_t port, std::shared_ptr<TlsContext> tls,
                          std::function<void(NetWorkState)> callback) = 0;
  virtual void Disconnect() = 0;  // also ends an attempt; no callback runs afterwards
  virtual bool IsConnected() const = 0;
  // These return the message's number, from 1, and throw a MqttNotConnectedException without a connection.
  virtual int32_t Publish(const std::string& topic, const std::string& payload, QoS qos, bool retained) = 0;
  virtual int32_t Subscribe(const std::vector<Subscription>& subscriptions) = 0;  // in one message
  int32_t Subscribe(const std::string& topic, QoS qos) { return Subscribe({{topic, qos}}); }
  virtual int32_t Unsubscribe(const std::string& topic) = 0;
};

struct MqttTimes {
  std::chrono::milliseconds connection{8000};
  std::chrono::milliseconds keepAlive{30000};  // between two pings, and for the broker to answer anything
  std::chrono::milliseconds resend{5000};      // what the broker hasn't acknowledged
};

struct MqttClientFactory {
  static std::shared_ptr<IMqtt> CreateClient(const std::string& clientId, const std::string& username,
                                             const std::string& password, const MqttTimes& times = {});
};

}  // namespace net
