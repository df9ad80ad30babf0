/*
 * Joins metric names with units and reduces text to the few ASCII characters that the collector
 * accepts, one decoded character at a time, so "Größe" becomes "gr__e".
 */
#include "platform/telemetry/metric_names.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"

namespace platform {

static std::string Sanitize(std::string_view text, std::string_view allowed) {
  std::string out;
  while (!text.empty()) {
    const char32_t c = core::utf8::Take(text);
    // The limit of 128 below comes before the cast, which could turn U+012E into an allowed ".".
    if (c >= 'A' && c <= 'Z')
      out += static_cast<char>(c - 'A' + 'a');
    else if ((c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') ||
             (c < 128 && allowed.find(static_cast<char>(c)) != allowed.npos))
      out += static_cast<char>(c);
    else
      out += '_';
  }
  return out;
}

std::string GetMetricFullName(std::string_view metricName, std::string_view unit) {
  if (core::IsBlank(metricName)) return core::IsBlank(unit) ? "" : std::string(unit);
  return core::IsBlank(unit) ? std::string(metricName) : std::string(metricName) + "_" + std::string(unit);
}

// "_" needs no place in these lists, as its replacement is the same.
std::string SanitizeMetricName(std::string_view metricName) { return Sanitize(metricName, "."); }
std::string SanitizeTag(std::string_view tagValue) { return Sanitize(tagValue, "./-"); }

}  // namespace platform
