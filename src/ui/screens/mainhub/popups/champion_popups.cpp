/*
 * Tells players who come home about trophies per character and the choice of a new star champion.
 * The tests only read caches and preferences; showing the new cycle first marks it as seen, then
 * may lead on to the change of champion.
 */
#include "ui/screens/mainhub/popups/champion_popups.h"

#include "engine/core/preferences.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/trophyroad/choose_star_champion.h"
#include "ui/screens/trophyroad/star_champion_popups.h"

namespace ui {

// Needs a tutorial step below 1 and a migration flag of exactly 1. ShowTrophiesPerCharacter itself
// changes neither.
bool IsTrophiesPerCharacterDue(const HubContext& hub) {
  return hub.Services->Caches->TutorialCache->GetTutorialStep(metagame::Tutorials::StarChampionTutorial) <
             1 &&
         core::Preferences::GetInt("is_forced_resync_migration") == 1;
}

core::Task<> ShowTrophiesPerCharacter(const HubContext& hub) {
  return PresentUntilClosed(hub.Hub, CreateTrophiesPerCharacterInfoPopupViewController(hub.Services));
}

bool IsStarChampionNewCycleDue(const HubContext& hub) {
  const metagame::TrophyRoadCache& road = *hub.Services->Caches->TrophyRoadCache;
  const metagame::CharacterTrophyCache& champions = *hub.Services->Caches->CharacterTrophyCache;
  // If the present star is the only candidate, there is nothing to choose; an empty list gives
  // false too.
  return road.CanChangeStarChampion() && !road.HasSeenChangeStarChampionPopup() &&
         std::ranges::any_of(FindStarChampionCandidates(hub.Services).Ids,
                             [&](const std::string& id) { return !champions.IsStar(id); });
}

core::Task<> ShowStarChampionNewCycle(const HubContext& hub) {
  // Marked before the popup opens, so leaving the game meanwhile doesn't bring it back.
  MarkStarChampionNewCycleSeen(hub);
  const core::Ref<MainHubViewController> screen = hub.Hub;
  const auto popup = CreateStarChampionNewCyclePopupViewController(hub.Services);
  co_await PresentUntilClosed(core::Ref<ViewController>(screen), popup);
  // The screen may be gone after the wait.
  if (screen && popup->GoesToChange()) ShowStarChampionChange(*screen);
}

void MarkStarChampionNewCycleSeen(const HubContext& hub) {
  hub.Services->Caches->TrophyRoadCache->SetHasSeenChangeStarChampionPopup(true);
}

}  // namespace ui
