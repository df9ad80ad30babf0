#include "app/client/client_platform.h"

#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/render/device.h"
#include "foundation/modules/player_profile.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/orvane_platform.h"

namespace app {

static platform::GraphicsInfo Describe(const render::Device& device) {
  const render::Device::Card& card = device.GetCard();
  const auto [width, height] = device.WindowSize();
  platform::GraphicsInfo graphics{card.name, card.vendor, card.version};
  graphics.memorySize = card.memoryMegabytes;
  graphics.maxTextureSize = card.maxTextureSize;
  graphics.maxCubemapSize = card.maxCubemapSize;
  graphics.screenWidth = width;
  graphics.screenHeight = height;
  graphics.screenDpi = input::Input::Dpi();
  return graphics;
}

static void Report(const std::exception& error, const std::string& message) {
  platform::ObservabilityToolsWrapper::RecordException(error, {{"message", message}, {"handled", "true"}});
  logging::Error(error, "{message}", {message});
}

struct LoggedInPlayer final : platform::IPlayer {
  explicit LoggedInPlayer(std::string id) : id(std::move(id)) {}
  const std::string& PublicId() const override { return id; }
  const std::string id;
};

// Null when the disk has no place for them.
static std::shared_ptr<device::ISecretStore> Secrets() try {
  return device::Device::Local().secrets;
} catch (const std::exception& error) {
  Report(error, "Could not open the store of secrets");
  return nullptr;
}

ClientPlatform::ClientPlatform(const render::Device& device)
    : ClientPlatform(PlatformSetup(Secrets(), Describe(device))) {}

ClientPlatform::ClientPlatform(PlatformSetup setup) : _setup(std::move(setup)) {
  try {
    _current = _setup.InitializeAgeAssurancePlatform();
  } catch (const std::exception& error) {
    Report(error, "Could not initialize age-assurance platform SDK");
  }
}

ClientPlatform::~ClientPlatform() { End(); }

void ClientPlatform::End() {
  if (const auto platform = std::exchange(_current, nullptr)) platform->Dispose();
}

void ClientPlatform::OnLoggedIn(const std::string& publicId) {
  foundation::PlayerProfile::SetPlayerId(publicId);
  platform::ObservabilityToolsWrapper::SetPlayer(std::make_shared<LoggedInPlayer>(publicId));
  End();
  try {
    _current = _setup.InitializePlatform().first;
  } catch (const std::exception& error) {
    Report(error, "Could not initialize platform SDK");
  }
}

}  // namespace app
