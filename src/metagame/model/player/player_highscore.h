#pragma once

#include "engine/core/preferences.h"

namespace metagame {

// The best score in the practice's time trial on this installation.
struct PlayerHighscore {
  static int32_t GetHighscore() { return core::Preferences::GetInt(kKey); }
  static bool HasNewHighscore(int32_t score) { return score > GetHighscore(); }
  static void SetHighscore(int32_t score) {  // no-op if the current one is higher
    core::Preferences::SetInt(kKey, std::max(score, GetHighscore()));
    core::Preferences::Save();
  }
  static constexpr int32_t GetNeedeOnlineHighscore() { return 600; }
  static bool CanPlayOnline() { return GetHighscore() >= GetNeedeOnlineHighscore(); }

 private:
  static constexpr std::string_view kKey = "highscore";
};

}  // namespace metagame
