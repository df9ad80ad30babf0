#pragma once

#include "platform/rules/rule_set.h"

namespace platform {

// What makes one rules engine differ from another.
struct RulesProfile {
  std::string eventPrefix;                      // of its reports to analytics
  std::filesystem::path folder;                 // one each: all write files of the same names
  bool keepEarlyEvents = false;                 // until the first rules arrive; else they are dropped
  std::function<bool(int32_t ruleId)> enabled;  // null: all are
  std::function<void(const ApiConfig::Action& action)> custom;  // null: only popups happen, others just count
};

}  // namespace platform
