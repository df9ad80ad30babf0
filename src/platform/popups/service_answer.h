#pragma once

#include "engine/core/fields.h"
#include "engine/http/http_client.h"
#include "platform/popups/popup_service.h"

namespace platform {

// Reads the answer of a live operations service. Throws an ApiError if the request failed, or the answer
// can't be read.
template <class T>
T ReadServiceAnswer(const http::Response& response, std::string_view document) {
  const int32_t status = response.status;
  if (!response.HasAnswer()) throw ApiError(0, response.error);
  if (!response.IsSuccess())
    throw ApiError(status, "response status code: " + std::to_string(status) + ". Should retry");
  try {
    return json::Read<T>(json::Parse(response.body, document));
  } catch (const core::Error& error) {
    throw ApiError(status, "exception occurred when parsing and processing response data", error.what());
  }
}

}  // namespace platform
