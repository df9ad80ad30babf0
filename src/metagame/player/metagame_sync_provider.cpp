/*
 * Logs the player in with outside accounts and proves to the back end who the player is there. The
 * base class holds the common path: RequestCredential gets an id and a token, which GetPlayer
 * sends to find accounts and SyncPlayer sends to link the current one. Each derived provider
 * passes its traits to the base constructor and overrides the steps in which its platform service
 * differs, such as the login state or the source of the credential. Failed logins and refusals by
 * the back end travel as texts or codes in the results, while other exceptions pass through to the
 * caller.
 */
#include "metagame/player/metagame_sync_provider.h"

#include "configuration/volatile_preferences.h"
#include "engine/core/fields.h"
#include "engine/core/preferences.h"
#include "engine/core/utf8.h"
#include "engine/http/web_address.h"
#include "platform/accounts/platform_account_manager.h"
#include "platform/identity/apple_id_user.h"
#include "platform/identity/facebook.h"
#include "platform/identity/google_sdks.h"
#include "platform/modules/logger.h"
#include "platform/orvane_platform.h"

namespace metagame {

using platform::PlayerInfoFromProvider;
using platform::ProviderType;
using Type = MetagameSyncProviderType;

namespace {

// Keeps the game connected in the background while the provider's screens are in front.
class ConnectionHold {
 public:
  // The hold lasts as long as the object. In a coroutine it must be a local variable that lives
  // across the wait.
  explicit ConnectionHold(std::shared_ptr<net::IMetagameClient> client) : _client(std::move(client)) {
    Hold(true);
  }
  // A copy would end the hold when it is destroyed, while the original is still needed.
  ConnectionHold(const ConnectionHold&) = delete;
  ~ConnectionHold() { Hold(false); }

 private:
  // This sets a plain flag and doesn't count, so holds shouldn't be nested: the end of the inner
  // one would clear the flag for the outer one.
  void Hold(bool value) const {
    configuration::VolatilePreferences::Current().WaitingForSocialLoginResponse = value;
    if (_client) _client->Handler()->SetSkipPauseDisconnect(value);
  }
  const std::shared_ptr<net::IMetagameClient> _client;
};

// Keeps a flag set for the length of a scope and clears it on every way out, including exceptions.
// It shares ownership of the flag, so clearing it works even if the provider is destroyed while a
// request is under way.
class BusyScope {
 public:
  explicit BusyScope(std::shared_ptr<bool> flag) : _flag(std::move(flag)) { *_flag = true; }
  BusyScope(const BusyScope&) = delete;
  ~BusyScope() { *_flag = false; }

