#pragma once

namespace json {
class Value;
}

namespace metagame {

// How long matches are and who may give up, by match type.
class MetagameMatchesConfig {
 public:
  void UpdateConfig(const json::Value& data);

  int32_t GetPointsToWinMatch(const std::string& matchType, const std::string& tourId) const;
  bool IsForfeitAllowed(std::string_view matchType) const;
  bool IsDisconnectionForfeitAllowed(std::string_view matchType) const;  // those who leave lose

 private:
  using Flags = std::map<std::string, bool, std::less<>>;
  static bool IsAllowed(const Flags& flags, std::string_view matchType);

  std::map<std::string, std::map<std::string, int32_t>> _pointsToWinMatch;  // "default" stands for the rest
  Flags _forfeitAllowed, _disconnectionForfeitAllowed;
};

}  // namespace metagame
