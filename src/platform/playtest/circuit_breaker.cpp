#include "platform/playtest/circuit_breaker.h"

#include "engine/core/delay.h"

namespace platform {

core::Task<> CircuitBreaker::WaitIfOpen(core::CancelToken token) {
  if (_state == State::Closed) co_return;
  const bool isExhausted = _resets >= MaxResets;
  const int32_t wait = isExhausted ? MaxCooldownMs : _cooldownMs;
  _logger->LogWarning("Circuit open — waiting {0}ms (reset {1}/{2}{3})",
                      {wait, _resets, MaxResets, isExhausted ? ", exhausted" : ""});
  co_await core::Delay(wait / 1000., token);
  if (_state == State::Open) _state = State::HalfOpen;  // another request may have closed it meanwhile
}

void CircuitBreaker::RecordSuccess() {
  _consecutiveFailures = 0;
  if (std::exchange(_state, State::Closed) == State::Closed) return;
  _resets = 0;
  _cooldownMs = InitialCooldownMs;
  _logger->LogDebug("Circuit breaker closed — fully recovered");
}

void CircuitBreaker::RecordFailure(const std::string& origin, const std::string& reason) {
  const bool wasProbe = _state == State::HalfOpen;
  if (++_consecutiveFailures < FailureThreshold && !wasProbe) return;
  if (wasProbe) _cooldownMs = std::min(_cooldownMs * CooldownMultiplier, MaxCooldownMs);
  _state = State::Open;
  _consecutiveFailures = 0;
  ++_resets;
  _logger->LogWarning("Circuit breaker opened by {0} (cooldown {1}ms, reset {2}/{3}, origin={4}, reason={5})",
                      {wasProbe ? "a failed probe" : "consecutive failures", _cooldownMs, _resets, MaxResets,
                       origin, reason});
  OnOpened(origin, reason);
}

}  // namespace platform
