#pragma once

#include "engine/core/json.h"

namespace httplib {
struct Request;
}

namespace backend {

class Clock;
class Controls;
class MainThreadGate;

// The platform's accounts, a JSON file each, and which login providers lead to them (links.json). Operators
// may edit or delete the files at any time. Methods throw an HttpRefusal for what isn't allowed. Thread-safe.
//
// If an account has the id of a player of the game, it belongs to that player: only their token for the game
// opens it.
class Accounts {
 public:
  struct ProviderUser {  // a player at a login provider
    std::string tenantId, provider, userId;
  };

  Accounts(std::filesystem::path folder, const Controls& controls, const Clock& clock,
           std::shared_ptr<MainThreadGate> game = nullptr)
      : _folder(std::move(folder)), _controls(controls), _clock(clock), _game(std::move(game)) {}

  // Creates an account and returns it, with the token that `wish` proposes or else a new one. Clients that
  // repeat a request because the answer was lost propose the same token again; anybody else is refused if the
  // id is taken.
  json::Value Create(const std::string& id, const json::Value& wish);
  void Authenticate(const std::string& id, const json::Value& wish);

  json::Value Get(const std::string& id) const;
  json::Value GetWithNewToken(const std::string& id);  // the older ones stay valid, for other devices

  // Throws unless the headers name this account and a valid token. Returns whether it is a player's.
  bool Require(const httplib::Request& request, const std::string& accountId) const;

  std::optional<std::string> FindLinked(const ProviderUser& user) const;  // an account's id
  void Link(const ProviderUser& user, const std::string& accountId);
  void Unlink(const std::string& provider, const std::string& accountId);
  json::Value ProvidersOf(const std::string& accountId) const;

 private:
  // Returns whether the account is a player's; throws if it is and the token isn't theirs. Don't call this
  // while holding `_mutex`: it waits for the main thread, which may be waiting for `_mutex`.
  bool CheckPlayerAccount(const std::string& id, const std::string& token) const;
  std::filesystem::path FileOf(const std::string& id) const;
  json::Value Find(const std::string& id) const;  // as it is stored; null when there is none
  json::Value Load(const std::string& id) const;
  void Save(json::Value account) const;
  json::Value Links() const;

  const std::filesystem::path _folder;
  const Controls& _controls;
  const Clock& _clock;
  const std::shared_ptr<MainThreadGate> _game;  // null: there are no players
  mutable std::recursive_mutex _mutex;
};

}  // namespace backend
