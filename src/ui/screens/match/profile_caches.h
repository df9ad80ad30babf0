#pragma once

#include "match/assembly/data/player_gameplay_profile.h"
#include "metagame/caches/player_cache.h"
#include "metagame/caches/tutorial_cache.h"

namespace ui {

// Gives a match's hints what they need to know about the player, taken from the player's profile in that
// match.
class ProfileCaches final : public metagame::IMetagamePlayerCacheReadonly,
                            public metagame::IPlayerTutorialCacheReadonly {
 public:
  explicit ProfileCaches(match::PlayerGameplayProfile profile) : _profile(std::move(profile)) {}

  const std::string& PublicId() const override { return _profile.PlayerId; }
  const std::string& Name() const override { return _profile.Name; }
  const std::string& ProviderUserPicUrl() const override { return _profile.ProviderUserPicUrl; }
  int32_t Trophies() const override { return _profile.Trophies; }
  int32_t TotalMatches() const override { return _profile.NumberOfMatches; }
  // The profile doesn't tell how many matches were won, so this returns all.
  int32_t Wins() const override { return _profile.NumberOfMatches; }

  metagame::Tutorials GetCurrentOnboardingTutorial() const override {
    constexpr int32_t beginnersMatches = 5;
    return _profile.NumberOfMatches < beginnersMatches ? metagame::Tutorials::V2GameplayMatchTutorial
                                                       : metagame::Tutorials::FinishedOnboarding;
  }
  int32_t GetTutorialStep(metagame::Tutorials) const override { return 0; }

 private:
  const match::PlayerGameplayProfile _profile;
};

}  // namespace ui
