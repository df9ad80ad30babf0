/*
 * Turns a tutorial into its stored id by using the enum value as a position in a list of texts.
 */
#include "metagame/model/player/tutorials.h"

namespace metagame {

std::string TutorialExtensions::GetTutorialId(Tutorials tutorial) {
  // Must keep the order of Tutorials: V2GameplayStartupTutorial has the value 8 and so gets the
  // ninth text. Insert new entries at the same place in both lists, before FinishedOnboarding.
  // Changing a text loses the link to progress stored under it.
  constexpr std::array ids = {"gameplay_startup_tutorial",     "metagame_upgrade_tutorial",
                              "gameplay_match_tutorial",       "metagame_wrapup_tutorial",
                              "new_gameplay_startup_tutorial", "new_gameplay_match_tutorial",
                              "new_metagame_equip_tutorial",   "new_metagame_upgrade_tutorial",
                              "v2_gameplay_startup_tutorial",  "v2_metagame_upgrade_tutorial",
                              "v2_gameplay_match_tutorial",    "v2_metagame_wrapup_tutorial",
                              "champion_badge_tutorial",       "club_slam_tutorial",
                              "unlock_champion_tutorial",      "star_champion_info_tutorial",
                              "use_wildcards_tutorial"};
  const auto index = static_cast<size_t>(tutorial);
  // The list has 17 texts, and FinishedOnboarding has the value 17, one past the last position.
  return index < ids.size() ? ids[index] : "unknown";
}

}  // namespace metagame
