#pragma once

#include "metagame/caches/reward_claimer.h"
#include "metagame/events/events_cache.h"
#include "metagame/model/asset.h"
#include "net/metagame/request_lanes.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

ENUM(BossModeType, int32_t, Giant, LuckyBlock)
ENUM(BossModeStageState, int32_t, Completed, Current, Locked)

struct BossModeReward {
  using Amounts = core::OrderedMap<std::string, int32_t>;
  int32_t SoftCurrency = 0, HardCurrency = 0;
  Amounts Items, Boosters, Chests, Tickets;
  std::vector<std::string> Skins;
};

struct BossModeGiantTarget {
  float X = 0, Z = 0, Scale = 1;  // on the court
};
struct BossModeGiantConfig {
  using Stats = core::OrderedMap<std::string, float>;
  float BotInitialScale = 1;
  Stats BotInitialStats, BotFinalStats;  // before the first target is hit, and after the last
  float ShakeLevel = 0;
  std::vector<BossModeGiantTarget> Targets;
  int32_t MaxRallyTargets = 0;
};

// One boss. Texts that a stage leaves out are empty.
struct BossModeStage {
  int32_t Stage = 0;  // from 1
  std::string DifficultyKey;
  BossModeReward Reward;
  BossModeStageState State = BossModeStageState::Locked;
  int32_t MaxPoints = 0;
  std::string BotSkillType, SkinId;
  std::vector<std::string> BotDeck;
  int32_t BotDeckLevelOffset = 0;
  std::string ArenaTourId, BossName, SignatureMoveId;
  int32_t SignatureMoveLevel = 0;
  bool AllowPlayerSignatureMove = false;
  core::OrderedMap<std::string, float> PlayerStatMods;
  std::optional<BossModeGiantConfig> Giant;
};

// The event with one boss after the other. All its data comes with the list of events.
class MetagameBossModeCache final : public MetagameCache<MetagameBossModeCache>,
                                    public IUpdatableCache,
                                    public core::Object {
 public:
  using Event = std::shared_ptr<const EventItem>;

  MetagameBossModeCache(std::shared_ptr<const foundation::IClock> clock,
                        std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
      : _clock(std::move(clock)), _configuration(std::move(configuration)) {}

  void UpdateCache(const json::Value& data) override;  // reads data["eventItem"]
  void UpdateActiveEvent(Event event);                 // null if there is none

  bool IsAvailable() const;
  std::string InstanceId() const { return _event ? _event->Id : ""; }
  int64_t SecondsToEnd() const { return _event ? _event->TimeToEnd() : 0; }
  metagame::BossModeType BossModeType() const;
  Asset CustomizationAsset() const { return Asset::Read(Metadata("customizationAsset")); }
  std::string GiantCharacterId() const { return Text("giantCharacterId"); }
  std::string GiantMessageKey() const { return Text("giantMessageKey"); }
  int32_t CurrentStage() const;
  bool HasPendingReward() const;
  const std::vector<BossModeStage>& Stages() const { return _stages; }  // without unreadable ones

 private:
  json::Value Metadata(std::string_view key) const { return _event ? _event->Metadata[key] : json::Value(); }
  std::string Text(std::string_view key) const;
  std::vector<BossModeStage> ReadStages() const;

  const std::shared_ptr<const foundation::IClock> _clock;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  Event _event;
  std::vector<BossModeStage> _stages;
};

class MetagameBossModeClient final {
 public:
  MetagameBossModeClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                         std::shared_ptr<const IRewardClaimer> rewards, const std::string& playerId,
                         const std::string& eventId)
      : _queue(std::move(queue)),
        _rewards(std::move(rewards)),
        _pendingWinKey("boss_mode_unheard_win_" + playerId + "_" + eventId) {}

  // Both return true if a reward waits for the player, and never fail. A win that couldn't be reported is
  // kept on the device until ReportUnacknowledgedWin is called for the same player and event.
  core::Task<bool> CompleteStage(int32_t stage);
  core::Task<bool> ReportUnacknowledgedWin();
  core::Task<RewardList> ClaimReward();      // skips unreadable entries
  void StartMatch() { Tell("startMatch"); }  // also uses up one of the player's strings
  void ConsumeEnergyDrink() { Tell("consumeEnergyDrink"); }
  // These report a match to the back end. `match` is made by BossModeMatchAnalyticsParameters.
  void MatchStarted(const json::Value& match) { Tell("matchStarted", match); }
  // With a `result` from match::ReportOf, the match appears in the player's match log. Null if the result is
  // unknown.
  void MatchFinished(json::Value match, const json::Value& result);

 private:
  void Tell(const std::string& method, const json::Value& parameters = json::Object());
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<const IRewardClaimer> _rewards;
  const std::string _pendingWinKey;  // the preference that keeps the stage of an unreported win
};

}  // namespace metagame
