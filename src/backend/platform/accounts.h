#pragma once

#include "engine/core/json.h"

namespace httplib {
struct Request;
}

namespace backend {

class Clock;

// The platform's accounts, a JSON file each, and which login providers lead to them (links.json). Operators
// may edit or delete the files at any time. What is refused throws a HttpRefusal. From any thread.
class Accounts {
 public:
  struct ProviderUser {  // a player at a login provider
    std::string tenantId, provider, userId;
  };

  Accounts(std::filesystem::path folder, const Clock& clock) : _folder(std::move(folder)), _clock(clock) {}

  // The account, with a token of its own. Whoever repeats his request because the answer was lost proposes
  // the same token again; anybody else learns that the id is taken.
  json::Value Create(const std::string& id, const json::Value& wish);
  void Authenticate(const std::string& id, const json::Value& wish);

  json::Value Get(const std::string& id) const;
  json::Value GetWithNewToken(const std::string& id);  // the older ones stay valid, for other devices

  // The player that the request's headers name, if the token beside him is his account's.
  std::optional<std::string> CallerOf(const httplib::Request& request) const;
  void Require(const httplib::Request& request, const std::string& accountId) const;  // that he is the caller

  std::optional<std::string> FindLinked(const ProviderUser& user) const;  // an account's id
  void Link(const ProviderUser& user, const std::string& accountId);
  void Unlink(const std::string& provider, const std::string& accountId);
  json::Value ProvidersOf(const std::string& accountId) const;

 private:
  std::filesystem::path FileOf(const std::string& id) const;
  json::Value Find(const std::string& id) const;  // as it is stored; null when there is none
  json::Value Load(const std::string& id) const;
  void Save(json::Value account) const;
  json::Value Links() const;

  const std::filesystem::path _folder;
  const Clock& _clock;
  mutable std::recursive_mutex _mutex;
};

}  // namespace backend
