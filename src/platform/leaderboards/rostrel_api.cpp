/*
 * Talks to the leaderboard service over HTTP. Each call builds a request for one board, waits for
 * the authentication gate, sends the request and has LeaderboardErrorOf turn the status into
 * either no error or a LeaderboardException. Failures that the service answers with thus come back
 * as Results. Caching and the check that the right members came back are left to
 * LeaderboardAccess.
 */
#include "platform/leaderboards/rostrel_api.h"

#include "engine/core/text.h"
#include "engine/http/url.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

namespace platform {

struct RostrelResponse {
  LeaderboardMembers members;
  // Used only in the message for statuses that have no exception of their own.
  std::string reason;
};

// Sent as the body of a score update, such as {"score": 250}; the member's id is in the path
// instead.
struct RostrelMemberBody {
  int64_t score = 0;
};

struct RostrelUpsertScoreResponse {
  RostrelApi::EntityUpdate entityUpdate;
};

}  // namespace platform

// These tables tie the structs to their JSON names. A member takes id, score and rank from the
// table of its base, so a change there also affects LeaderboardMember.
FIELDS(platform::Entity<>, {"id", &R::id, json::Plain, "publicID"}, {"score", &R::score}, {"rank", &R::rank})
FIELDS(platform::LeaderboardMember, {json::BaseFields<platform::Entity<>>()}, {"metadata", &R::metadata})
FIELDS(platform::RostrelResponse, {"members", &R::members}, {"reason", &R::reason})
FIELDS(platform::RostrelMemberBody, {"score", &R::score})
FIELDS(platform::RostrelApi::EntityUpdate, {"id", &R::id, json::Plain, "publicID"}, {"rank", &R::rank},
       {"expireAt", &R::expireAt}, {"previousRank", &R::previousRank})
FIELDS(platform::RostrelUpsertScoreResponse, {"entityUpdate", &R::entityUpdate})

namespace platform {

RostrelApi::RostrelApi(std::shared_ptr<IPlatformNetworking> networking,
                       std::shared_ptr<const AuthenticationGate> gate,
                       std::shared_ptr<IPlatformLogger> logger)
    : _networking(std::move(networking)), _gate(std::move(gate)), _logger(std::move(logger)) {}

// The board's id is encoded here, so "week 1" becomes /l/week%201. The path is appended as it is,
// and callers must encode the ids they put in it.
static NetworkRequest BoardRequest(HTTPMethod method, const std::string& leaderboardId,
                                   const std::string& path) {
  return {.Method = method,
          .Url = ServiceUrl(PlatformServiceHosts().LeaderboardsHost) + "/l/" +
                 http::PercentEncoded(leaderboardId) + path};
}

static NetworkRequest MembersRequest(const std::string& leaderboardId, const LeaderboardQuery& query) {
  using Kind = LeaderboardQuery::Kind;
  const auto get = [&](const std::string& path, const char* name, std::string value) {
    NetworkRequest request = BoardRequest(HTTPMethod::Get, leaderboardId, path);
    request.QueryParameters = {{name, std::move(value)}};
    return request;
  };
  const std::string pageSize = std::to_string(query.PageSize);
  // For the board "weekly", the top 50 are at /l/weekly/top/1 with pageSize=50, and ten members
  // around p7 at /l/weekly/members/p7/around with pageSize=10. One or several ids share the last
  // form, with ids=p7 or ids=p7,p9. For AroundEntity, at(0) throws if there is no id.
  switch (query.Whom) {
    case Kind::Top: return get("/top/1", "pageSize", pageSize);
    case Kind::AroundEntity:
      return get("/members/" + http::PercentEncoded(query.Ids.at(0)) + "/around", "pageSize", pageSize);
    default: return get("/members", "ids", core::Join(query.Ids, ","));
  }
}

// Only 200 means success; even another 2xx status becomes Unknown. An empty member list with 200
// is no error at this level, but LeaderboardAccess::Fetch makes it NotFound.
static std::optional<LeaderboardException> LeaderboardErrorOf(const NetworkResponse& response,
                                                              const std::string& reason) {
  const ExceptionPtr& unreadable = response.DeserializationException;
  switch (response.StatusCode) {
    case 200: return std::nullopt;
    case 400: return LeaderboardException::BadRequest();
    case 401: return LeaderboardException::Unauthorized(unreadable);
    case 404: return LeaderboardException::NotFound(unreadable);
    case 500: return LeaderboardException::InternalServerError(unreadable);
    default:
      return LeaderboardException::Unknown(reason + (response.Error ? response.Error->Message : ""),
                                           response.StatusCode, unreadable);
  }
}

core::Task<Result<LeaderboardMembers>> RostrelApi::GetMembers(std::string leaderboardId,
                                                              LeaderboardQuery query) const {
  // Nothing is sent until the gate opens. The coroutine uses this object after being suspended, so
  // the caller must keep it alive, as LeaderboardAccess does with its shared pointer.
  co_await _gate->Opened();
  const auto response =
      co_await _networking->SendRequestAsync<RostrelResponse>(MembersRequest(leaderboardId, query));
  // The line break separates the service's reason from the network error. A 503 with reason "busy"
  // and error "timeout" gives "unknown error", "busy" and "timeout" on three lines.
  const auto error = LeaderboardErrorOf(response, response.Data.reason + "\n");
  if (!error) co_return Result<LeaderboardMembers>(response.Data.members);
  _logger->LogError("Leaderboards request failed: HTTP {0}; {1}",
                    {response.StatusCode, response.Error ? response.Error->Message : ""});
  co_return Result<LeaderboardMembers>::Error(*error);
}

core::Task<Result<RostrelApi::EntityUpdate>> RostrelApi::UpsertScore(std::string leaderboardId,
                                                                     std::string entityId, int64_t score,
                                                                     int32_t scoreTtlInSeconds) const {
  NetworkRequest request =
      BoardRequest(HTTPMethod::Put, leaderboardId, "/members/" + http::PercentEncoded(entityId) + "/score");
  request.Body = JsonBody(RostrelMemberBody{score});
  // With -1 the parameter is left out and the service decides on the expiry; other values are sent
  // unchanged, so 3600 becomes scoreTTL=3600.
  if (scoreTtlInSeconds != -1) request.QueryParameters = {{"scoreTTL", std::to_string(scoreTtlInSeconds)}};
  co_await _gate->Opened();
  const auto response =
      co_await _networking->SendRequestAsync<RostrelUpsertScoreResponse>(std::move(request));
  // This response type has no reason field, so an unknown status is described by the network error
  // alone.
  if (const auto error = LeaderboardErrorOf(response, "")) co_return Result<EntityUpdate>::Error(*error);
  co_return Result<EntityUpdate>(response.Data.entityUpdate);
}

}  // namespace platform
