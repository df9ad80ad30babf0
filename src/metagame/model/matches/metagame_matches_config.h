#pragma once

namespace json {
class Value;
}

namespace metagame {

// The length of matches and who may give up, by match type.
class MetagameMatchesConfig {
 public:
  void UpdateConfig(const json::Value& data);

  int32_t GetPointsToWinMatch(const std::string& matchType, const std::string& tourId) const;
  bool IsForfeitAllowed(std::string_view matchType) const;
  bool IsDisconnectionForfeitAllowed(std::string_view matchType) const;  // disconnecting means losing

 private:
  using Flags = std::map<std::string, bool, std::less<>>;
  static bool IsAllowed(const Flags& flags, std::string_view matchType);

  // By match type and tour; "default" covers all others.
  std::map<std::string, std::map<std::string, int32_t>> _pointsToWinMatch;
  Flags _forfeitAllowed, _disconnectionForfeitAllowed;
};

}  // namespace metagame
