/*
 * Turns the back end's JSON into a minigame instance and answers questions about it. An update
 * replaces the whole instance; the free kick version then adds its character and pass. Methods
 * that need an instance do nothing, or return 0 or false, while there is none.
 */
#include "metagame/events/minigame_cache.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "metagame/model/events/token_events.h"

namespace metagame {

void MetagameMinigameCache::UpdateCache(const json::Value& data) {
  // Filled as a local and moved into the member last, because a read below can throw halfway.
  MinigameInstance instance;
  instance.EventItem = std::make_shared<EventItem>(data["eventItem"], _clock);
  instance.PlayerProgression =
      json::Read<MinigameProgression>(data.At("playerProgression"), json::Lenient, "minigame");
  instance.EntryTokensPerLevel =
      json::Read<std::map<int32_t, int32_t>>(data["entryTokensPerLevel"], json::Lenient, "minigame's tokens");
  _instance = std::move(instance);
}

int64_t MetagameMinigameCache::SecondsToEnd() const {
  return _instance ? _instance->EventItem->EndDate.ToUtc().UnixSeconds() - _clock->Now() : 0;
}

bool MetagameMinigameCache::PlayerHasEnoughTicketsToPlay(const IPlayerTokensCache& tokens) const {
  // Having exactly the cost is enough: 3 tokens pay for an entry that costs 3.
  return _instance && tokens.GetAmountOf(TokenKind()) >= _instance->GetEntryTokenCostForCurrentLevel();
}

bool MetagameMinigameCache::IsEnabled() const {
  return MayEnterEvent(TokenKind(), _configuration->RemoteConfiguration(), {});
}

void MetagamePopABarrelCache::UpdateClaimedMilestoneRewards(int32_t milestoneXp) {
  if (!_instance) return;
  // This also clears flags. With milestones at 100, 200 and 300, a value of 200 leaves the first
  // two claimed and the third unclaimed.
  for (MinigameMilestone& milestone : _instance->PlayerProgression.Milestones)
    milestone.Claimed = milestone.RequiredXP <= milestoneXp;
}

void MetagameMinigameCache::EarnXP(int32_t xp) {
  if (_instance) _instance->PlayerProgression.CurrentXP += xp;
  NotifyObservers();
}

void MetagameFreeKickCache::UpdateCache(const json::Value& data) {
  // Goes first, so that if it throws, the character and the pass keep their state too.
  MetagameMinigameCache::UpdateCache(data);
  // Anything but text clears the id, so the character of an earlier event doesn't linger.
  _characterId = data["characterID"].IsText() ? data["characterID"].Text() : "";
  if (_pass && data.Contains("pass")) _pass->UpdateCache(data["pass"]);
}

bool MetagameFreeKickCache::IsViewable() const {
  // The end isn't checked, so an event that is over stays viewable until its removal.
  return IsEnabled() && _instance && !_instance->EventItem->Upcoming() && !_instance->EventItem->Removed();
}

}  // namespace metagame
