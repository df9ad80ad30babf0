#pragma once

#include "liveops/api/wheels.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace foundation {
class IClock;
}
namespace net {
class IMetagameClientQueue;
}

namespace metagame {

class IRewardClaimer;

// The player's prize wheels, which come from the live operations.
class MetagameWheelCache final : public core::Object {
 public:
  using Wheel = std::shared_ptr<const liveops::WheelMetadata>;

  MetagameWheelCache(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
                     std::shared_ptr<const foundation::IClock> clock)
      : _configuration(std::move(configuration)), _clock(std::move(clock)) {}

  // Null if there are no wheels.
  const std::shared_ptr<liveops::IWheelModule>& WheelModule() const { return _wheelModule; }
  void SetWheelModule(std::shared_ptr<liveops::IWheelModule> module) { _wheelModule = std::move(module); }

  // The wheels of the first group that the game may show. Null if there is none, or if its number of wedges
  // is wrong.
  Wheel GetFreeWheel() const { return Find(&liveops::GroupedWheelMetadata::FreeWheel); }
  Wheel GetPremiumWheel() const { return Find(&liveops::GroupedWheelMetadata::PremiumWheel); }

  bool IsFreeSpinAvailable() const { return CanSpin(GetFreeWheel()); }
  bool IsPremiumSpinAvailable() const { return CanSpin(GetPremiumWheel()); }  // the spin must be paid for
  int64_t GetRemainingTimeForNextSpinInSeconds() const;  // until the next free spin; 0 if unknown

  bool IsWheelStateSynced() const { return _isWheelStateSynced; }  // players can't spin before that
  void SetWheelDesync() { _isWheelStateSynced = false; }
  core::Task<> UpdateWheelsAsync(core::CancelToken token);  // never fails; the wheels may stay as they were

 private:
  Wheel Find(std::shared_ptr<liveops::WheelMetadata> liveops::GroupedWheelMetadata::*kind) const;
  bool CanSpin(const Wheel& wheel) const {
    return _isWheelStateSynced && wheel && wheel->HasTicketAvailable();
  }

  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  const std::shared_ptr<const foundation::IClock> _clock;
  std::shared_ptr<liveops::IWheelModule> _wheelModule;
  bool _isWheelStateSynced = false;
};

// Failures of these requests don't restart the game, so callers must tell the player about them.
class MetagameWheelClient final {
 public:
  MetagameWheelClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                      std::shared_ptr<const IRewardClaimer> rewards)
      : _queue(std::move(queue)), _rewards(std::move(rewards)) {}

  // Credits the prize as soon as the answer arrives.
  core::Task<liveops::WheelSpinData> SpinWheel(std::string groupedWheelId, std::string wheelId,
                                               std::string wheelTicket, std::string traceId);
  core::Task<> DiscardFreeTicket(std::string wheelId, std::string wheelTicket, std::string traceId);
  core::Task<json::Value> GetPendingRewards();  // "rewards": prizes won, but not received yet

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<const IRewardClaimer> _rewards;
};

}  // namespace metagame
