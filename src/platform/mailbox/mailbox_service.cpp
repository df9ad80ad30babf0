#include "platform/mailbox/mailbox_service.h"

#include "engine/core/delay.h"

namespace platform {

MailboxService::MailboxService(Services services, const MailboxOptions& options,
                               std::filesystem::path storage)
    : _services(std::move(services)),
      _api(core::Make<MailboxApi>(_services.NetworkClient, _services.Identification, _services.DeviceInfo,
                                  options)),
      _storage(std::move(storage)),
      _secondsBetweenFlushes(options.FlushInterval / 1000.0) {
  _services.Logger->WithPrefix("[Mailbox]");
  FollowPlayer(_services.Identification->Player);
  _services.Identification->PlayerUpdated.Add<&MailboxService::FollowPlayer>(this);
  _services.ApplicationEvents->ApplicationEnteredForeground.Add<&MailboxService::FlushNow>(this);
  FlushPeriodically().Forget();
}

void MailboxService::Dispose() {
  _end.Cancel();
  _services.ApplicationEvents->ApplicationEnteredForeground.Remove<&MailboxService::FlushNow>(this);
}

// What one player has claimed is never sent in another's name.
void MailboxService::FollowPlayer(const PlatformPlayer& player) {
  if (_pendingClaims && player.AccountId == _accountId) return;
  _accountId = player.AccountId;
  const std::filesystem::path folder =
      _storage / "mailbox" / _services.Identification->TenantId() / _accountId;
  std::error_code full;  // ignored: without the folder, the store refuses claims
  std::filesystem::create_directories(folder, full);
  _pendingClaims =
      std::make_shared<PendingClaimsStore>(FilePersistency(folder / "pending_claims.json"), _services.Logger);
}

void MailboxService::Report(const ExceptionPtr& error) const {
  _services.Logger->LogError(*error, error->what());
}

template <class T>
core::Task<Result<T>> MailboxService::Reporting(core::Task<Result<T>> request) {
  Result<T> result = co_await request;
  if (!result.IsSuccessful()) Report(result.Exception());
  co_return result;
}

core::Task<Result<std::vector<Mail>>> MailboxService::GetMails() { return Reporting(_api->GetMails()); }
core::Task<Result<std::vector<Claim>>> MailboxService::GetClaims() { return Reporting(_api->GetClaims()); }
core::Task<Result<std::vector<Claim>>> MailboxService::AddClaim(std::string message, json::Value resources,
                                                                std::string sourceName,
                                                                std::string sourceId) {
  return Reporting(
      _api->AddClaim(std::move(message), std::move(resources), std::move(sourceName), std::move(sourceId)));
}

core::Task<Result<std::vector<Claim>>> MailboxService::GetUnclaimedClaims() {
  const Result<std::vector<Claim>> all = co_await GetClaims();
  if (!all.IsSuccessful()) co_return all;
  std::vector<Claim> claims = all.Value();
  std::erase_if(claims, [&](const Claim& claim) {
    return claim.Claimed || _pendingClaims->Claims().contains(claim.Id);
  });
  co_return Result<std::vector<Claim>>(std::move(claims));
}

core::Task<Result<>> MailboxService::Put(const std::string& claimId, ClaimMethod method) const {
  switch (method) {
    case ClaimMethod::MarkAsClaimed: return _api->MarkAsClaimed(claimId);
    case ClaimMethod::ProcessClaim: return _api->ProcessClaim(claimId);
  }
  // A newer version of the program stored this claim, and may be back one day.
  return core::Task<Result<>>::Completed(
      Result<>::Error(MailboxException("Unknown claim method " + std::to_string(int32_t(method)))));
}

// True if the service has decided. A conflict means that the goods were given for an earlier request, whose
// answer was lost.
static bool IsSettled(const Result<>& result, ClaimMethod method) {
  constexpr int32_t conflict = 409;
  const auto* const error = dynamic_cast<const MailboxException*>(result.Exception().get());
  return result.IsSuccessful() ||
         (method == ClaimMethod::ProcessClaim && error && error->HttpStatusCode == conflict);
}

core::Task<Result<>> MailboxService::SendClaim(std::string claimId, ClaimMethod method) {
  const auto pending = _pendingClaims;  // somebody else may play when the answer comes
  if (!pending->TryAdd(claimId, method))
    co_return Result<>::Error(MailboxException("Failed to persist pending claim before " +
                                               std::string(core::Name(method)) + " network call."));
  const Result<> result = co_await Put(claimId, method);
  if (!IsSettled(result, method))
    Report(result.Exception());
  else if (!pending->TryRemove(claimId))
    _services.Logger->LogWarning(
        "Claim '{0}' was confirmed remotely but could not be removed from local pending state.", {claimId});
  co_return result;
}

void MailboxService::FlushNow() {
  if (!_isFlushing) FlushPendingClaims().Forget();
}

core::Task<> MailboxService::FlushPendingClaims() {
  const auto pending = _pendingClaims;
  const auto claims = pending->Claims();
  if (claims.empty()) co_return;
  _isFlushing = true;
  _services.Logger->LogDebug("Flushing {0} pending claim(s)", {claims.size()});
  for (const auto& [claimId, method] : claims) {
    if (pending != _pendingClaims) break;  // the player has changed
    const Result<> result = co_await Put(claimId, method);
    if (IsSettled(result, method))
      pending->TryRemove(claimId);
    else
      _services.Logger->LogWarning("Flush failed for claim '{0}': {1}",
                                   {claimId, result.Exception()->what()});
  }
  _isFlushing = false;
}

core::Task<> MailboxService::FlushPeriodically() {
  const core::CancelToken end = _end.Token();
  while (!end.IsCancelled()) {
    co_await core::Delay(_secondsBetweenFlushes, end);
    if (!_isFlushing) co_await FlushPendingClaims();
  }
}

}  // namespace platform
