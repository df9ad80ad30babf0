/*
 * Filters the connecting code's log lines by a level that the ads library can set, and passes the
 * rest on to the general log.
 */
#include "liveops/deviceads/orv_log.h"

#include "engine/core/text.h"

namespace liveops {

void OrvLog::ApplyNativeLevel(std::string_view text) {
  if (const auto level = core::ParseIgnoringCase<OrvLogLevel>(core::Trim(text))) Level = *level;
}

void OrvLog::Write(OrvLogLevel level, const std::string& text, logging::Values values) {
  if (level < Level) return;
  // Indexed by the level's value, so the order must match OrvLogLevel; the assertion checks just
  // the count.
  constexpr std::string_view names[] = {"VERBOSE ", "DEBUG ", "INFO ", "WARNING ", "ERROR "};
  static_assert(std::size(names) == core::MemberCount<OrvLogLevel>());
  logging::Write(logging::Level(level), "[OrvAdsSDK] " + std::string(names[size_t(level)]) + text,
                 {values.begin(), values.size()});
}

}  // namespace liveops
