#pragma once

#include "metagame/matchmaking/matchmaking_client.h"
#include "metagame/social/metagame_battle_requests_cache.h"

namespace metagame {

// Challenges friends:
//
//   const auto match = requests->WaitForMatch();  // first: the match may begin at once
//   co_await requests->SendAcceptRequest(matchId);
//   Play(co_await match);
//
// Keeps the cache up to date as long as it exists.
class MetagameBattleRequestsClient final : public core::Object {
 public:
  MetagameBattleRequestsClient(MatchmakingClient::Services services,
                               std::shared_ptr<MetagameBattlesRequestCache> cache);
  ~MetagameBattleRequestsClient();

  core::Event<const BattleRequestInfo&> ReceivedRequest;
  core::Event<const std::optional<BattleRequestInfo>&> ReceivedCancel;  // nullopt if it wasn't in the cache

  const std::vector<BattleRequestInfo>& GetRequests() const { return _cache->GetRequests(); }

  core::Task<BattleRequestInfo> SendRequestMatch(std::string opponentId, int32_t levelCap, std::string tourId,
                                                 bool allowAllStrings);
  core::Task<> SendAcceptRequest(std::string matchId);
  // With `unlessAwaited`, the request stays open if the player waits for its match on another device. Set it
  // for requests that are left over when the game starts.
  core::Task<> SendCancelRequest(std::string matchId, bool unlessAwaited = false);
  core::Task<> MuteFriendlyMatches();  // for the rest of the day

  // Ends with the next match, or is cancelled. It may never end, as the friend must join, too.
  core::Task<FoundMatch> WaitForMatch();
  void CancelWaitForMatch();

 private:
  const MatchmakingClient::Services _services;
  const std::shared_ptr<MetagameBattlesRequestCache> _cache;
};

}  // namespace metagame
