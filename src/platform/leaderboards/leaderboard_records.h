#pragma once

#include "engine/core/json.h"
#include "platform/api/result.h"

namespace platform {

// A member of a leaderboard, with the metadata that the service has of them, read as a T. Comparisons look
// only at the ids, not at the scores.
template <class T = void>
struct Entity;

template <>
struct Entity<void> {
  std::string id;  // the member's public id
  int64_t score = 0;
  int32_t rank = 0;  // from 1

  auto operator<=>(const Entity& other) const { return id <=> other.id; }
  bool operator==(const Entity& other) const { return id == other.id; }
};

template <class T>
struct Entity : Entity<> {
  T metadata{};
};

class LeaderboardException final : public core::Error {
 public:
  static LeaderboardException Unauthorized(ExceptionPtr inner = nullptr) {
    return {"unauthorized access", 401, std::move(inner)};
  }
  static LeaderboardException NotFound(ExceptionPtr inner = nullptr) {
    return {"success on communication, but no entity was found", 404, std::move(inner)};
  }
  static LeaderboardException BadRequest() { return {"bad request", 400}; }
  static LeaderboardException InternalServerError(ExceptionPtr inner = nullptr) {
    return {"internal server error", 500, std::move(inner)};
  }
  static LeaderboardException Unknown(const std::string& message, int32_t statusCode,
                                      ExceptionPtr inner = nullptr) {
    return {"unknown error\n" + message, statusCode, std::move(inner)};
  }

  int32_t StatusCode;           // of HTTP
  ExceptionPtr InnerException;  // why the answer couldn't be parsed; null if it could

 private:
  LeaderboardException(const std::string& message, int32_t statusCode, ExceptionPtr inner = nullptr)
      : Error(message), StatusCode(statusCode), InnerException(std::move(inner)) {}
};

// Which members of a leaderboard are asked for.
struct LeaderboardQuery {
  enum class Kind { Entity, Entities, AroundEntity, Top };

  Kind Whom = Kind::Top;
  std::vector<std::string> Ids;  // of Entity or Entities; for AroundEntity, the one in the middle
  int32_t PageSize = 0;          // for AroundEntity and Top
};

// Members as the service returns them, with their metadata as JSON.
using LeaderboardMember = Entity<json::Value>;
using LeaderboardMembers = std::vector<LeaderboardMember>;

}  // namespace platform
