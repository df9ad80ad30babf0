#pragma once

#include "metagame/events/tournament_cache.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "metagame/regions/region_cache.h"

namespace metagame {

struct BullseyeMatchInfo;

// All requests about events. The events cache applies the changes in their answers.
class MetagameEventsClient final {
 public:
  MetagameEventsClient(std::shared_ptr<net::IMetagameAsyncClientQueue> queue,
                       std::shared_ptr<net::IMetagameClient> client,
                       std::shared_ptr<const MetagameRegionCache> regions)
      : Tournaments(queue),
        _queue(std::move(queue)),
        _client(std::move(client)),
        _regions(std::move(regions)) {}
  ~MetagameEventsClient();
  MetagameEventsClient(const MetagameEventsClient&) = delete;

  MetagameTournamentClient Tournaments;

  // `accessToken` may be the only thing by which the back end can identify the player. Empty if there is
  // none.
  core::Task<json::Value> GetVisibleEvents(const std::string& accessToken) const;
  // Loads the data of one kind of event. Some kinds have data only while such an event is running.
  static bool ShouldUpdateEventOfType(MetagameEventType type, const EventsList& events);
  core::Task<json::Value> GetEventOfType(MetagameEventType type, const std::string& accessToken) const;
  void SubscribeToBullseye(std::function<void(const json::Value& data)> updated);

  core::Task<json::Value> ClaimTournamentRewards(const std::string& tournamentId,
                                                 TournamentRoundType round) const;
  core::Task<TournamentScoreCard> GetTournamentScoreCard(const std::string& playerPublicId,
                                                         const std::string& tournamentId) const;
  core::Task<json::Value> BullseyeClaimReward(int32_t gameMode, int32_t rewardIndex) const;

  // Minigames, by type: "pop_a_barrel", "free_kick" or "super_bullseye". The first two functions end when the
  // back end has found a server for the match.
  core::Task<BullseyeMatchInfo> MiniGamePlay(std::string minigameType) const;
  core::Task<BullseyeMatchInfo> MiniGameContinue(
      int32_t extraRounds, std::function<void(const json::Value& answer)> continued) const;
  core::Task<json::Value> MiniGameStart(const std::string& minigameType, bool isContinue,
                                        int32_t extraRounds) const;
  core::Task<json::Value> MiniGameRejoin(const std::string& minigameType) const;
  // `report` describes the match, and contains the minigame's type.
  core::Task<> MiniGameTrackProgress(const json::Value& report) const;
  core::Task<MinigameFinishedMatch> MiniGameFinish(const json::Value& report) const;
  core::Task<json::Value> MiniGameClaimReward() const;
  core::Task<RewardList> MiniGameClaimMilestoneRewards(const std::string& minigameType,
                                                       int32_t milestoneXP) const;

 private:
  core::Task<json::Value> Ask(const std::string& route,
                              const json::Value& parameters = json::Object()) const {
    return _queue->RequestOffQueueAsync(route, parameters);
  }
  core::Task<BullseyeMatchInfo> FindMatch(const char* route, json::Value parameters,
                                          std::function<void(const json::Value& answer)> answered) const;

  const std::shared_ptr<net::IMetagameAsyncClientQueue> _queue;
  const std::shared_ptr<net::IMetagameClient> _client;
  const std::shared_ptr<const MetagameRegionCache> _regions;
  bool _isSubscribed = false;
};

}  // namespace metagame
