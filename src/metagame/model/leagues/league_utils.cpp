#include "metagame/model/leagues/league_utils.h"

namespace metagame {

std::string_view LeagueUtils::MapToNewLeagueIfNeeded(std::string_view type) {
  if (type == "professional") return "junior1";
  return type == "expert" ? "challenger1" : type;
}

LeagueUtilsObject LeagueUtils::GetLeague(std::string_view type) {
  struct Ladder {
    std::string_view type, name;  // `name` is part of the pictures' names
    int32_t subLeagues;
    core::Color color;
  };
  static constexpr Ladder ladders[] = {{"beginner", "Beginner", 0, core::Color::FromBytes(159, 177, 205)},
                                       {"rookie", "Rookie", 3, core::Color::FromBytes(25, 174, 251)},
                                       {"junior", "Junior", 3, core::Color::FromBytes(73, 196, 0)},
                                       {"challenger", "Challenger", 3, core::Color::FromBytes(255, 169, 0)},
                                       {"master", "Master", 2, core::Color::FromBytes(246, 65, 65)},
                                       {"grandSlam", "GrandSlam", 0, core::Color::FromBytes(195, 40, 246)}};
  type = MapToNewLeagueIfNeeded(type);
  const auto look = [](const Ladder& ladder, std::string_view number) -> LeagueUtilsObject {
    const std::string name(ladder.name);
    return {ladder.color, "iconLeague" + name + std::string(number), "leagueButtonBG" + name,
            "leagueCardStrips" + name};
  };
  for (const Ladder& ladder : ladders) {
    if (!type.starts_with(ladder.type)) continue;
    const std::string_view number = type.substr(ladder.type.size());
    const bool isSubLeague = number.size() == 1 && number[0] >= '1' && number[0] - '0' <= ladder.subLeagues;
    if (number.empty() || isSubLeague) return look(ladder, number);
  }
  return look(ladders[0], "");
}

}  // namespace metagame
