/*
 * Delays requests on their way out and answers on their way back, by half of the simulated round
 * trip each way. Both directions use Delay with a last timestamp of their own; success and failure
 * answers share the one for arrivals.
 */
#include "net/metagame/metagame_client_throttle.h"

#include "engine/core/ref.h"
#include "engine/core/time.h"
#include "foundation/values/generators.h"

namespace net {

void MetagameClientThrottle::Request(const std::string& route, const JsonObject& parameters, int32_t timeout,
                                     SuccessCallback success, FailureCallback failure) {
  const auto delayed = [self = core::Ref<MetagameClientThrottle>(this)](auto callback) {
    return [self, callback](const auto& answer) {
      if (!self) return;
      self->Delay(self->_lastArrivalTimestamp, 0, [callback, answer] {
        if (callback) callback(answer);
      });
    };
  };
  Delay(_lastDepartureTimestamp, 0.02f,
        [client = _client, route, parameters, timeout, onSuccess = delayed(std::move(success)),
         onFailure = delayed(std::move(failure))] {
          client->Request(route, parameters, timeout, onSuccess, onFailure);
        });
}

void MetagameClientThrottle::Delay(double& lastTimestamp, float gap, std::function<void()> action) {
  const double now = core::Time::Now();
  const double wait = std::max(lastTimestamp - now, 0.0) + gap;
  // Half, because a round trip is delayed twice: 0.2 s of latency without variance gives 0.1 s
  // each way. If the previous departure is due in 0.15 s, the next one waits 0.17 s instead, so it
  // can't overtake.
  const double sample = (_latency + foundation::RandomGenerator().GenerateRandom() * _variance) * 0.5;
  const double delay = std::max(sample, wait);
  _runner.DispatchAsync(std::move(action), static_cast<float>(delay));
  lastTimestamp = now + delay;
}

}  // namespace net
