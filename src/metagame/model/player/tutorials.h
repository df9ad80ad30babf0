#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

ENUM(Tutorials, int32_t, Legacy_GameplayStartupTutorial, Legacy_MetagameUpgradeTutorial,
     Legacy_GameplayMatchTutorial, Legacy_MetagameWrapupTutorial, Legacy_NewGameplayStartupTutorial,
     Legacy_NewGameplayMatchTutorial, Legacy_NewMetagameEquipTutorial, Legacy_NewMetagameUpgradeTutorial,
     V2GameplayStartupTutorial, V2MetagameUpgradeTutorial, V2GameplayMatchTutorial, V2MetagameWrapupTutorial,
     ChampionBadgeTutorial, ClubSlamTutorial, UnlockChampionTutorial, StarChampionTutorial,
     UseWildcardsTutorial, FinishedOnboarding)

struct TutorialExtensions {
  // The racket in a new player's first bag, which the tutorial teaches to upgrade.
  static constexpr const char* TUTORIAL_RACKET = "37f7510d-42fc-473c-b90d-60f4cf59480b";

  // Returns the id under which the player's progress is stored, or "unknown" for FinishedOnboarding.
  static std::string GetTutorialId(Tutorials tutorial);
};

}  // namespace metagame
