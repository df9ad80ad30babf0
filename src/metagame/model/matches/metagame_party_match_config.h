#pragma once

namespace json {
class Value;
}

namespace metagame {

// The kinds of party match that links may ask for.
struct PartyMatchConfig {
  int32_t LevelCap = 0;
  std::string TourId;
  bool AllowAllStrings = false;
};

class MetagamePartyMatchConfig {
 public:
  void UpdateConfig(const json::Value& data);

  const PartyMatchConfig* GetConfig(std::string_view name) const;  // null if unknown

 private:
  std::map<std::string, PartyMatchConfig, std::less<>> _configs;
};

}  // namespace metagame
