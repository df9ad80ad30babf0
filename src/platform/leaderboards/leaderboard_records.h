#pragma once

#include "engine/core/json.h"
#include "platform/api/result.h"

namespace platform {

// A member of a leaderboard. The service may know more of him: that is his metadata, read as a T. Members are ordered
// by their ids, whatever their scores.
template <class T = void>
struct Entity;

template <>
struct Entity<void> {
  std::string id;  // public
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
  ExceptionPtr InnerException;  // why the answer couldn't be read; null: it could

 private:
  LeaderboardException(const std::string& message, int32_t statusCode, ExceptionPtr inner = nullptr)
      : Error(message), StatusCode(statusCode), InnerException(std::move(inner)) {}
};

// Whom one wants to know of, on one leaderboard.
struct LeaderboardQuery {
  enum class Kind { Entity, Entities, AroundEntity, Top };

  Kind Whom = Kind::Top;
  std::vector<std::string> Ids;  // of those, or of the one in the middle
  int32_t PageSize = 0;          // of the last two
};

// As the service tells them, the metadata unread.
using LeaderboardMember = Entity<json::Value>;
using LeaderboardMembers = std::vector<LeaderboardMember>;

}  // namespace platform