 private:
  const std::shared_ptr<bool> _flag;
};

// The access token is sent only if the login came with one. Of the providers here, Google Play
// insists on it in its RequestCredential.
json::Value ProviderCredential(const PlayerInfoFromProvider& player) {
  json::Value proof = json::Object({{"providerUserId", player.Id}, {"providerUserToken", player.Token}});
  if (player.AccessToken) proof.Set("providerUserAccessToken", *player.AccessToken);
  return proof;
}

// The id and the token are required, since an account can't be recovered without them. The name
// and the trophies may be missing; missing trophies count as 0.
PlayerRecoveryInfo ReadAccount(const json::Value& account) {
  const json::Value& trophies = account["trophies"];
  return {account.At("playerPublicId").Text(), account.At("playerAccessToken").Text(),
          json::ToText(account["name"]), trophies.IsNull() ? 0 : json::Read<int32_t>(trophies)};
}

// The answer has one of two shapes. With "recoveryAccounts" it lists the accounts; without it the
// answer itself is the one account, and the result has one element.
std::vector<PlayerRecoveryInfo> ReadAccounts(const json::Value& answer) {
  const json::Value& several = answer["recoveryAccounts"];
  if (several.IsNull()) return {ReadAccount(answer)};
  std::vector<PlayerRecoveryInfo> accounts;
  for (const json::Value& account : several.Items()) accounts.push_back(ReadAccount(account));
  return accounts;
}

}  // namespace

// Null without a platform. The platform keeps ownership, so callers use the pointer only while
// they hold the services.
platform::PlatformAccountManager* IMetagameSyncProvider::Account() const {
  return _services.Platform ? _services.Platform->Account.get() : nullptr;
}

// By this rule a provider with CanLogin unset is never enabled, whatever the platform says.
bool IMetagameSyncProvider::IsEnabled() const {
  return Is.CanLogin && Account() && Account()->IsProviderEnabled(Is.Platform);
}

core::Task<SyncLogin> IMetagameSyncProvider::Login() {
  const ConnectionHold hold(_services.Client);
  // Waiting here, instead of returning the task of LogIn, keeps the hold alive until the login has
  // ended. Overrides of LogIn get the hold this way without taking their own.
  co_return co_await LogIn();
}

core::Task<SyncLogin> IMetagameSyncProvider::LogIn() {
  // The credential serves only as proof that the login worked. It isn't kept: GetPlayer,
  // SyncPlayer and RequestToken each request a new one.
  const Credential credential = co_await RequestCredential();
  if (!credential.Error) co_return {.IsLogged = true};
  // The platform reports a cancellation only as text. "User Canceled" and "cancelled by user" both
  // contain "cancel" once in lower case, so either spelling is recognized.
  if (core::utf8::ToLower(*credential.Error).find("cancel") != std::string::npos)
    co_return {.IsCancelled = true};
  co_return {.Error = *credential.Error};
}

core::Task<IMetagameSyncProvider::Credential> IMetagameSyncProvider::RequestCredential() {
  platform::PlatformAccountManager* const account = Account();
  if (!account) co_return std::string("account manager unavailable");
  const auto login = co_await account->LoginWithProvider(Is.Platform);
  if (login.Error) co_return login.Error->Message;
  // A login without an id or a token proves nothing to the back end, so it counts as failed.
  if (login.Value->Id.empty() || login.Value->Token.empty()) co_return std::string("empty credential");
  co_return *login.Value;
}

// Look-ups can send other fields than linking: Game Center overrides this method, while SyncPlayer
// uses ProviderCredential for all providers.
json::Value IMetagameSyncProvider::ProofForLookup(const PlayerInfoFromProvider& player) const {
  return ProviderCredential(player);
}

// Tests the login first, because RequestToken would otherwise start one just to get a token.
core::Task<std::string> IMetagameSyncProvider::GetAccessToken() {
  return IsLogged() ? RequestToken() : core::Task<std::string>::Completed();
}

core::Task<std::string> IMetagameSyncProvider::RequestToken() {
  const ConnectionHold hold(_services.Client);
  const Credential credential = co_await RequestCredential();
  // The reason for a failure is dropped here: callers see only an empty token.
  co_return credential.Error ? std::string() : credential.Value->Token;
}

IMetagameSyncProvider::Answer<std::vector<PlayerRecoveryInfo>> IMetagameSyncProvider::GetPlayer() {
  // The flag must be tested before BusyScope is created. Otherwise the scope of the refused call
  // would clear the flag of the look-up that is still running.
  if (*_isLookingUp) throw core::Cancelled();
  const BusyScope busy(_isLookingUp);
  const ConnectionHold hold(_services.Client);
  const Credential credential = co_await RequestCredential();
  // The provider's fixed code replaces the platform's text, so callers and analytics get a stable
  // value.
  if (credential.Error) co_return std::string(Is.CredentialError);
  // For example, the route "Facebook" gives
  // "metagame.accountsHandler.getPlayerCredentialsWithFacebook". A change to Is.Route therefore
  // changes which method of the back end is called.
  const std::string route = std::string("metagame.accountsHandler.getPlayerCredentialsWith") + Is.Route;
  const auto request = _services.Queue->RequestOffQueueAsync(route, ProofForLookup(*credential.Value));
  try {
    auto accounts = co_await net::ReadAnswer(request, ReadAccounts);
    // Callers rely on getting one or two accounts: they read the first without a test and the
    // second if there isn't exactly one. None, or three and more, becomes an error with an empty
    // code.
    if (accounts.empty() || accounts.size() > 2) co_return std::string();
    co_return accounts;
  } catch (const net::MetagameClientResponseException& error) {
    // Only refusals by the back end become codes. Exceptions of other types leave the coroutine,
    // and the two scopes above are still released.
    co_return error.Code();
  }
}

IMetagameSyncProvider::Answer<json::Value> IMetagameSyncProvider::SyncPlayer(bool requestPrize) {
  const ConnectionHold hold(_services.Client);
  const Credential credential = co_await RequestCredential();
  if (credential.Error) co_return std::string(Is.CredentialError);
  json::Value wish = ProviderCredential(*credential.Value);
  wish.Set("requestPrize", requestPrize);
  // The route "GoogleSignIn" gives "metagame.accountsHandler.linkGoogleSignInAccount".
  const std::string route = std::string("metagame.accountsHandler.link") + Is.Route + "Account";
  // Success returns from inside the try block, so the lines after it run only when the back end
  // has refused, with its code kept here.
  std::string code;
  try {
    co_return co_await _services.Queue->RequestOffQueueAsync(route, wish);
  } catch (const net::MetagameClientResponseException& error) {
    code = error.Code();
  }
  if (Is.LogoutOnLookupFailure) Logout();  // so that the player can choose another account
  co_return code;
}

// ---- Facebook

MetagameSyncFacebookProvider::MetagameSyncFacebookProvider(Services services)
    : IMetagameSyncProvider({.Type = Type::MetagameSyncProviderFacebook,
                             .Platform = ProviderType::Facebook,
                             .Name = "Facebook",
                             .Route = "Facebook",
                             .CredentialError = "FB-001",
                             .IsFriendProvider = true},
                            std::move(services)) {}

bool MetagameSyncFacebookProvider::IsLogged() const {
  return Account() && Account()->IsLogged(ProviderType::Facebook);
}

std::string MetagameSyncFacebookProvider::GetLoggedId() const {
  // Past this line the platform exists, since IsLogged is false without it. That makes the access
  // to _services.Platform below valid.
  if (!IsLogged()) return {};
  // The SDK may have no current token even though the account manager reports a login. The id is
  // empty then.
  const auto token = _services.Platform->Facebook->Sdk().CurrentAccessToken();
  return token ? token->UserId : "";
}

std::string MetagameSyncFacebookProvider::GetUserName() const {
  const auto profile = IsLogged() ? _services.Platform->Facebook->Sdk().CurrentProfile() : std::nullopt;
  return profile ? profile->Name : "";
}

void MetagameSyncFacebookProvider::Logout() {
  if (Account()) Account()->LogOut(ProviderType::Facebook);
}

core::Task<std::optional<std::vector<platform::FacebookPerson>>> MetagameSyncFacebookProvider::LoadFriends()
    const {
  // No value means that nobody is logged in, which differs from a player whose list of friends is
  // empty.
  if (!IsLogged()) co_return std::nullopt;
  co_return co_await _services.Platform->Facebook->Sdk().LoadFriends();
}

// ---- Google Play Games

MetagameSyncGooglePlayProvider::MetagameSyncGooglePlayProvider(Services services)
    : IMetagameSyncProvider({.Type = Type::MetagameSyncProviderGooglePlay,
                             .Platform = ProviderType::GooglePlayGames,
                             .Name = "Google Play Games",
                             .Route = "GooglePlay",
                             .CredentialError = "GPG-001",
                             .CanLogout = false},
                            std::move(services)) {}

// Null without a platform or without Play Games on it. IsLogged tests for this, so after it has
// returned true the pointer can be used directly.
platform::IPlayGames* MetagameSyncGooglePlayProvider::PlayGames() const {
  return _services.Platform ? _services.Platform->PlayGames.get() : nullptr;
}

// If Play Games is authenticated already, LogIn may never be called, so the work that follows a
// login is started here.
void MetagameSyncGooglePlayProvider::Initialize() {
  if (IsLogged()) LoginSucceeded();
}
bool MetagameSyncGooglePlayProvider::IsLogged() const {
  return PlayGames() && PlayGames()->IsAuthenticated();
}
std::string MetagameSyncGooglePlayProvider::GetLoggedId() const {
  return IsLogged() ? PlayGames()->UserId() : "";
}
std::string MetagameSyncGooglePlayProvider::GetUserName() const {
  return PlayGames() ? PlayGames()->UserName() : "";
}

core::Task<std::string> MetagameSyncGooglePlayProvider::GetAccessToken() {
  if (!IsLogged()) return core::Task<std::string>::Completed();
  // Asks Play Games directly for the token instead of going through RequestCredential as the base
  // class does.
  return PlayGames()->RequestServerSideAccess({});
}

// Calls LogIn instead of Login, so no ConnectionHold is taken for a login without the player's
// involvement.
core::Task<SyncLogin> MetagameSyncGooglePlayProvider::LoginSilently() { return LogIn(true); }

core::Task<SyncLogin> MetagameSyncGooglePlayProvider::LogIn(bool isSilent) {
  using platform::PlayGamesSignInStatus;
  if (!PlayGames()) co_return {.Error = "account manager unavailable"};
  // Authenticate tries to resume an earlier sign-in, while ManuallyAuthenticate is for a player
  // who asked to log in and may show the sign-in screen.
  const auto answer = isSilent ? PlayGames()->Authenticate() : PlayGames()->ManuallyAuthenticate();
  const PlayGamesSignInStatus status = co_await answer;
  if (status == PlayGamesSignInStatus::Canceled) co_return {.IsCancelled = true};
  // The name of the status becomes the error text, so logs and analytics show which failure it
  // was.
  if (status != PlayGamesSignInStatus::Success) co_return {.Error = std::string(core::Name(status))};
  LoginSucceeded();
  co_return {.IsLogged = true};
}

// A login that the platform resumes has no access token. The last token of the same login is still valid.
core::Task<IMetagameSyncProvider::Credential> MetagameSyncGooglePlayProvider::RequestCredential() {
  static PlayerInfoFromProvider last;  // shared by all instances
  Credential credential = co_await IMetagameSyncProvider::RequestCredential();
  if (credential.Error) co_return credential;
  PlayerInfoFromProvider& player = *credential.Value;
  // Suppose a login has id "A", token "T" and access token "X", which is kept. A resumed login
  // with "A" and "T" but no access token gets "X" again. One with "A" and a new token "U" doesn't
  // match and fails below. Both parts are compared so that an access token is never paired with
  // another login.
  if (player.AccessToken)
    last = player;
  else if (player.Id == last.Id && player.Token == last.Token)
    player.AccessToken = last.AccessToken;
  if (!player.AccessToken) co_return std::string("the login came without an access token");
  co_return credential;
}

// ---- Google Sign-In

static constexpr std::string_view kSignedInIdKey = "GoogleSignInSignedInId";

MetagameSyncGoogleSignInProvider::MetagameSyncGoogleSignInProvider(Services services)
    : IMetagameSyncProvider({.Type = Type::MetagameSyncProviderGoogleSignIn,
                             .Platform = ProviderType::SignInWithGoogle,
                             .Name = "Google",
                             .Route = "GoogleSignIn",
                             .CredentialError = "GSI-001",
                             .LogoutOnLookupFailure = true},
                            std::move(services)) {}

// The current remote setting or the last known one is enough to offer this login, but the base
// class's conditions must hold too.
bool MetagameSyncGoogleSignInProvider::IsEnabled() const {
  const bool isWanted = _services.Configuration->RemoteConfiguration().GoogleSignInConfiguration.Enabled ||
                        configuration::GoogleSignInConfiguration::LastKnownEnabled();  // as of the last login
  return isWanted && IMetagameSyncProvider::IsEnabled();
}

// The platform's own session counts first. Without one, the remembered id counts if it is also the
// id linked to the current account: with "G1" remembered and "G1" linked the player is logged in,
// with "G2" or nothing linked not. So a linked player stays logged in when the platform has no
// session.
bool MetagameSyncGoogleSignInProvider::IsLogged() const {
  if (!Account()) return false;
  if (Account()->IsLogged(ProviderType::SignInWithGoogle)) return true;
  const std::string id = core::Preferences::GetText(kSignedInIdKey);
  return !id.empty() && _services.PlayerCache && _services.PlayerCache->GetSyncProviderId(Is.Type) == id;
}

// Without a platform session this returns the remembered id even if it isn't linked to the current
// account, so a non-empty id alone doesn't mean that IsLogged is true.
std::string MetagameSyncGoogleSignInProvider::GetLoggedId() const {
  if (!Account()) return {};
  return Account()->IsLogged(ProviderType::SignInWithGoogle)
             ? Account()->GetProviderUserId(ProviderType::SignInWithGoogle)
             : core::Preferences::GetText(kSignedInIdKey);
}

core::Task<IMetagameSyncProvider::Credential> MetagameSyncGoogleSignInProvider::RequestCredential() {
  const Credential credential = co_await IMetagameSyncProvider::RequestCredential();
  // The id is remembered here because logins, look-ups and linking all get their credential
  // through this method. It is written only when it has changed, which spares a save on each
  // request.
  if (credential.Value && credential.Value->Id != core::Preferences::GetText(kSignedInIdKey)) {
    core::Preferences::SetText(kSignedInIdKey, credential.Value->Id);
    core::Preferences::Save();
  }
  co_return credential;
}

// The remembered id must be cleared even if the platform has no session, because IsLogged could
// otherwise stay true through it.
void MetagameSyncGoogleSignInProvider::Logout() {
  core::Preferences::SetText(kSignedInIdKey, "");
  core::Preferences::Save();
  if (Account() && Account()->IsLogged(ProviderType::SignInWithGoogle))
    Account()->LogOut(ProviderType::SignInWithGoogle);
}

// ---- Game Center

MetagameSyncGameCenterProvider::MetagameSyncGameCenterProvider(Services services)
    : IMetagameSyncProvider({.Type = Type::MetagameSyncProviderGameCenter,
                             .Platform = ProviderType::GameCenter,
                             .Name = "Game Center",
                             .Route = "GameCenter",
                             .CredentialError = "GC-400",
                             .CanLogin = false,
                             .CanLogout = false},
                            std::move(services)) {}

platform::IGameCenter* MetagameSyncGameCenterProvider::GameCenter() const {
  return _services.Platform ? _services.Platform->GameCenter.get() : nullptr;
}
bool MetagameSyncGameCenterProvider::IsLogged() const {
  return GameCenter() && GameCenter()->IsAuthenticated();
}
std::string MetagameSyncGameCenterProvider::GetLoggedId() const {
  return IsLogged() ? GameCenter()->UserId() : "";
}
std::string MetagameSyncGameCenterProvider::GetUserName() const {
  return GameCenter() ? GameCenter()->UserName() : "";
}

// Unlike the base class, this doesn't look for cancellations: whatever error Authenticate gives is
// returned as a failure.
core::Task<SyncLogin> MetagameSyncGameCenterProvider::LogIn() {
  if (!GameCenter()) co_return {.Error = "not available on this device"};
  const std::optional<std::string> error = co_await GameCenter()->Authenticate();
  if (error) co_return {.Error = *error};
  co_return {.IsLogged = true};
}

core::Task<> MetagameSyncGameCenterProvider::LoginSilently() {
  // A player who is signed in already skips the login but still reaches LoginSucceeded. A failure
  // is only logged, and callers can see it through IsLogged.
  if (!IsLogged()) {
    const SyncLogin login = co_await LogIn();
    if (!login.IsLogged) {
      platform::Logger::LogError("[GameKit] auth failed: {error}", {login.Error});
      co_return;
    }
  }
  LoginSucceeded();
}

// Never starts a sign-in, unlike the base class: somebody must be signed in to Game Center
// already. Only the token is requested anew each time.
core::Task<IMetagameSyncProvider::Credential> MetagameSyncGameCenterProvider::RequestCredential() {
  if (!IsLogged()) co_return std::string("nobody is signed in");
  const std::string token = co_await GameCenter()->RequestToken();
  if (token.empty()) co_return std::string("empty credential");
  co_return PlayerInfoFromProvider{GameCenter()->UserId(), token};
}

// Sends two ids. If the token decodes to JSON with the text "gcid", say "G1", and the player's id
// is "T1", then teamPlayerId is "T1" and gameCenterUserId is "G1". Without a "gcid" both are "T1".
// The token itself is sent as received, still percent-encoded.
json::Value MetagameSyncGameCenterProvider::ProofForLookup(const PlayerInfoFromProvider& player) const {
  std::string idInAllGames = player.Id;
  // Not every token has to be JSON, so a failed parse is an accepted case that keeps the player's
  // own id.
  try {
    const json::Value token = json::Parse(http::PercentDecoded(player.Token), "Game Center token");
    if (token["gcid"].IsText()) idInAllGames = token["gcid"].Text();
  } catch (const core::Error&) {  // the token isn't JSON
  }
  return json::Object(
      {{"teamPlayerId", player.Id}, {"gameCenterUserId", idInAllGames}, {"providerUserToken", player.Token}});
}

// ---- Sign in with Apple

MetagameSyncAppleIdProvider::MetagameSyncAppleIdProvider(Services services)
    : IMetagameSyncProvider({.Type = Type::MetagameSyncProviderAppleId,
                             .Platform = ProviderType::SignInWithApple,
                             .Name = "Apple ID",
                             .Route = "AppleID",
                             .CredentialError = "APL-001",
                             .CanLogin = false,
                             .CanLogout = false,
                             .HasSystemButton = true},
                            std::move(services)) {}

platform::AppleIdUser* MetagameSyncAppleIdProvider::User() const {
  return _services.Platform ? _services.Platform->AppleId.get() : nullptr;
}

void MetagameSyncAppleIdProvider::Initialize() {
  if (!User()) return;
  // The id is set before the check, because CheckCredential takes no argument and relies on what
  // the user object holds. Nothing waits for the check to finish.
  if (_services.PlayerCache) User()->SetId(_services.PlayerCache->GetSyncProviderId(Is.Type));
  User()->CheckCredential().Forget();
}
bool MetagameSyncAppleIdProvider::IsLogged() const { return User() && User()->IsSignedIn(); }
std::string MetagameSyncAppleIdProvider::GetLoggedId() const { return IsLogged() ? User()->Id() : ""; }
std::string MetagameSyncAppleIdProvider::GetUserName() const { return IsLogged() ? User()->Name() : ""; }

// Returns the token that is held already. The base class would request a credential, which here
// means a new authentication.
core::Task<std::string> MetagameSyncAppleIdProvider::GetAccessToken() {
  return core::Task<std::string>::Completed(User() ? User()->Token() : "");
}

core::Task<IMetagameSyncProvider::Credential> MetagameSyncAppleIdProvider::RequestCredential() {
  if (!User()) co_return std::string("not available on this device");
  // Authenticate returns only an error or nothing. After success the id and the token are read
  // from the user object.
  const std::optional<std::string> error = co_await User()->Authenticate();
  if (error) co_return *error;
  co_return PlayerInfoFromProvider{User()->Id(), User()->Token()};
}

}  // namespace metagame
