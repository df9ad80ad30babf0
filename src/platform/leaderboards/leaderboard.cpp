/*
 * Fetches members and sets scores through the RostrelApi, and keeps successful results in the
 * cache, from which Find answers without a request. Both coroutines take the board by value: their
 * copy keeps the API and the cache alive even if the Leaderboard that started them is gone before
 * the answer comes.
 */
#include "platform/leaderboards/leaderboard.h"

#include "platform/leaderboards/rostrel_api.h"
#include "platform/leaderboards/rostrel_cache.h"

namespace platform {

using Kind = LeaderboardQuery::Kind;

core::Task<Result<LeaderboardMembers>> LeaderboardAccess::Fetch(LeaderboardAccess board,
                                                                LeaderboardQuery query) {
  constexpr int32_t largestPage = 100;
  // Queries by id leave PageSize at 0, so the range applies to the other two kinds alone.
  const bool hasPages = query.Whom == Kind::AroundEntity || query.Whom == Kind::Top;
  if (hasPages && (query.PageSize < 1 || query.PageSize > largestPage))
    co_return Result<LeaderboardMembers>::Error(core::OutOfRange("page size must be between 1 and 100"));
  const Result<LeaderboardMembers> result = co_await board.Api->GetMembers(board.LeaderboardId, query);
  if (!result.IsSuccessful()) co_return result;
  const LeaderboardMembers& members = result.Value();
  // Returning before Store means that an empty answer doesn't replace what was cached earlier.
  if (members.empty()) co_return Result<LeaderboardMembers>::Error(LeaderboardException::NotFound());
  if (query.Whom == Kind::Entity) query.Ids = {members.front().id};
  if (query.Whom == Kind::Entities) {  // the service may not know all of them
    query.Ids.clear();
    // Asked for a, b and c, the service may return a and c; the result is then stored under the
    // ids a and c.
    for (const LeaderboardMember& member : members) query.Ids.push_back(member.id);
  }
  board.Cache->Store(board.LeaderboardId, board.MetadataType, query,
                     query.Whom == Kind::Entity ? LeaderboardMembers{members.front()} : members);
  co_return result;
}

core::Task<Result<LeaderboardMembers>> LeaderboardAccess::UpsertScore(LeaderboardAccess board,
                                                                      std::string entityId, int64_t score,
                                                                      int32_t scoreTtlInSeconds) {
  const auto update =
      co_await board.Api->UpsertScore(board.LeaderboardId, entityId, score, scoreTtlInSeconds);
  if (!update.IsSuccessful()) co_return Result<LeaderboardMembers>::Error(update.Exception());
  // An answer about another member, or one without an id, counts as not found and leaves the cache
  // alone.
  if (update.Value().id != entityId)
    co_return Result<LeaderboardMembers>::Error(LeaderboardException::NotFound());
  const LeaderboardQuery query{Kind::Entity, {entityId}};
  const LeaderboardMembers* const known = board.Find(query);
  // The update brings a rank but no metadata, so that is taken from the cached member. With score
  // 100 and rank 8 cached, sending 250 and getting rank 3 stores 250 and 3 beside the old
  // metadata. The member is copied before Store, which may change what the pointer refers to.
  LeaderboardMember member = known && !known->empty() ? known->front() : LeaderboardMember();
  member.id = entityId;
  member.score = score;
  member.rank = update.Value().rank;
  board.Cache->Store(board.LeaderboardId, board.MetadataType, query, {member});
  co_return Result<LeaderboardMembers>({member});
}

const LeaderboardMembers* LeaderboardAccess::Find(const LeaderboardQuery& query) const {
  return Cache->Find(LeaderboardId, MetadataType, query);
}

}  // namespace platform
