/*
 * Matches a requested frame rate to the list of available ones, then stores and applies the
 * result. SetFrameRate does both, while SetTarget changes only the running rate. Level is an index
 * into the sorted list, so a rate added later can shift what it means.
 */
#include "foundation/client/frame_rate_wrapper.h"

#include "engine/core/frame.h"
#include "engine/core/numbers.h"
#include "engine/core/preferences.h"
#include "foundation/client/session_cache.h"

namespace foundation {

void FPSSettings::EvaluateAvailableRefreshRates(std::span<const int32_t> ofScreen) {
  // Rates already listed are skipped, so evaluating the same screen twice adds nothing.
  for (const int32_t rate : ofScreen)
    if (rate > 60 && std::ranges::find(RefreshRates, rate) == RefreshRates.end())
      RefreshRates.push_back(rate);
  std::ranges::sort(RefreshRates);
}

int32_t FPSSettings::GetBestFrameRateOptionIndex(int32_t target) {
  // The entry before the first rate above the target is the best one. With 30, 60 and 120, a
  // target of 90 gives 2 − 1 = 1, which is 60; a target of −1 gives −1, raised to 0.
  return std::max(0, int32_t(std::ranges::upper_bound(RefreshRates, target) - RefreshRates.begin()) - 1);
}

std::string FrameRateWrapper::FrameRateName(int32_t index) {
  return std::to_string(FPSSettings::RefreshRates.at(size_t(index)));
}

void FrameRateWrapper::SetFrameRate(int32_t frameRate, ISessionCache* sessionCache) {
  Level = FPSSettings::GetBestFrameRateOptionIndex(frameRate);
  const int32_t chosen = FPSSettings::RefreshRates.at(size_t(Level));
  core::Preferences::SetInt(kTargetFrameRate, chosen);
  SetTarget(chosen);
  // Comes last, so that the session cache finds the new rate already stored and applied.
  if (sessionCache) sessionCache->EvaluateQualityChanges();
}

void FrameRateWrapper::SetFrameRateByIndex(int32_t index, ISessionCache* sessionCache) {
  SetFrameRate(FPSSettings::RefreshRates.at(size_t(core::Clamp(index, 0, NumberOfRefreshRates() - 1))),
               sessionCache);
}

void FrameRateWrapper::SetTarget(int32_t frameRate) {
  Target = frameRate;
  core::Frame::SetMaxFramesPerSecond(frameRate);
}

int32_t FrameRateWrapper::Chosen() { return core::Preferences::GetInt(kTargetFrameRate, 60); }

}  // namespace foundation
