#pragma once

#include "engine/core/fields.h"
#include "engine/core/task.h"
#include "platform/leaderboards/leaderboard_records.h"

namespace platform {

class RostrelApi;
class RostrelCache;

// The part of a leaderboard that doesn't depend on the type of its members' metadata.
struct LeaderboardAccess {
  std::string LeaderboardId, MetadataType;
  std::shared_ptr<const RostrelApi> Api;
  std::shared_ptr<RostrelCache> Cache;

  static core::Task<Result<LeaderboardMembers>> Fetch(LeaderboardAccess board, LeaderboardQuery query);
  static core::Task<Result<LeaderboardMembers>> UpsertScore(LeaderboardAccess board, std::string entityId,
                                                            int64_t score, int32_t scoreTtlInSeconds);
  const LeaderboardMembers* Find(const LeaderboardQuery& query) const;  // null if not cached
};

// One leaderboard. The metadata that the service has of its members is read as a T. With void, members have
// no metadata.
//
//   const auto board = platform->Leaderboards->Fetch<Profile>("weekly");
//   const auto top = co_await board.FetchTopEntities(50);   // top.Value()[0].metadata.Name
//
// The methods TryGetCached… return at once what was fetched before, even after a restart. Pages have 1 to
// 100 members.
template <class T = void>
class Leaderboard {
 public:
  using Member = Entity<T>;
  using Members = std::vector<Member>;

  explicit Leaderboard(LeaderboardAccess access) : _access(std::move(access)) {}

  core::Task<Result<Member>> FetchEntity(std::string entityId) const {
    return First(LeaderboardAccess::Fetch(_access, One(std::move(entityId))));
  }
  core::Task<Result<Members>> FetchEntities(std::vector<std::string> entityIds) const {
    return All(LeaderboardAccess::Fetch(_access, Some(std::move(entityIds))));
  }
  core::Task<Result<Members>> FetchEntitiesAroundEntity(std::string entityId, int32_t pageSize) const {
    return All(LeaderboardAccess::Fetch(_access, Around(std::move(entityId), pageSize)));
  }
  core::Task<Result<Members>> FetchTopEntities(int32_t pageSize) const {
    return All(LeaderboardAccess::Fetch(_access, Top(pageSize)));
  }

  std::optional<Member> TryGetCachedEntity(std::string entityId) const {
    const auto members = Cached(One(std::move(entityId)));
    return members && !members->empty() ? std::optional(members->front()) : std::nullopt;
  }
  std::optional<Members> TryGetCachedEntities(std::vector<std::string> entityIds) const {
    return Cached(Some(std::move(entityIds)));
  }
  std::optional<Members> TryGetCachedEntitiesAroundEntity(std::string entityId, int32_t pageSize) const {
    return Cached(Around(std::move(entityId), pageSize));
  }
  std::optional<Members> TryGetCachedTopEntities(int32_t pageSize) const { return Cached(Top(pageSize)); }

  // Returns the metadata that FetchEntity last got for this member. -1 lets the service decide when the score
  // expires.
  core::Task<Result<Member>> UpsertScore(std::string entityId, int64_t score,
                                         int32_t scoreTtlInSeconds = -1) const {
    return First(LeaderboardAccess::UpsertScore(_access, std::move(entityId), score, scoreTtlInSeconds));
  }

 private:
  using Kind = LeaderboardQuery::Kind;
  static LeaderboardQuery One(std::string id) { return {Kind::Entity, {std::move(id)}}; }
  static LeaderboardQuery Some(std::vector<std::string> ids) { return {Kind::Entities, std::move(ids)}; }
  static LeaderboardQuery Around(std::string id, int32_t size) {
    return {Kind::AroundEntity, {std::move(id)}, size};
  }
  static LeaderboardQuery Top(int32_t size) { return {Kind::Top, {}, size}; }

  // Throws a core::Error when the metadata is no T.
  static Members Read(const LeaderboardMembers& members) {
    Members all;
    for (const LeaderboardMember& member : members) {
      Member& one = all.emplace_back();
      static_cast<Entity<>&>(one) = member;
      if constexpr (!std::is_void_v<T>)
        if (!member.metadata.IsNull())
          one.metadata = json::Read<T>(member.metadata, json::Lenient, "metadata");
    }
    return all;
  }

  std::optional<Members> Cached(const LeaderboardQuery& query) const {
    const LeaderboardMembers* const members = _access.Find(query);
    if (members) try {
        return Read(*members);
      } catch (const core::Error&) {  // stored by a version of the game whose T differs
      }
    return std::nullopt;
  }

  static core::Task<Result<Members>> All(core::Task<Result<LeaderboardMembers>> fetch) {
    const Result<LeaderboardMembers> result = co_await fetch;
    if (!result.IsSuccessful()) co_return Result<Members>::Error(result.Exception());
    try {
      co_return Result<Members>(Read(result.Value()));
    } catch (const core::Error&) {
      co_return Result<Members>::Error(LeaderboardException::NotFound());
    }
  }
  static core::Task<Result<Member>> First(core::Task<Result<LeaderboardMembers>> fetch) {
    const Result<Members> result = co_await All(std::move(fetch));
    if (!result.IsSuccessful()) co_return Result<Member>::Error(result.Exception());
    co_return Result<Member>(result.Value().front());
  }

  LeaderboardAccess _access;
};

}  // namespace platform
