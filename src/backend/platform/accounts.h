#pragma once

#include "engine/core/json.h"

namespace httplib {
struct Request;
}

namespace backend {

class Clock;
class Controls;
class GameDoor;

// The platform's accounts, a JSON file each, and which login providers lead to them (links.json). Operators
// may edit or delete the files at any time. What is refused throws a HttpRefusal. From any thread.
//
// An account with the id of a player of the game is his: what he logs in with there opens it, and nothing else.
class Accounts {
 public:
  struct ProviderUser {  // a player at a login provider
    std::string tenantId, provider, userId;
  };

  Accounts(std::filesystem::path folder, const Controls& controls, const Clock& clock,
           std::shared_ptr<GameDoor> game = nullptr)
      : _folder(std::move(folder)), _controls(controls), _clock(clock), _game(std::move(game)) {}

  // The account, with a token of its own. Whoever repeats his request because the answer was lost proposes
  // the same token again; anybody else learns that the id is taken.
  json::Value Create(const std::string& id, const json::Value& wish);
  void Authenticate(const std::string& id, const json::Value& wish);

  json::Value Get(const std::string& id) const;
  json::Value GetWithNewToken(const std::string& id);  // the older ones stay valid, for other devices

  // That the request's headers name this account, and a token that opens it. True: it's a player's.
  bool Require(const httplib::Request& request, const std::string& accountId) const;

  std::optional<std::string> FindLinked(const ProviderUser& user) const;  // an account's id
  void Link(const ProviderUser& user, const std::string& accountId);
  void Unlink(const std::string& provider, const std::string& accountId);
  json::Value ProvidersOf(const std::string& accountId) const;

 private:
  // Whether the account is a player's; then the token must be his. Never asked with the accounts locked, for the
  // game may be waiting for them.
  bool IsPlayers(const std::string& id, const std::string& token) const;
  std::filesystem::path FileOf(const std::string& id) const;
  json::Value Find(const std::string& id) const;  // as it is stored; null when there is none
  json::Value Load(const std::string& id) const;
  void Save(json::Value account) const;
  json::Value Links() const;

  const std::filesystem::path _folder;
  const Controls& _controls;
  const Clock& _clock;
  const std::shared_ptr<GameDoor> _game;  // null: there are no players
  mutable std::recursive_mutex _mutex;
};

}  // namespace backend
