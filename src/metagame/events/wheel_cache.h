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

// The player's prize wheels, which the live operations know.
class MetagameWheelCache final : public core::Object {
 public:
  using Wheel = std::shared_ptr<const liveops::WheelMetadata>;

  MetagameWheelCache(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
                     std::shared_ptr<const foundation::IClock> clock)
      : _configuration(std::move(configuration)), _clock(std::move(clock)) {}

  const std::shared_ptr<liveops::IWheelModule>& WheelModule() const {
    return _wheelModule;
  }  // null: no wheels
  void SetWheelModule(std::shared_ptr<liveops::IWheelModule> module) { _wheelModule = std::move(module); }

  // Of the first group that the game may show. Null: there is none, or it doesn't have as many wedges as a wheel.
  Wheel GetFreeWheel() const { return Find(&liveops::GroupedWheelMetadata::FreeWheel); }
  Wheel GetPremiumWheel() const { return Find(&liveops::GroupedWheelMetadata::PremiumWheel); }

  bool IsFreeSpinAvailable() const { return CanSpin(GetFreeWheel()); }
  bool IsPremiumSpinAvailable() const { return CanSpin(GetPremiumWheel()); }  // it is paid
  int64_t GetRemainingTimeForNextSpinInSeconds() const;  // until there is another free one; 0: nobody knows

  bool IsWheelStateSynced() const { return _isWheelStateSynced; }  // before that nobody may spin
  void SetWheelDesync() { _isWheelStateSynced = false; }
  core::Task<> UpdateWheelsAsync(core::CancelToken token);  // never fails: the wheels stay as they were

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

// Failures are the caller's to tell: the game goes on.
class MetagameWheelClient final {
 public:
  MetagameWheelClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                      std::shared_ptr<const IRewardClaimer> rewards)
      : _queue(std::move(queue)), _rewards(std::move(rewards)) {}

  // What was drawn is the player's with the answer.
  core::Task<liveops::WheelSpinData> SpinWheel(std::string groupedWheelId, std::string wheelId,
                                               std::string wheelTicket, std::string traceId);
  core::Task<> DiscardFreeTicket(std::string wheelId, std::string wheelTicket, std::string traceId);
  core::Task<json::Value> GetPendingRewards();  // "rewards": what the player has won and not yet been given

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<const IRewardClaimer> _rewards;
};

}  // namespace metagame
