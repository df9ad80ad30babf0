#pragma once

#include "engine/core/date_time.h"
#include "platform/accounts/authentication_gate.h"
#include "platform/api/analytics.h"
#include "platform/api/service_options.h"
#include "platform/api/service_records.h"

namespace platform {

class DeepLinkService;

struct Relationships {
  struct Friend {
    std::string AccountId;
    core::DateTime Since;
  };
  struct Invite {
    std::string AccountId;
  };
  struct Block {
    std::string AccountId;
    core::DateTime Since;
  };

  std::vector<Friend> Friends;
  std::vector<Invite> Outgoing, Incoming;
  std::vector<Block> Blocks;
};

template <class T>
struct Paginated {
  T Items;
  std::string NextCursor;  // for the next page; empty: there is none
};

// What an invite link carries.
struct InviteToken {
  std::string token;
};

// The player's friends, by account id. Players become friends by invites, or by a link that the player sends
// to anybody:
//
//   const Result<std::string> link = co_await friends->GenerateInviteLink(true);   // on the clipboard, too
//
// Whoever opens the link becomes the player's friend, as soon as they are authenticated.
class FriendsService final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<PlatformAccountManager> Accounts;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<DeepLinkService> DeepLink;
    std::shared_ptr<IAnalytics> Analytics;  // may be null
    std::shared_ptr<IPlatformLogger> Logger;
  };
  FriendsService(Services services, FriendsOptions options);

  core::Task<Result<std::string>> GenerateInviteLink(bool copyToClipboard);

  core::Task<Result<Paginated<Relationships>>> ListAllRelationships(std::string nextCursor = {});

  core::Task<Result<>> CreateRelationshipInvite(std::string accountId) {
    return Tell("/invites/create", std::move(accountId),
                {"create relationship invite", "created relationship invite"});
  }
  core::Task<Result<FriendshipStarted>> AcceptRelationshipInvite(std::string accountId);
  core::Task<Result<>> CancelRelationshipInvite(std::string accountId) {
    return Tell("/invites/cancel", std::move(accountId),
                {"cancel relationship invite", "cancelled relationship invite"});
  }
  core::Task<Result<>> RejectRelationshipInvite(std::string accountId) {
    return Tell("/invites/reject", std::move(accountId),
                {"reject relationship invite", "rejected relationship invite"});
  }
  core::Task<Result<>> DestroyFriendRelationship(std::string accountId) {
    return Tell("/friends/destroy", std::move(accountId), {"destroy friendship", "destroyed friendship"});
  }
  core::Task<Result<>> CreateBlockRelationship(std::string accountId) {
    return Tell("/blocks/create", std::move(accountId), {"create block", "created block relationship"});
  }
  core::Task<Result<>> DestroyBlockRelationship(std::string accountId) {
    return Tell("/blocks/destroy", std::move(accountId), {"destroy block", "destroyed block relationship"});
  }

 private:
  struct LogTexts {  // for the log: "Failed to ...", "Successfully ..."
    const char *Wanted, *Done;
  };

  template <class T>
  core::Task<Result<T>> Ask(HTTPMethod method, std::string path, json::Value body, LogTexts texts) const;
  core::Task<Result<>> Tell(std::string path, std::string accountId, LogTexts texts) const;
  core::Task<> ClaimInviteToken(std::string token);
  void Report(const char* event) const;

  const Services _services;
  const FriendsOptions _options;
  const std::shared_ptr<const AuthenticationGate> _gate;
  core::Connection _invites;
};

}  // namespace platform
