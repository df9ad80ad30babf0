#pragma once

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "net/tarrow/tarrow_client.h"

namespace net {

// How a T is sent: records with FIELDS as JSON. protocol_messages.h does the same for Protocol Buffers.
template <class T>
struct TarrowBody {
  static std::string Encode(const T& value) { return json::Write(json::From(value)); }
  static T Decode(const std::string& body) {
    return json::Read<T>(json::Parse(body, "a message of the metagame"));
  }
};

// A request whose body and answer are records. An answer that can't be read is an error.
template <class Answer, class Message>
void Request(ITarrowClient& client, const std::string& route, const Message& message,
             std::function<void(const Answer&)> action, ITarrowClient::ErrorAnswer errorAction,
             int32_t timeout = -1) {
  const auto answered = [action = std::move(action), errorAction](const std::string& body) {
    std::optional<Answer> answer;
    try {
      answer = TarrowBody<Answer>::Decode(body);
    } catch (const core::Error& error) {
      if (errorAction) errorAction({"TRW-LIB-INT", error.what(), {}});
      return;
    }
    if (action) action(*answer);
  };
  client.Request(route, TarrowBody<Message>::Encode(message), timeout, answered, errorAction);
}

template <class Message>
void Notify(ITarrowClient& client, const std::string& route, const Message& message, int32_t timeout = -1) {
  client.Notify(route, TarrowBody<Message>::Encode(message), timeout);
}

// Adds a subscriber. Pushes that can't be read are logged and skipped.
template <class Message>
void OnRoute(ITarrowClient& client, const std::string& route, std::function<void(const Message&)> action) {
  client.OnRoute(route, [route, action = std::move(action)](const std::string& body) {
    std::optional<Message> message;
    try {
      message = TarrowBody<Message>::Decode(body);
    } catch (const core::Error& error) {
      logging::Error(error, "A push on {route} can't be read", {route});
      return;
    }
    action(*message);
  });
}

}  // namespace net
