/*
 * Lets Protocol Buffers messages travel as JSON bodies, and turns a failure in either direction
 * into core::Format.
 */
#pragma once

#include <google/protobuf/util/json_util.h>

#include "net/tarrow/typed_messages.h"

namespace net {

// The metagame's front end uses JSON for Protocol Buffers, too.
template <class T>
requires std::derived_from<T, google::protobuf::Message>
struct TarrowBody<T> {
  static std::string Encode(const T& message) {
    google::protobuf::util::JsonPrintOptions options;
    // Otherwise fields with default values, such as a count of 0, would be missing from the JSON.
    options.always_print_primitive_fields = true;
    std::string body;
    const auto written = google::protobuf::util::MessageToJsonString(message, &body, options);
    if (!written.ok()) throw core::Format(std::string(written.message()));
    return body;
  }
  static T Decode(const std::string& body) {
    google::protobuf::util::JsonParseOptions options;
    // A field that the front end adds later doesn't make the message unreadable.
    options.ignore_unknown_fields = true;
    T message;
    const auto read = google::protobuf::util::JsonStringToMessage(body, &message, options);
    if (!read.ok()) throw core::Format(std::string(read.message()));
    return message;
  }
};

}  // namespace net
