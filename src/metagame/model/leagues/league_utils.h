#pragma once

#include "engine/core/color.h"

namespace metagame {

// How a league looks: its colour and the names of its pictures.
struct LeagueUtilsObject {
  core::Color Color;
  std::string SpriteName, ButtonBGSpriteName, StripsSpriteName;
};

// Leagues by their type, as answers name it: "rookie2", "grandSlam". Unknown ones look like "beginner".
struct LeagueUtils {
  static LeagueUtilsObject GetLeague(std::string_view type);

  // Some leagues had other names before.
  static std::string_view MapToNewLeagueIfNeeded(std::string_view type);
};

}  // namespace metagame
