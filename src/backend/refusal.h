#pragma once

#include "engine/core/json.h"
#include "foundation/network/tarrow_codes.h"

namespace backend {

// Thrown to refuse a request. The answer has the code, the reason, and a payload where clients show more.
class Refusal final : public core::Error {
 public:
  Refusal(std::string_view code, const std::string& reason, json::Value payload = {})
      : Error(reason), code(code), payload(std::move(payload)) {}
  std::string code;
  json::Value payload;
};

}  // namespace backend
