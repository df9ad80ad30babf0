/*
 * Offers the clan operations as typed calls on top of a small JSON layer. The public requests
 * answer with a Result of model types, while the private helpers deal in plain JSON, and Get is a
 * shorthand that ends in Ask. SyncPlayer has to succeed before Config says anything useful, since
 * the rules start out as defaults.
 */
#pragma once

#include "platform/accounts/authentication_gate.h"
#include "platform/clans/clans_model.h"

namespace platform {

// The clans' web services. Requests wait until the player is authenticated. Errors are ClanErrors.
class ClansApi final : public core::Object {
 public:
  ClansApi(std::shared_ptr<IPlatformNetworking> networking,
           std::shared_ptr<const Identification> identification,
           std::shared_ptr<const AuthenticationGate> gate);

  core::Task<Result<ClansPlayer>> SyncPlayer();  // also loads Config()
  const GameClanConfig& Config() const { return *_config; }

  // Arguments come by value here and below, so a task that still waits for authentication does not
  // depend on the caller's variables.
  core::Task<Result<Clan>> CreateClan(Clan clan) const;
  core::Task<Result<>> UpdateClan(Clan clan) const;
  core::Task<Result<Clan>> GetClan(std::string clanId) const;
  core::Task<Result<std::vector<ClanSummary>>> SearchClans(std::string name) const;
  core::Task<Result<std::vector<ClanSummary>>> GetRecommendation(ClanRecommendationFilter filter) const;
  core::Task<Result<JoinClanResult>> JoinClan(std::string clanId, std::string membershipLevel,
                                              std::string message) const;
  core::Task<Result<bool>> LeaveClan(std::string clanId) const;  // true if the player owned the clan

  // `what` is the change for a member or an applicant, such as "promote".
  core::Task<Result<>> ChangeMembership(std::string clanId, std::string what, std::string userId) const;
  core::Task<Result<>> TransferOwnership(std::string clanId, std::string userId) const;

  core::Task<Result<std::vector<ClanMembership>>> GetMemberships(std::string userId) const;
  core::Task<Result<std::vector<ClanMembershipRequest>>> GetRequestsOf(std::string userId) const;
  core::Task<Result<std::vector<ClanMembershipRequest>>> GetRequestsTo(std::string clanId) const;

 private:
  // Not a coroutine itself: Ask copies the path before Get returns, so a temporary string may be
  // passed despite the reference.
  core::Task<Result<json::Value>> Get(const std::string& path) const {
    return Ask(HTTPMethod::Get, path, {});
  }
  core::Task<Result<json::Value>> Ask(HTTPMethod method, std::string path, json::Value body) const;
  core::Task<Result<json::Value>> AskOfClan(HTTPMethod method, std::string clanId, std::string path,
                                            json::Value body) const;
  json::Value BodyFor(const Clan& clan) const;
  // Read anew at each call, so it follows a change of account.
  std::string Self() const { return _identification->Player.AccountId; }

  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<const AuthenticationGate> _gate;
  // The pointer is const but its target is not: the rules change in place, and a reference from
  // Config() holds as long as this object.
  const std::shared_ptr<GameClanConfig> _config = std::make_shared<GameClanConfig>();
};

}  // namespace platform
