#pragma once

namespace configuration {
struct SwipeAssistConfiguration;
}
namespace json {
class Value;
}

namespace match {

// How far strokes that would go out are shortened to land inside: at most to
// ReduceMultiplier ^ MaxIterations of their length.
class SwipeAssist {
 public:
  int32_t MaxIterations = 0;  // 0: no assist
  float ReduceMultiplier = 1;

  // Uses the first segment that reaches the player's best trophy count. Beyond the last, there is no assist.
  static SwipeAssist FromRemoteConfig(const configuration::SwipeAssistConfiguration& configuration,
                                      int32_t playerMaxTrophies);
  static SwipeAssist FromJson(const json::Value& swipeAssistConfig);  // null: no assist
};

}  // namespace match
