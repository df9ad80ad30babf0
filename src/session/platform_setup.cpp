/*
 * Configures and builds the platforms for the time before and after the login. Both start from
 * `Begin`, which sets what they have in common: secrets, graphics, analytics, configuration,
 * installation and age assurance. The early platform only switches automatic authentication off,
 * while the full one adds the player's account, storage, telemetry and notifications. The
 * constructor collects what `Begin` needs, so the device is read once and not for each platform.
 */
#include "session/platform_setup.h"

#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/render/device.h"
#include "platform/analytics/analytics_module.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/orvane_platform_builder.h"

namespace session {

using namespace platform;

// On developers' machines telemetry is exported for every start, and without delay.
static TelemetryOptions Telemetry() {
  if (core::Environment::IsHere("metagame")) return {.FlushInterval = 1000, .SamplingRate = 1};
  // A rate of 0.05 is about one in 20.
  return {.SamplingRate = 0.05};
}

// Copies the values, so the render device isn't needed after the constructor. The resolution in
// dots per inch comes from the input system, not from the card.
static GraphicsInfo Describe(const render::Device& device) {
  const render::Device::Card& card = device.GetCard();
  const auto [width, height] = device.WindowSize();
  GraphicsInfo graphics{card.name, card.vendor, card.version};
  graphics.memorySize = card.memoryMegabytes;
  graphics.maxTextureSize = card.maxTextureSize;
  graphics.maxCubemapSize = card.maxCubemapSize;
  graphics.screenWidth = width;
  graphics.screenHeight = height;
  graphics.screenDpi = input::Input::Dpi();
  return graphics;
}

// Returns null if the store can't be opened.
static std::shared_ptr<device::ISecretStore> Secrets() try {
  return device::Device::Local().secrets;
} catch (const std::exception& error) {
  // The exception ends here, so the constructor goes on and the builders receive a null store.
  ObservabilityToolsWrapper::RecordException(error);
  logging::Error(error, "Could not open the store of secrets");
  return nullptr;
}

PlatformSetup::PlatformSetup(const render::Device& device, Notifications notifications)
    : PlatformSetup(Secrets(), Describe(device), std::move(notifications)) {}

PlatformSetup::PlatformSetup(std::shared_ptr<device::ISecretStore> secrets, GraphicsInfo graphics,
                             Notifications notifications)
    : _secrets(std::move(secrets)),
      _graphics(std::move(graphics)),
      _notifications(std::move(notifications)),
      _analytics(core::Make<AnalyticsModule>()) {}

// Each call makes a new builder, but all of them share the same store and analytics module.
OrvanePlatformBuilder PlatformSetup::Begin() const {
  OrvanePlatformBuilder builder({.ProjectId = "courtfall"}, _secrets);
  // The installation's id and date come from the shared analytics module, so both platforms report
  // the same installation. A date that can't be parsed becomes a default DateTime instead of an
  // error.
  builder.WithGraphics(_graphics)
      .WithAnalytics("com-orvaneworks-courtfall", {.CustomAnalytics = _analytics})
      .WithConfiguration({.DisableFetchOnInit = true, .ShippedScopes = core::Folders::Content() / "platform"})
      .WithInstallation(_analytics->FirstInstallId(),
                        core::DateTime::Parse(_analytics->ActivationDate()).value_or(core::DateTime()))
      .WithAgeAssurance();
  return builder;
}

PlatformSetup::Platform PlatformSetup::InitializeAgeAssurancePlatform() const {
  // No player is given to this builder, so there is no account to authenticate with yet.
  return Begin().WithAccountManagerOptions({.DisableAutomaticAuthentication = true}).Build();
}

std::pair<PlatformSetup::Platform, core::Task<>> PlatformSetup::InitializePlatform(
    const std::string& publicId, const std::string& accessToken, AskForEmail askForEmail) const {
  // The handler below keeps a copy of this source, and completing that copy ends the returned
  // task. The handler ignores its arguments, which is why a failed authentication ends the task
  // too.
  const core::CompletionSource<> authenticated;
  OrvanePlatformBuilder builder = Begin();
  // The storage path contains the public id, so players who share a device don't share files: the
  // player "p1" gets "players/p1" in the data folder.
  builder.WithPlayer(publicId, accessToken)
      .WithCustomStoragePath(core::Folders::Data() / "players" / publicId)
      .WithAccountManagerOptions({.AskForEmail = std::move(askForEmail)})
      .WithSingular()
      .WithTelemetry(Telemetry())
      .WithUserReport()
      .WithNotificationCenter(
          {.UsePushNotifications = true,
           .ChannelData = {{.Id = "default", .Name = "General", .Description = "Game notifications"}}},
          _notifications)
      .WithAuthenticationResultHandler([authenticated](auto&, auto&) { authenticated.Complete(); });
  return {builder.Build(), authenticated.GetTask()};
}

}  // namespace session
