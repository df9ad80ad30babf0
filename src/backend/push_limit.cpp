#include "backend/push_limit.h"

#include "backend/refusal.h"

namespace backend {

constexpr int64_t kPause = 1000, kMaxAtOnce = 100;

void PushLimit::Check(const std::string& playerId) const {
  const auto found = _paidOff.find(playerId);
  if (found != _paidOff.end() && found->second - _clock.SteadyInMilliseconds() > kMaxAtOnce * kPause)
    throw Refusal(foundation::TarrowCodes::TooManyRequests, "others hear too much from you");
}

void PushLimit::Count(const std::string& playerId) {
  const int64_t now = _clock.SteadyInMilliseconds();
  std::erase_if(_paidOff, [&](const auto& entry) { return entry.second <= now; });
  int64_t& paidOff = _paidOff.try_emplace(playerId, now).first->second;
  paidOff += kPause;
}

}  // namespace backend
