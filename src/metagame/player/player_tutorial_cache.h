#pragma once

#include "metagame/caches/tutorial_cache.h"

namespace json {
class Value;
}

namespace metagame {

class PlayerTutorialCache final : public IPlayerTutorialCache {
 public:
  PlayerTutorialCache() { Reset(_steps); }

  // The player's "tutorials". What can't be read changes nothing and raises a core::Error. Observers hear of it
  // with the next NotifyObservers.
  void UpdateCache(const json::Value& tutorials);

  void SetTutorialStep(const std::string& id, int32_t step) override { _steps[id] = step; }
  int32_t GetTutorialStep(Tutorials tutorial) const override;

  // Only the very last step counts as done.
  bool IsTutorialDone(std::string_view id) const;
  bool IsTutorialDone(Tutorials tutorial) const {
    return IsTutorialDone(TutorialExtensions::GetTutorialId(tutorial));
  }
  Tutorials GetCurrentOnboardingTutorial() const override;
  bool HasChangedNameInTutorial() const;
  bool HasFinishedClubSlamTutorial() const { return GetTutorialStep(Tutorials::ClubSlamTutorial) > 0; }

  bool LostOnboardingTutorialMatch = false;  // he tries once more, and is helped

  // Screens set these while they present such a tutorial.
  bool ChampionsBadgeMainHubTutorialPresentationState = false,
       UnlockChampionTutorialPresentationState = false;
  bool IsChampionBadgeTutorialActive() const {
    return ChampionsBadgeMainHubTutorialPresentationState ||
           GetTutorialStep(Tutorials::ChampionBadgeTutorial) == 1;
  }
  bool IsUnlockChampionTutorialActive() const { return UnlockChampionTutorialPresentationState; }

 private:
  using Steps = std::map<std::string, int32_t, std::less<>>;  // by tutorial id
  static void Reset(Steps& steps);

  Steps _steps;
};

}  // namespace metagame
