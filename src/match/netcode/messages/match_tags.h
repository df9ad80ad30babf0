#pragma once

namespace match {

// Tags for the metrics and log lines of a match or connection.
struct MatchTags {
  using Tags = std::map<std::string, std::string>;

  Tags MetricTags;
  Tags LoggingTags;

  void AddTag(const std::string& key, const std::string& value) {
    MetricTags[key] = value;
    LoggingTags[key] = value;
  }
  void AddLoggingTag(const std::string& key, const std::string& value) { LoggingTags[key] = value; }
};

}  // namespace match
