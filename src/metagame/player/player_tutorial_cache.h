#pragma once

#include "metagame/caches/tutorial_cache.h"

namespace json {
class Value;
}

namespace metagame {

// How far the player has come in each tutorial.
class PlayerTutorialCache final : public IPlayerTutorialCache {
 public:
  PlayerTutorialCache() { Reset(_steps); }

  // Takes the player's "tutorials". Throws core::Error if they can't be read; then nothing has changed.
  // Observers aren't told until NotifyObservers.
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

  bool LostOnboardingTutorialMatch = false;  // the player tries again, with help

  // Set by screens while they present the tutorial in question.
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
