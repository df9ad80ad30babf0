#pragma once

#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/events_cache.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/model/minigames/minigame_progression.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

// A minigame's event, which players enter with tokens, and the player's progress in it.
class MetagameMinigameCache : public MetagameCache<MetagameMinigameCache>,
                              public IUpdatableCache,
                              public IPlayerTokensAvailability,
                              public core::Object {
 public:
  using Clock = std::shared_ptr<const foundation::IClock>;
  using Configuration = std::shared_ptr<const configuration::IRuntimeConfiguration>;

  // Takes {"eventItem", "playerProgression", "entryTokensPerLevel"}. Throws without a progression; then
  // nothing has changed. Observers aren't notified, as they read the instance whenever they show it.
  void UpdateCache(const json::Value& data) override;

  const std::optional<MinigameInstance>& Instance() const { return _instance; }
  bool IsEnabled() const;
  bool IsAvailable() const { return IsEnabled() && _instance && _instance->IsAvailable(*_clock); }
  bool CheckEventAvailability() const override { return IsAvailable(); }
  virtual bool IsOnFinal24Hours() const { return _instance && SecondsToEnd() <= 86400; }
  int64_t SecondsToEnd() const;  // negative after the end; 0 without an event
  bool PlayerHasEnoughTicketsToPlay(const IPlayerTokensCache& tokens) const;
  void EarnXP(int32_t xp);

 protected:
  MetagameMinigameCache(Clock clock, Configuration configuration)
      : _clock(std::move(clock)), _configuration(std::move(configuration)) {}

  const Clock _clock;
  const Configuration _configuration;
  std::optional<MinigameInstance> _instance;
};

class MetagamePopABarrelCache final : public MetagameMinigameCache {
 public:
  MetagamePopABarrelCache(Clock clock, Configuration configuration)
      : MetagameMinigameCache(std::move(clock), std::move(configuration)) {}

  std::string TokenKind() const override { return "pop_a_barrel"; }
  void UpdateClaimedMilestoneRewards(int32_t milestoneXp);  // marks all milestones up to this one as claimed
};

class MetagameFreeKickCache final : public MetagameMinigameCache {
 public:
  MetagameFreeKickCache(Clock clock, Configuration configuration,
                        std::shared_ptr<MetagameFreeKickPassCache> pass)
      : MetagameMinigameCache(std::move(clock), std::move(configuration)), _pass(std::move(pass)) {}

  void UpdateCache(const json::Value& data) override;  // also updates the free kick pass

  const std::string& CharacterID() const { return _characterId; }  // the character that plays
  bool IsOnFinal24Hours() const override {
    return IsAvailable() && MetagameMinigameCache::IsOnFinal24Hours();
  }
  bool IsViewable() const;  // from its start until it is removed from the screens
  bool IsEnded() const { return _instance && _instance->EventItem->Ended(); }
  std::string TokenKind() const override { return "free_kick"; }

 private:
  const std::shared_ptr<MetagameFreeKickPassCache> _pass;
  std::string _characterId;
};

}  // namespace metagame
