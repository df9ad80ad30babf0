#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "platform/api/i_platform_logger.h"

namespace platform {

// Spares a service that keeps failing: after three failures in a row there is a pause before each further
// attempt, first 30 seconds, then up to two minutes.
class CircuitBreaker final : public core::Object {
 public:
  explicit CircuitBreaker(std::shared_ptr<IPlatformLogger> logger) : _logger(std::move(logger)) {}

  core::Task<> WaitIfOpen(core::CancelToken token);  // ends when the next attempt may be made
  void RecordSuccess();
  void RecordFailure(const std::string& origin, const std::string& reason);

  core::Event<const std::string& /*origin*/, const std::string& /*reason*/> OnOpened;

 private:
  enum class State : uint8_t { Closed, Open, HalfOpen };  // half open: the next attempt decides

  static constexpr int32_t FailureThreshold = 3, CooldownMultiplier = 2, MaxResets = 3;
  static constexpr int32_t InitialCooldownMs = 30'000, MaxCooldownMs = 120'000;

  const std::shared_ptr<IPlatformLogger> _logger;
  State _state = State::Closed;
  int32_t _consecutiveFailures = 0, _resets = 0, _cooldownMs = InitialCooldownMs;
};

}  // namespace platform
