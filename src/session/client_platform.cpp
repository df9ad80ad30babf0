#include "session/client_platform.h"

#include "engine/core/log.h"
#include "foundation/modules/player_profile.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/orvane_platform.h"

namespace session {

static void Report(const std::exception& error, const std::string& message) {
  platform::ObservabilityToolsWrapper::RecordException(error, {{"message", message}, {"handled", "true"}});
  logging::Error(error, "{message}", {message});
}

struct LoggedInPlayer final : platform::IPlayer {
  explicit LoggedInPlayer(std::string id) : id(std::move(id)) {}
  const std::string& PublicId() const override { return id; }
  const std::string id;
};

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

void ClientPlatform::IdentifyPlayer(const std::string& publicId) {
  foundation::PlayerProfile::SetPlayerId(publicId);
  platform::ObservabilityToolsWrapper::SetPlayer(std::make_shared<LoggedInPlayer>(publicId));
}

void ClientPlatform::OnLoggedIn(const std::string& publicId, const std::string& accessToken,
                                platform::AskForEmail askForEmail) {
  IdentifyPlayer(publicId);
  End();
  try {
    _current = _setup.InitializePlatform(publicId, accessToken, std::move(askForEmail)).first;
  } catch (const std::exception& error) {
    Report(error, "Could not initialize platform SDK");
  }
}

}  // namespace session
