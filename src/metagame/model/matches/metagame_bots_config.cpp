/*
 * Keeps the bot specifications as one JSON object, keyed by skill, which each update replaces as a
 * whole.
 */
#include "metagame/model/matches/metagame_bots_config.h"

#include "engine/core/log.h"

namespace metagame {

void MetagameBotsConfig::UpdateConfig(const json::Value& data) {
  const json::Value* content = data.Find("content");
  // Built in a local value, so that a malformed document throws before the stored object changes.
  // Without "content" the table becomes empty.
  json::Value botsPerSkill = content ? content->At("botsPerSkill") : json::Object();
  botsPerSkill.Members();  // throws unless it is an object
  _botsPerSkill = std::move(botsPerSkill);
}

// The reference points into the stored object, so don't keep it across UpdateConfig.
const json::Value& MetagameBotsConfig::GetBotSpec(std::string_view botSkill) const {
  if (const json::Value* specification = _botsPerSkill.Find(botSkill)) return *specification;
  const std::string text = "Error while getting botSpec with skill = " + std::string(botSkill);
  logging::Error("Error while getting botSpec with skill = {botSkill}", {botSkill});
  throw core::OutOfRange(text);
}

std::vector<std::string> MetagameBotsConfig::GetBotSkills() const {
  std::vector<std::string> skills;
  for (const json::Member& member : _botsPerSkill.Members()) skills.push_back(member.key);
  return skills;
}

}  // namespace metagame
