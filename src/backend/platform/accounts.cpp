/*
 * Keeps the accounts as one JSON file each, and the links from login providers to accounts in
 * links.json. Nothing is cached: methods read the files under `_mutex`, change the value and
 * replace the file, so edits by operators count at the next request. Tokens are stored as SHA-256
 * hashes. For an account whose id is a player's, the game judges the token instead, and it is
 * asked before the lock is taken.
 */
#include "backend/platform/accounts.h"

#include "backend/controls.h"
#include "backend/platform/json_route.h"
#include "backend/platform/main_thread_gate.h"
#include "backend/routes.h"
#include "engine/core/files.h"
#include "engine/core/json_limit.h"
#include "foundation/security/crypto.h"
#include "foundation/security/uuid_validator.h"
#include "platform/api/player_headers.h"

namespace backend {

static std::string HashOf(std::string_view token) { return foundation::ToHex(foundation::Sha256(token)); }

static void AddToken(json::Value& account, std::string_view token) {
  const json::Value before = account["tokenHashes"];
  json::Value hashes = json::Array();
  // Keeps the first hash and the newest ones, so that with the new one there are at most
  // kMaxOtherTokens beside the first. If that were 3, five hashes would shrink to those at 0, 3
  // and 4, and the new one would be the third beside the first.
  for (size_t i = 0; i < before.Size(); ++i)
    if (i == 0 || i + kMaxOtherTokens > before.Size()) hashes.Add(before[i]);
  hashes.Add(HashOf(token));
  account.Set("tokenHashes", hashes);
}
static bool HasToken(const json::Value& account, std::string_view token) {
  const json::Value hashes = account["tokenHashes"];
  return std::ranges::count(hashes.Items(), json::Value(HashOf(token))) > 0;
}

static json::Value Answer(json::Value account, const std::string& token = {}) {
  account.Remove("tokenHashes");
  if (!token.empty()) account.Set("securityToken", token);
  return account;
}

// The key in links.json for a tenant's users at a provider.
static std::string KeyOf(const std::string& tenantId, const std::string& provider) {
  return tenantId + " " + provider;
}

bool Accounts::CheckPlayerAccount(const std::string& id, const std::string& token) const {
  const auto isPlayersToken = _game ? _game->IsPlayersToken(id, token) : std::nullopt;
  // There are three answers: true, false, and nullopt for an id that isn't a player's. Comparing
  // with false matches a wrong token alone; `!isPlayersToken` would match nullopt instead and let
  // wrong tokens pass.
  if (isPlayersToken == false) throw HttpRefusal(401, "wrong token");
  return isPlayersToken.has_value();
}

std::filesystem::path Accounts::FileOf(const std::string& id) const {
  // Ids come from requests and become file names. The check keeps them from naming another folder,
  // or links.json, which lies beside the accounts.
  if (!foundation::UUIDValidator::IsValidUUID(id)) throw HttpRefusal(400, "the account's id is no UUID");
  return _folder / (id + ".json");
}

json::Value Accounts::Find(const std::string& id) const {
  const std::filesystem::path file = FileOf(id);
  if (!std::filesystem::exists(file)) return {};
  json::Value account = OperatorsFile(file);
  account.Set("id", id);
  if (const json::Value only = account["tokenHash"]; only.IsText()) {  // earlier versions stored one token
    account.Set("tokenHashes", json::Array({only}));
    account.Remove("tokenHash");
  }
  return account;
}

json::Value Accounts::Load(const std::string& id) const {
  json::Value account = Find(id);
  if (account.IsNull()) throw HttpRefusal(404, "no such account");
  return account;
}

// Callers hold `_mutex` from reading the account up to here; otherwise a change made in between
// would be overwritten.
void Accounts::Save(json::Value account) const {
  account.Set("updatedAt", _clock.TimestampIn(0));
  std::filesystem::create_directories(_folder);
  core::ReplaceFile(FileOf(account.At("id").Text()), json::Write(account));
}

json::Value Accounts::Create(const std::string& id, const json::Value& wish) {
  const json::Value& proposal = wish["securityToken"];
  const bool isProposed = proposal.IsText() && proposal.Text().size() >= 32;
  const std::string token = isProposed ? proposal.Text() : foundation::RandomHex(32);
  const bool isPlayers = CheckPlayerAccount(id, token);
  if (!isPlayers) RequireRoomOnDisk(_controls);  // anybody can create any number of accounts
  const std::lock_guard lock(_mutex);
  // An account that exists is returned as stored, without the wish's data, if it is the player's
  // or the proposed token is among its own. A repeated request thus gets the account and its token
  // again; others get 409.
  json::Value account = Find(id);
  if (account.IsNull()) {
    account = json::Object({{"tenantId", wish.At("tenantId").Text()},
                            {"id", id},
                            {"createdAt", _clock.TimestampIn(0)},
                            {"lastLogin", _clock.TimestampIn(0)},
                            {"accountData", CheckKeepable(wish["accountData"])},
                            {"tokenHashes", json::Array()}});
    if (!isPlayers) AddToken(account, token);
    Save(account);
  } else if (!isPlayers && (!isProposed || !HasToken(account, token))) {
    throw HttpRefusal(409, "the account exists");
  }
  return Answer(account, token);
}

void Accounts::Authenticate(const std::string& id, const json::Value& wish) {
  const std::string& token = wish.At("securityToken").Text();
  const bool isPlayers = CheckPlayerAccount(id, token);
  if (!isPlayers) RequireRoomOnDisk(_controls);  // anybody can create any number of accounts
  const std::lock_guard lock(_mutex);
  json::Value account = Find(id);
  if (account.IsNull()) {  // creates a lost account again, so that nobody is locked out
    // An empty token would be stored like any other, and a request without a token header, which
    // reads as empty, would then open the account.
    if (token.empty()) throw HttpRefusal(401, "wrong token");
    account = json::Object({{"tenantId", wish.At("tenantId").Text()},
                            {"id", id},
                            {"createdAt", _clock.TimestampIn(0)},
                            {"tokenHashes", json::Array()}});
    if (!isPlayers) AddToken(account, token);
  } else if (!isPlayers && (account["tenantId"] != wish.At("tenantId") || !HasToken(account, token))) {
    throw HttpRefusal(401, "wrong token");
  }
  account.Set("lastLogin", _clock.TimestampIn(0));
  account.Set("accountData", CheckKeepable(wish["accountData"]));
  Save(account);
}

json::Value Accounts::Get(const std::string& id) const {
  const std::lock_guard lock(_mutex);
  return Answer(Load(id));
}

json::Value Accounts::GetWithNewToken(const std::string& id) {
  // Players' accounts have no tokens of their own. An account with tokens was created by somebody else,
  // before ids were checked.
  const bool mayBePlayers = _game && [&] {
    // This lock ends with the lambda, since the game must not be asked while `_mutex` is held. The
    // account may change meanwhile, so it is loaded again below.
    const std::lock_guard lock(_mutex);
    return Load(id)["tokenHashes"].Size() == 0;
  }();
  std::string token = mayBePlayers ? _game->OfferToken(id) : "";
  const std::lock_guard lock(_mutex);
  json::Value account = Load(id);
  // The token is empty if there is no game, the account has tokens of its own, or the game offered
  // none. Then the account gets another one of its own; a token from the game isn't stored.
  if (token.empty()) {
    token = foundation::RandomHex(32);
    AddToken(account, token);
    Save(account);
  }
  return Answer(account, token);
}

bool Accounts::Require(const httplib::Request& request, const std::string& accountId) const {
  const std::string token = request.get_header_value(platform::PlayerTokenHeader);
  const bool isNamed = request.get_header_value(platform::PlayerIdHeader) == accountId;
  if (isNamed && CheckPlayerAccount(accountId, token)) return true;
  const std::lock_guard lock(_mutex);
  const json::Value account = Find(accountId);
  // A missing account is refused like a wrong token, so the answer doesn't tell whether the id
  // exists.
  if (!isNamed || account.IsNull() || !HasToken(account, token)) throw HttpRefusal(401, "wrong token");
  return false;
}

// The file maps "tenant provider" to an object that maps user ids to account ids. Without the file
// there are no links yet.
json::Value Accounts::Links() const {
  const auto text = core::ReadFile(_folder / "links.json");
  return text ? json::ParseUnlimited(*text, "links.json") : json::Object();
}

std::optional<std::string> Accounts::FindLinked(const ProviderUser& user) const {
  const std::lock_guard lock(_mutex);
  const json::Value account = Links()[KeyOf(user.tenantId, user.provider)][user.userId];
  // A link can outlast its account, as operators may delete the account's file. It then counts as
  // no link, and Link may give the user to another account.
  if (!account.IsText() || Find(account.Text()).IsNull()) return std::nullopt;
  return account.Text();
}

void Accounts::Link(const ProviderUser& user, const std::string& accountId) {
  const std::lock_guard lock(_mutex);
  const auto owner = FindLinked(user);
  if (owner == accountId) return;
  if (owner) throw HttpRefusal(409, "another account is linked to this player");
  Unlink(user.provider, accountId);  // an account has one user at each provider
  // Read after Unlink, which may have rewritten links.json: an earlier copy would bring the
  // account's former user back. FindLinked and Unlink lock `_mutex` again, which needs a recursive
  // mutex.
  json::Value links = Links(), users = links[KeyOf(user.tenantId, user.provider)];
  if (!users.IsObject()) users = json::Object();
  users.Set(user.userId, accountId);
  links.Set(KeyOf(user.tenantId, user.provider), users);
  core::ReplaceFile(_folder / "links.json", json::Write(links, 2));
}

void Accounts::Unlink(const std::string& provider, const std::string& accountId) {
  const std::lock_guard lock(_mutex);
  const std::string key = KeyOf(Load(accountId)["tenantId"].Text(), provider);
  json::Value links = Links(), others = json::Object();
  const json::Value users = links[key];
  if (!users.IsObject()) return;
  for (const auto& [userId, account] : users.Members())
    if (account.Text() != accountId) others.Set(userId, account);
  links.Set(key, others);
  core::ReplaceFile(_folder / "links.json", json::Write(links, 2));
}

json::Value Accounts::ProvidersOf(const std::string& accountId) const {
  const std::lock_guard lock(_mutex);
  // The blank keeps tenant "a" from matching the keys of "ab". Of the key "a mail", the rest after
  // the prefix, "mail", is the provider.
  const std::string tenant = Load(accountId)["tenantId"].Text() + " ";
  json::Value providers = json::Array();
  const json::Value links = Links();
  for (const auto& [key, users] : links.Members())
    for (const auto& [userId, account] : users.Members())
      if (key.starts_with(tenant) && account.Text() == accountId)
        providers.Add(
            json::Object({{"providerName", key.substr(tenant.size())}, {"providerUserId", userId}}));
  return providers;
}

}  // namespace backend
