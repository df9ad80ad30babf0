#pragma once

namespace json {
class Value;
}

namespace match {

struct SwipeAssistConfigurationSegment {
  int32_t MaxAccountTrophies = 0;
  bool Enabled = false;
  int32_t MaxIterations = 0;
  float ReduceMultiplier = 1;
};

// Who gets how much of it, by account trophies: content/metagame/swipe_assist.json.
struct SwipeAssistConfiguration {
  std::vector<SwipeAssistConfigurationSegment> Segments;

  static SwipeAssistConfiguration Load(const std::filesystem::path& file);
};

// How far strokes that would go out are shortened to land inside: at most to
// ReduceMultiplier ^ MaxIterations of their length.
class SwipeAssist {
 public:
  int32_t MaxIterations = 0;  // 0: no assist
  float ReduceMultiplier = 1;

  // By the first segment that reaches the player's best trophy count; beyond the last one there is no assist.
  static SwipeAssist FromRemoteConfig(const SwipeAssistConfiguration& configuration,
                                      int32_t playerMaxTrophies);
  static SwipeAssist FromJson(const json::Value& swipeAssistConfig);  // null: no assist
};

}  // namespace match
