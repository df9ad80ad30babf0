/*
 * Turns the back end's match history into entries seen from the local player's side and keeps them
 * for a short time. GetBattleLogs asks for new data only when the cache has expired. UpdateCache
 * reads the answer into the private structs below, reduces each team to one player, puts the local
 * player's side first and then replaces the history.
 */
#include "metagame/social/battle_log.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/model/matches/metagame_tour_configs.h"

namespace metagame {
namespace {

struct MatchReward {
  int32_t softCurrency = 0, trophies = 0;
};
// Inherits the player's fields so that they can be read straight from JSON. The nested reward is
// kept apart here, and UpdateCache flattens it into CoinsReward and TrophiesReward.
struct Member : BattleLogPlayer {
  MatchReward reward;
};
struct Match {
  std::vector<Member> winnerTeam, loserTeam;
  std::vector<std::string> forfeiters;
  std::string createdAt, replayUrl, matchId, tournamentId;
  int32_t winnerPoints = 0, loserPoints = 0;
  bool isBossMode = false;
  json::Value tournamentMetadata;
};
struct Answer {
  std::vector<Match> matchHistory;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::BattleLogItem, {"id", &R::Id}, {"level", &R::Level})
FIELDS(metagame::BattleLogBooster, {"id", &R::Id}, {"amountAvailable", &R::AmountAvailable, Optional},
       {"amountConsumed", &R::AmountConsumed, Optional})
FIELDS(metagame::BattleLogSignatureMove, {"id", &R::Id, Optional}, {"level", &R::Level, Optional})
FIELDS(metagame::BattleLogPlayerClub, {"name", &R::Name, Optional}, {"badge", &R::Badge, Optional},
       {"division", &R::Division, Optional})
FIELDS(metagame::MatchReward, {"softCurrency", &R::softCurrency, Optional},
       {"trophies", &R::trophies, Optional})
FIELDS(metagame::Member, {"publicId", &R::Id}, {"tourId", &R::TourId}, {"name", &R::Name},
       {"vipTier", &R::VipTier}, {"trophies", &R::Trophies, Optional}, {"items", &R::Deck},
       {"reward", &R::reward, Optional}, {"club", &R::Club, Optional}, {"boosters", &R::Boosters},
       {"signatureMove", &R::SignatureMove, Optional}, {"isGrandTourMatch", &R::IsGrandTourMatch, Optional},
       {"isStarChampion", &R::IsStarChampion, Optional})
FIELDS(metagame::Match, {"winnerTeam", &R::winnerTeam}, {"loserTeam", &R::loserTeam},
       {"forfeiters", &R::forfeiters, Optional}, {"createdAt", &R::createdAt},
       {"replayUrl", &R::replayUrl, Optional}, {"matchId", &R::matchId},
       {"tournamentId", &R::tournamentId, Optional}, {"winnerPoints", &R::winnerPoints},
       {"loserPoints", &R::loserPoints}, {"tournamentMetadata", &R::tournamentMetadata, Optional},
       {"isBossMode", &R::isBossMode, Optional})
FIELDS(metagame::Answer, {"matchHistory", &R::matchHistory, Optional})

namespace metagame {

bool BattleLogEntry::IsTournament() const {
  return !TournamentId.empty() && !foundation::IsEmptyUuid(TournamentId);
}
// Judged by the local player's tour, as Player is that side once UpdateCache has sorted the two.
bool BattleLogEntry::IsClubSlam() const { return ClubSlamCourtExtensions::IsClubSlamCourt(Player.TourId); }

bool MetagameBattleLogCache::Expired() const {
  constexpr int64_t holds = 30;  // seconds
  // With an update at 1000, the log still holds at 1030 and has expired at 1031. A cache that was
  // never filled counts as expired.
  return !_lastUpdate || *_lastUpdate + holds < _services.Clock->Now();
}

void MetagameBattleLogCache::UpdateCache(const json::Value& answer) {
  _lastUpdate = _services.Clock->Now();
  const bool hasGrandTour = _services.Configuration->RemoteConfiguration().GrandTourConfiguration.Enabled;
  const auto sideOf = [&](const std::vector<Member>& team) {
    // Guards back() below, which must not be called on an empty vector. The exception ends the
    // whole update, not just this match.
    if (team.empty()) throw core::Format("nobody has played a match of the log");
    // Only the last member of a team stands for its side in the log.
    const Member& member = team.back();
    // Copies just the BattleLogPlayer part, so the rewards have to be carried over by hand.
    BattleLogPlayer side = member;
    side.CoinsReward = member.reward.softCurrency;
    side.TrophiesReward = member.reward.trophies;
    // The match's own flag counts only while the grand tour is enabled remotely.
    side.IsGrandTourMatch = hasGrandTour && member.IsGrandTourMatch;
    side.IsOnGrandTour =
        _services.TrophyRoadCache && _services.TrophyRoadCache->IsCharacterTrophiesOnGrandTour(side.Trophies);
    return side;
  };
  // Filled apart from _battleHistory, so that an exception halfway leaves the earlier history
  // whole.
  std::vector<BattleLogEntry> history;
  for (const Match& match : json::Read<Answer>(answer, json::Complete, "match history").matchHistory) {
    BattleLogPlayer winner = sideOf(match.winnerTeam), loser = sideOf(match.loserTeam);
    // The entry starts out from the winner's point of view. Victory holds only if the winner's id
    // is the local player's; with any other winner the match is taken as a loss.
    BattleLogEntry entry{.MatchReplayUrl = match.replayUrl,
                         .MatchId = match.matchId,
                         .CreatedAt = match.createdAt,
                         .Victory = winner.Id == _services.PlayerCache->PublicId(),
                         .PlayerTeamScore = match.winnerPoints,
                         .OpponentTeamScore = match.loserPoints,
                         .TournamentId = match.tournamentId,
                         .IsBossMode = match.isBossMode};
    // A forfeit by either side counts. The ids are needed here, so this must come before the
    // players are moved into the entry.
    entry.IsForfeit = std::ranges::any_of(
        match.forfeiters, [&](const std::string& id) { return id == winner.Id || id == loser.Id; });
    // Turns a lost match round: at 7 to 4 for the winner, PlayerTeamScore becomes 4 and
    // OpponentTeamScore 7, and the players change places likewise.
    if (!entry.Victory) {
      std::swap(winner, loser);
      std::swap(entry.PlayerTeamScore, entry.OpponentTeamScore);
    }
    entry.Player = std::move(winner);
    entry.Opponent = std::move(loser);
    // Needs entry.Player, so it has to follow the swap and the move.
    if (_services.TourConfig->TourExists(entry.Player.TourId))
      entry.TourNumber = _services.TourConfig->GetTourById(entry.Player.TourId).TourNumber;
    // Matches without such metadata keep a default Asset.
    if (match.tournamentMetadata.IsObject())
      entry.TournamentCustomization = Asset::Read(match.tournamentMetadata["customization"]);
    history.push_back(std::move(entry));
  }
  _battleHistory = std::move(history);
}

core::Task<std::vector<BattleLogEntry>> MetagameBattleLogClient::GetBattleLogs(core::CancelToken token) {
  // Keeps the cache alive during the wait, even if the client is destroyed.
  const auto cache = _battleLogCache;
  const net::MetagameClientQueueRequestOptions options{.Cancel = std::move(token)};
  if (cache->Expired())
    cache->UpdateCache(
        co_await _queue->RequestOffQueueAsync("metagame.matchHandler.matchHistory", json::Object(), options));
  // The caller gets a copy of the history, which later updates don't change.
  co_return cache->GetHistory();
}

}  // namespace metagame
