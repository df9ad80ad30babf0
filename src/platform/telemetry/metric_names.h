#pragma once

namespace platform {

// Returns the name and the unit, joined by "_", or only one of them if the other is blank.
std::string GetMetricFullName(std::string_view metricName, std::string_view unit);

// These return the text in lower case, with "_" for every character that the collector doesn't accept.
std::string SanitizeMetricName(std::string_view metricName);  // keeps letters, digits, "_" and "."
std::string SanitizeTag(std::string_view tagValue);           // also keeps "/" and "-"

}  // namespace platform
