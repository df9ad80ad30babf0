/*
 * Keeps a step number for each tutorial id and works out from these which onboarding tutorial the
 * player is in. UpdateCache swaps in a whole new map, while SetTutorialStep changes a single
 * entry. The queries look at the map afresh on each call: GetCurrentOnboardingTutorial rests on
 * IsTutorialDone, and HasChangedNameInTutorial rests on GetCurrentOnboardingTutorial.
 */
#include "metagame/player/player_tutorial_cache.h"

#include "engine/core/fields.h"

namespace metagame {

namespace {

// The first of these that isn't done is the current one, so the order here decides what the player
// gets next.
constexpr Tutorials kOnboardingV2ExecutionOrder[] = {
    Tutorials::V2GameplayStartupTutorial, Tutorials::V2MetagameUpgradeTutorial,
    Tutorials::V2GameplayMatchTutorial, Tutorials::V2MetagameWrapupTutorial};

constexpr std::pair<std::string_view, int32_t> kTutorialsLastStep[] = {
    {"gameplay_startup_tutorial", 3},     {"metagame_upgrade_tutorial", 2},
    {"gameplay_match_tutorial", 1},       {"metagame_wrapup_tutorial", 2},
    {"new_gameplay_startup_tutorial", 3}, {"new_gameplay_match_tutorial", 1},
    {"new_metagame_equip_tutorial", 2},   {"new_metagame_upgrade_tutorial", 2},
    {"v2_gameplay_startup_tutorial", 3},  {"v2_metagame_upgrade_tutorial", 2},
    {"v2_gameplay_match_tutorial", 1},    {"v2_metagame_wrapup_tutorial", 2},
    {"champion_badge_tutorial", 2},       {"club_slam_tutorial", 1},
    {"unlock_champion_tutorial", 1},      {"use_wildcards_tutorial", 1}};

}  // namespace

void PlayerTutorialCache::Reset(Steps& steps) {
  steps.clear();
  // Data read afterwards overwrites these zeros.
  for (const Tutorials tutorial : kOnboardingV2ExecutionOrder)
    steps[TutorialExtensions::GetTutorialId(tutorial)] = 0;
}

void PlayerTutorialCache::UpdateCache(const json::Value& tutorials) {
  // Filled apart from _steps, so that a step that can't be read leaves the old map whole.
  Steps steps;
  Reset(steps);
  for (const auto& [id, tutorial] : tutorials.Members())
    steps[id] = json::Read<int32_t>(tutorial.At("step"), json::Strict, "tutorials/" + id);
  _steps = std::move(steps);
}

int32_t PlayerTutorialCache::GetTutorialStep(Tutorials tutorial) const {
  const auto found = _steps.find(TutorialExtensions::GetTutorialId(tutorial));
  // 0 can mean a tutorial at its start or one without an entry.
  return found == _steps.end() ? 0 : found->second;
}

bool PlayerTutorialCache::IsTutorialDone(std::string_view id) const {
  const auto found = _steps.find(id);
  if (found == _steps.end()) return false;
  // With a last step of 3, a player at step 2 isn't done. A tutorial that the table doesn't list
  // is done at step 0, provided it has an entry.
  const auto last = std::ranges::find(kTutorialsLastStep, id, &std::pair<std::string_view, int32_t>::first);
  return found->second == (last == std::end(kTutorialsLastStep) ? 0 : last->second);
}

Tutorials PlayerTutorialCache::GetCurrentOnboardingTutorial() const {
  // Players who began with one of the older tutorials have finished it long ago.
  for (const Tutorials legacy :
       {Tutorials::Legacy_GameplayStartupTutorial, Tutorials::Legacy_NewGameplayStartupTutorial})
    if (_steps.contains(TutorialExtensions::GetTutorialId(legacy))) return Tutorials::FinishedOnboarding;
  const auto current = std::ranges::find_if(kOnboardingV2ExecutionOrder,
                                            [&](Tutorials tutorial) { return !IsTutorialDone(tutorial); });
  return current == std::end(kOnboardingV2ExecutionOrder) ? Tutorials::FinishedOnboarding : *current;
}

bool PlayerTutorialCache::HasChangedNameInTutorial() const {
  const Tutorials current = GetCurrentOnboardingTutorial();
  // At step 1 of the wrap-up this is already true, although that tutorial isn't finished yet.
  return current == Tutorials::FinishedOnboarding ||
         (current == Tutorials::V2MetagameWrapupTutorial && GetTutorialStep(current) > 0);
}

}  // namespace metagame
