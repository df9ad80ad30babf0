#pragma once

#include "engine/core/json.h"

namespace metagame {

// How bots play, by the name of their skill level.
class MetagameBotsConfig {
 public:
  void UpdateConfig(const json::Value& data);

  const json::Value& GetBotSpec(std::string_view botSkill) const;  // throws if unknown
  std::vector<std::string> GetBotSkills() const;

 private:
  json::Value _botsPerSkill = json::Object();
};

}  // namespace metagame
