#include "platform/identity/identification_alternate_instrumentation.h"

namespace platform {

IdentificationAlternateInstrumentation::IdentificationAlternateInstrumentation(
    IPlatformTelemetry& telemetry, std::shared_ptr<const Identification> original,
    std::shared_ptr<const Identification> alternate)
    : _original(std::move(original)), _alternate(std::move(alternate)) {
  IPlatformMetrics* const metrics = telemetry.Metrics();
  if (!metrics) return;
  _comparisons = metrics->CreateCounter("identification.refactor_migration_comparison");
  _mismatchingFields = metrics->CreateCounter("identification.refactor_migration_mismatching_field");
}

void IdentificationAlternateInstrumentation::CheckFieldMismatch() const {
  if (!_comparisons) return;
  const Identification &a = *_original, &b = *_alternate;
  const std::pair<std::string, bool> fields[] = {
      {"Player", a.Player.IsEqualTo(b.Player)},
      {"DeviceId", a.DeviceId() == b.DeviceId()},
      {"AdId", a.AdId() == b.AdId()},
      {"BundleId", a.BundleId == b.BundleId},
      {"ProjectId", a.ProjectId == b.ProjectId},
      {"TenantId", a.TenantId() == b.TenantId()},
      {"Environment", a.Environment == b.Environment},
      {"PlatformVersion", a.PlatformVersion == b.PlatformVersion},
      {"GameVersion", a.GameVersion == b.GameVersion},
      {"GameBuildNumber", a.GameBuildNumber == b.GameBuildNumber},
      {"CurrentInstall", a.CurrentInstall == b.CurrentInstall},
      {"FirstInstall", a.FirstInstall == b.FirstInstall},
      {"IsReinstall", a.IsReinstall() == b.IsReinstall()},
      {"IsFirstSession", a.IsFirstSession() == b.IsFirstSession()},
      {"SessionCount", a.SessionCount == b.SessionCount},
      {"CurrentSessionStartDate", a.CurrentSessionStartDate == b.CurrentSessionStartDate},
      {"PreviousSessionStartDate", a.PreviousSessionStartDate == b.PreviousSessionStartDate}};
  bool isMatching = true;
  for (const auto& [name, isEqual] : fields) {
    if (isEqual) continue;
    isMatching = false;
    _mismatchingFields->Add(1, {{"field", name}});
  }
  _comparisons->Add(1, {{"is_matching", isMatching ? "true" : "false"}});
}

}  // namespace platform
