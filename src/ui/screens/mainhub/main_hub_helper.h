#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace foundation {
class IStartupLoadingTimeAnalytics;
}

namespace ui {

// Opens the hub once the characters that it shows first are loaded.
class MainHubHelper : public core::Object {
 public:
  using CreateHub = std::function<ViewController::Pointer(const Services&)>;
  MainHubHelper(const Services& services, std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> timing,
                CreateHub createHub)
      : _services(services), _timing(std::move(timing)), _createHub(std::move(createHub)) {}

  core::Task<> PresentMainHubAsync(core::CancelToken token);  // shows nothing if cancelled

 private:
  core::Task<> MainHubRequiredPreload();
  void PresentMainHub();
  void SetMainHubMusicState();

  const Services _services;
  const std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> _timing;
  const CreateHub _createHub;
};

}  // namespace ui
