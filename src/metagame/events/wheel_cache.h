#pragma once

#include "liveops/api/wheels.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

// The player's prize wheels, which the live operations know.
class MetagameWheelCache final : public core::Object {
 public:
  explicit MetagameWheelCache(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
      : _configuration(std::move(configuration)) {}

  const std::shared_ptr<liveops::IWheelModule>& WheelModule() const {
    return _wheelModule;
  }  // null: no wheels
  void SetWheelModule(std::shared_ptr<liveops::IWheelModule> module) { _wheelModule = std::move(module); }

  bool IsWheelStateSynced() const { return _isWheelStateSynced; }  // before that nobody may spin
  core::Task<> UpdateWheelsAsync(core::CancelToken token);  // never fails: the wheels stay as they were

 private:
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  std::shared_ptr<liveops::IWheelModule> _wheelModule;
  bool _isWheelStateSynced = false;
};

}  // namespace metagame
