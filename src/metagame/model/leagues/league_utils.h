#pragma once

#include "engine/core/color.h"

namespace metagame {

// The look of a league: its colour and the names of its pictures.
struct LeagueUtilsObject {
  core::Color Color;
  std::string SpriteName, ButtonBGSpriteName, StripsSpriteName;
};

// Leagues by their type, as answers name it: "rookie2", "grandSlam". Unknown ones look like "beginner".
struct LeagueUtils {
  static LeagueUtilsObject GetLeague(std::string_view type);

  // Returns the current type for leagues that were renamed, else `type` itself.
  static std::string_view MapToNewLeagueIfNeeded(std::string_view type);
};

}  // namespace metagame
