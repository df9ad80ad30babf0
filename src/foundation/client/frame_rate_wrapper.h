#pragma once

namespace foundation {

class ISessionCache;

// The frame rates that the player may choose from.
struct FPSSettings {
  static inline std::vector<int32_t> RefreshRates{30, 60};                       // ascending
  static void EvaluateAvailableRefreshRates(std::span<const int32_t> ofScreen);  // adds those above 60
  static int32_t GetBestFrameRateOptionIndex(int32_t target);  // the highest up to `target`, else the first
};

// The frame rate that the player chose, and the one at which the game runs.
class FrameRateWrapper {
 public:
  static constexpr std::string_view kTargetFrameRate = "TargetFrameRate";

  static int32_t NumberOfRefreshRates() { return int32_t(FPSSettings::RefreshRates.size()); }
  static std::string FrameRateName(int32_t index);

  // Applies and remembers the best available rate for `frameRate`.
  static void SetFrameRate(int32_t frameRate, ISessionCache* sessionCache = nullptr);
  static void SetFrameRateByIndex(int32_t index, ISessionCache* sessionCache = nullptr);
  static int32_t Chosen();  // 60 until the player chooses another

  static void SetTarget(int32_t frameRate);  // leaves the player's choice as it is
  static inline int32_t Target = 60;         // the rate at which the game runs

  static int32_t DefaultFramerateLevel() {
    return FPSSettings::GetBestFrameRateOptionIndex(DefaultFramerate);
  }
  static inline int32_t Level = 0;
  static inline int32_t DefaultFramerate = -1;  // what this device gets by default; −1: none
};

}  // namespace foundation
