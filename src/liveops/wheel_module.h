#pragma once

#include "liveops/api/wheels.h"
#include "liveops/liveops_analytics.h"

namespace liveops {

// Gets a player's prize wheels from the live operations' service. The game's controller shows and spins them.
class WheelModule final : public IWheelModule, public std::enable_shared_from_this<WheelModule> {
 public:
  WheelModule(std::shared_ptr<ILiveopsWheelController> controller, std::string apiToken)
      : _controller(std::move(controller)), _apiToken(std::move(apiToken)) {}

  core::Task<bool> Initialize(const LiveopsOptions& options, core::CancelToken token) override;
  bool HasController() const override { return _controller != nullptr; }
  const Wheels& PassiveWheels() const override { return _passive; }
  core::Task<> GetWheels(core::CancelToken token) override;
  core::Task<> ShowPassiveWheel(std::string groupedWheelId) override;
  core::Task<WheelSpinData> Spin(std::string wheelId) override;
  core::Task<> PurchasePremiumTicket(std::string wheelId, core::CancelToken token) override;

 private:
  struct Showing;

  core::Task<bool> Show(std::shared_ptr<WheelMetadata> wheel);
  std::string TicketFor(const std::string& wheelId) const;  // throws a WheelSpinError if there is none
  void KeepVisible(const Wheels& newer);
  void Replace(const std::shared_ptr<GroupedWheelMetadata>& group);
  void Send(const std::string& event, platform::AnalyticsParameters parameters = {}) const;

  const std::shared_ptr<ILiveopsWheelController> _controller;
  const std::string _apiToken;
  LiveopsOptions _options;
  std::optional<AnalyticsWrapper> _analytics;
  Wheels _passive, _triggered;
  bool _hasWheels = false;  // true once the service has sent the wheels
  std::shared_ptr<GroupedWheelMetadata> _visibleGroup;
  std::shared_ptr<WheelMetadata> _visibleWheel;
};

}  // namespace liveops
