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
// Keeps the cache up to date while it stands.
class MetagameBattleRequestsClient final : public core::Object {
 public:
  MetagameBattleRequestsClient(MatchmakingClient::Services services,
                               std::shared_ptr<MetagameBattlesRequestCache> cache);
  ~MetagameBattleRequestsClient();

  core::Event<const BattleRequestInfo&> ReceivedRequest;
  core::Event<const std::optional<BattleRequestInfo>&> ReceivedCancel;  // none: it wasn't known here

  const std::vector<BattleRequestInfo>& GetRequests() const { return _cache->GetRequests(); }

  core::Task<BattleRequestInfo> SendRequestMatch(std::string opponentId, int32_t levelCap, std::string tourId,
                                                 bool allowAllStrings);
  core::Task<> SendAcceptRequest(std::string matchId);
  // Unless he waits for it on another device: for what is left over at the start.
  core::Task<> SendCancelRequest(std::string matchId, bool unlessAwaited = false);
  core::Task<> MuteFriendlyMatches();  // for today

  // Ends with the next match, or as cancelled. It may never come: the friend must join, too.
  core::Task<FoundMatch> WaitForMatch();
  void CancelWaitForMatch();

 private:
  const MatchmakingClient::Services _services;
  const std::shared_ptr<MetagameBattlesRequestCache> _cache;
};

}  // namespace metagame
