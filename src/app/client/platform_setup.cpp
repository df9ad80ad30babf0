/*
 * Sets up the platform in two sizes from one common beginning. Begin makes a builder with the
 * project, secrets, graphics, analytics and configuration; each public method adds its own options
 * and builds. The smaller platform is for age assurance and doesn't log in by itself. The full one
 * comes with a task that completes once authentication has reported a result.
 */
#include "app/client/platform_setup.h"

#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "platform/analytics/analytics_module.h"
#include "platform/orvane_platform_builder.h"

namespace app {

using namespace platform;

// On the developers' own machines every start exports, and soon.
static TelemetryOptions Telemetry() {
  if (core::Environment::At("telemetry").host.ends_with("localhost"))
    return {.FlushInterval = 1000, .SamplingRate = 1};
  return {.SamplingRate = 0.05};
}

PlatformSetup::PlatformSetup(std::shared_ptr<device::ISecretStore> secrets, GraphicsInfo graphics)
    : _secrets(std::move(secrets)),
      _graphics(std::move(graphics)),
      _analytics(core::Make<AnalyticsModule>()) {}

OrvanePlatformBuilder PlatformSetup::Begin() const {
  OrvanePlatformBuilder builder({.ProjectId = "courtfall"}, _secrets);
  builder.WithGraphics(_graphics)
      .WithAnalytics("com-orvaneworks-courtfall", {.CustomAnalytics = _analytics})
      .WithConfiguration({.DisableFetchOnInit = true, .ShippedScopes = core::Folders::Content() / "platform"})
      .WithAgeAssurance();
  return builder;
}

PlatformSetup::Platform PlatformSetup::InitializeAgeAssurancePlatform() const {
  return Begin().WithAccountManagerOptions({.DisableAutomaticAuthentication = true}).Build();
}

std::pair<PlatformSetup::Platform, core::Task<>> PlatformSetup::InitializePlatform() const {
  // The handler takes a copy of this source, since it can be called after this method has
  // returned. It ignores the result it is given, so the task tells that there is one, not which.
  const core::CompletionSource<> authenticated;
  OrvanePlatformBuilder builder = Begin();
  builder.WithSingular()
      .WithTelemetry(Telemetry())
      .WithUserReport()
      .WithNotificationCenter(
          {.UsePushNotifications = true,
           .ChannelData = {{.Id = "default", .Name = "General", .Description = "Game notifications"}}})
      .WithAuthenticationResultHandler([authenticated](auto&, auto&) { authenticated.Complete(); });
  return {builder.Build(), authenticated.GetTask()};
}

}  // namespace app
