/*
 * Keeps the player's clan data in step with the signed-in account and wraps clan changes with
 * analytics. Authentication and player updates lead to Initialize, which decides whether
 * SyncPlayer must run; that stores the answer and tells the game through the Initialized callback.
 * The methods that change clans follow one path: await the ClansApi call, pass its outcome to
 * Report, then return it to the caller. _isSyncing and _accountId are the shared state that keeps
 * syncs from overlapping or repeating.
 */
#include "platform/clans/clans_center.h"

#include "engine/core/text.h"

namespace platform {

// The pointer must not be null. An exception of another type makes the cast to a reference throw
// std::bad_cast, so this relies on the API failing with ClanErrors.
static const ClanError& ClanErrorIn(const ExceptionPtr& exception) {
  return dynamic_cast<const ClanError&>(*exception);
}

// _services is declared before _api and so is built first; the initialiser of _api reads from it,
// not from the moved-from parameter. Reordering those members would break this.
ClansCenter::ClansCenter(Services services, ClansOptions options)
    : _services(std::move(services)),
      _options(std::move(options)),
      _api(core::Make<ClansApi>(_services.NetworkClient, _services.Identification,
                                core::Make<AuthenticationGate>(*_services.Accounts))) {
  _services.Logger->WithPrefix("[Clans]");
  _services.Accounts->OnAuthenticated.Add<&ClansCenter::Initialize>(this);
  _services.Identification->PlayerUpdated.Add<&ClansCenter::OnPlayerUpdated>(this);
  // Covers a player who was authenticated before the handlers above were added, for whom no event
  // may follow.
  Initialize();
}

void ClansCenter::Initialize() {
  // Repeated events are harmless: with account "A" loaded, another update for "A" stops at the
  // last test. After a failure _accountId is still empty, so the same account may try again.
  if (_services.Accounts->IsAuthenticated() && !_isSyncing && _accountId != Self()) SyncPlayer().Forget();
}

core::Task<> ClansCenter::SyncPlayer() {
  // A copy from before the wait, to be compared with the account that is current when the answer
  // arrives.
  const std::string self = Self();
  // Set before the wait, so that events arriving meanwhile do not start a second sync.
  _isSyncing = true;
  // The former player's data goes at once, so IsInitialized() is false while the new answer is
  // pending.
  _player = {};
  _accountId.clear();
  const Result<ClansPlayer> player = co_await _api->SyncPlayer();
  // Must precede the call of Initialize below, which would otherwise see a sync under way and do
  // nothing.
  _isSyncing = false;
  // An answer for the former account is dropped without an event or a callback, and a sync for the
  // current one starts if it is authenticated.
  if (self != Self()) {  // the player has changed meanwhile
    Initialize();
    co_return;
  }
  // The two lists stay in step, one name per id. Owned clans may be among the approved ones too,
  // so ids are taken once: approved a, b and owned a give "a,b". The lookup with at() needs both
  // types as keys, even if their lists are empty.
  std::vector<std::string> ids, names;
  if (player.IsSuccessful())
    for (const ClanType type : {ClanType::Approved, ClanType::Owned})
      for (const PlayerClanInfo& clan : player.Value().Clans.at(type))
        if (std::ranges::find(ids, clan.PublicID) == ids.end()) {
          ids.push_back(clan.PublicID);
          names.push_back(clan.Name);
        }
  Report("PlayerSync",
         {{"playerId", self},
          {"placement", ""},
          {"clanIds", core::Join(ids, ",")},
          {"clanNames", core::Join(names, ",")},
          {"error", ""}},
         player.Exception());
  if (player.IsSuccessful()) {
    _player = player.Value();
    // From here on IsInitialized() is true. It is set before the callback, so the game can use the
    // center from inside it.
    _accountId = self;
    _services.Logger->LogInfo("Clans service was successfully initialized");
    if (_options.Initialized) _options.Initialized(this, nullptr);
    co_return;
  }
  const ClanError& reason = ClanErrorIn(player.Exception());
  // Keeps the type of the original error, so the game can still tell the causes apart, and puts a
  // readable text before its reason.
  const ClanError error(reason.Type,
                        "failed initializing clans from backend service. Please, check your internet "
                        "connection, required for initializing Clans: " +
                            std::string(reason.what()));
  _services.Logger->LogError("Failed to initialize the Clans service: could not create/retrieve player: {0}",
                             {error.ToString()});
  // The error lives on this coroutine's frame, so the callback must copy what it wants to keep.
  if (_options.Initialized) _options.Initialized(nullptr, &error);
}

void ClansCenter::Report(const std::string& event, const IAnalytics::Parameters& parameters,
                         const ExceptionPtr& error) const {
  if (!_services.Analytics) return;
  // Goes in first, so a parameter of the same name would replace it.
  IAnalytics::Parameters all{{"tenantId", _services.Identification->TenantId()}};
  // An "error" entry merely marks that the event can carry an error text. Without that entry a
  // failure shows in the event's name alone.
  for (const auto& [name, value] : parameters)
    if (name != "error")
      all[name] = value;
    else if (error)
      all[name] = "Error " + ClanErrorIn(error).ToString();
  // For example, "PlayerSync" becomes "Clans:PlayerSyncSucceeded" with a null error and
  // "Clans:PlayerSyncFailed" otherwise.
  _services.Analytics->SendEvent("Clans:" + event + (error ? "Failed" : "Succeeded"), all);
}

static std::string PrivacyName(const Clan& clan) { return std::string(core::Name(clan.PrivacySettings)); }

core::Task<Result<Clan>> ClansCenter::CreateClan(Clan clan) {
  // Passes a copy, because the name and privacy in the event are those that the caller asked for.
  // The id comes from the answer.
  Result<Clan> created = co_await _api->CreateClan(clan);
  Report("ClanCreated",
         {{"clanId", created.Value().Id},
          {"clanName", clan.Name},
          {"ownerId", Self()},
          {"privacySettings", PrivacyName(clan)},
          {"placement", ""},
          {"error", ""}},
         created.Exception());
  co_return created;
}

core::Task<Result<>> ClansCenter::UpdateClan(Clan clan) {
  // The answer carries no clan, so the event describes the one passed in, including its owner.
  const Result<> updated = co_await _api->UpdateClan(clan);
  Report("ClanUpdated",
         {{"clanId", clan.Id},
          {"clanName", clan.Name},
          {"ownerId", clan.OwnerID},
          {"privacySettings", PrivacyName(clan)},
          {"placement", ""},
          {"error", ""}},
         updated.Exception());
  co_return updated;
}

core::Task<Result<JoinClanResult>> ClansCenter::JoinClan(std::string clanId, std::string membershipLevel,
                                                         std::string message) {
  const auto joined = co_await _api->JoinClan(clanId, membershipLevel, message);
  Report("MembershipRequested",
         {{"clanId", clanId},
          {"clanName", ""},
          {"playerId", Self()},
          {"membershipLevel", membershipLevel},
          {"message", message},
          {"error", ""},
          {"placement", ""}},
         joined.Exception());
  co_return joined;
}

// Narrows the API's answer: whether the player was the owner decides on a second event here, and
// the caller learns just success or failure.
core::Task<Result<>> ClansCenter::LeaveClan(std::string clanId) {
  const Result<bool> left = co_await _api->LeaveClan(clanId);
  Report("MemberLeftClan",
         {{"clanId", clanId}, {"clanName", ""}, {"playerId", Self()}, {"error", ""}, {"placement", ""}},
         left.Exception());
  if (left.Value())  // the player was the owner; the next in rank takes over
    Report("ClanOwnershipTransferred",
           {{"clanId", clanId},
            {"clanName", ""},
            {"currentOwnerId", ""},
            {"previousOwnerId", Self()},
            {"placement", ""}},
           nullptr);
  co_return left.IsSuccessful() ? Result<>::Success() : Result<>::Error(left.Exception());
}

core::Task<Result<>> ClansCenter::TransferOwnership(std::string clanId, std::string userId) {
  const Result<> transferred = co_await _api->TransferOwnership(clanId, userId);
  Report("ClanOwnershipTransferred",
         {{"clanId", clanId},
          {"clanName", ""},
          {"currentOwnerId", userId},
          {"previousOwnerId", Self()},
          {"error", ""},
          {"placement", ""}},
         transferred.Exception());
  co_return transferred;
}

// The event's name is kept as a bare pointer across the wait, so it must outlive the task. The
// callers below pass string literals, which do.
core::Task<Result<>> ClansCenter::ChangeMembership(const char* event, std::string clanId, std::string what,
                                                   std::string userId) {
  const Result<> changed = co_await _api->ChangeMembership(clanId, what, userId);
  IAnalytics::Parameters parameters{
      {"clanId", clanId}, {"clanName", ""}, {"playerId", userId}, {"requesterId", Self()}};
  // These two events have level parameters as well, sent empty. The words must match those that
  // PromoteMember and DemoteMember pass.
  if (what == "promote" || what == "demote")
    for (const char* level : {"currentLevel", "previousLevel"}) parameters[level] = "";
  // Report fills in "error" just where the name is present, so it has to be added before the call.
  for (const char* last : {"error", "placement"}) parameters[last] = "";
  Report(event, parameters, changed.Exception());
  co_return changed;
}

// This and the methods below hand on the task of ChangeMembership, pairing the event's name with
// the change that the API expects.
core::Task<Result<>> ClansCenter::PromoteMember(std::string clanId, std::string userId) {
  return ChangeMembership("MemberPromoted", std::move(clanId), "promote", std::move(userId));
}
core::Task<Result<>> ClansCenter::DemoteMember(std::string clanId, std::string userId) {
  return ChangeMembership("MemberDemoted", std::move(clanId), "demote", std::move(userId));
}
core::Task<Result<>> ClansCenter::RemoveMember(std::string clanId, std::string userId) {
  return ChangeMembership("MemberRemoved", std::move(clanId), "delete", std::move(userId));
}
core::Task<Result<>> ClansCenter::ApproveMembership(std::string clanId, std::string userId) {
  return ChangeMembership("MembershipApproved", std::move(clanId), "application/approve", std::move(userId));
}
core::Task<Result<>> ClansCenter::DenyMembership(std::string clanId, std::string userId) {
  return ChangeMembership("MembershipDenied", std::move(clanId), "application/deny", std::move(userId));
}

}  // namespace platform
