#pragma once

#include "engine/core/error.h"
#include "foundation/network/tarrow_codes.h"

namespace backend {

// Thrown by whatever serves a request: the answer carries the code and the reason.
class Refusal final : public core::Error {
 public:
  Refusal(std::string_view code, const std::string& reason) : Error(reason), code(code) {}
  std::string code;
};

}  // namespace backend
