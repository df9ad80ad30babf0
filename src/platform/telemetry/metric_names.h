#pragma once

namespace platform {

// The name and the unit, joined by "_"; one of them when the other is blank.
std::string GetMetricFullName(std::string_view metricName, std::string_view unit);

// In lower case, with "_" for every character that the collector doesn't take.
std::string SanitizeMetricName(std::string_view metricName);  // keeps letters, digits, "_" and "."
std::string SanitizeTag(std::string_view tagValue);           // and "/" and "-"

}  // namespace platform
