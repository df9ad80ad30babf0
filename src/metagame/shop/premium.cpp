/*
 * Keeps the player's pass in step with the back end and the clock. GetPremium requests the data
 * and hands it to UpdateCache, which stores the period and flags and notifies observers. IsActive
 * compares the period with the clock on each call, so its result can change without a new answer.
 */
#include "metagame/shop/premium.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"

namespace {

struct Period {
  std::string startsAt, endsAt, type;
};
struct PremiumAnswer {
  bool ownedByAnotherAccount = false, purchaseBlocked = false;
  std::optional<Period> premium;
};

constexpr std::string_view Names[] = {"weekly", "weekly_free_trial", "monthly"};  // indexed by PremiumType

}  // namespace

using json::Optional;

FIELDS(Period, {"startsAt", &R::startsAt}, {"endsAt", &R::endsAt}, {"type", &R::type, Optional})
FIELDS(PremiumAnswer, {"ownedByAnotherAccount", &R::ownedByAnotherAccount, Optional},
       {"purchaseBlocked", &R::purchaseBlocked, Optional}, {"premium", &R::premium, Optional})

namespace metagame {

std::string_view PremiumTypeExtensions::String(PremiumType type) {
  // Null is -1, which becomes the largest size_t and so fails the bounds check below.
  const auto index = static_cast<size_t>(type);
  return index < std::size(Names) ? Names[index] : "null";
}

PremiumType PremiumTypeExtensions::ToPremiumType(std::string_view text) {
  const auto name = std::ranges::find(Names, text);
  return name == std::end(Names) ? PremiumType::Null : static_cast<PremiumType>(name - Names);
}

void MetagamePremiumCache::UpdateCache(const json::Value& data) {
  if (data.IsNull()) return;
  const PremiumAnswer answer = json::Read<PremiumAnswer>(data, json::Complete, "premium");
  // An answer without a pass leaves Start, End and Type as they were, while the two flags below
  // are still replaced.
  if (answer.premium) {
    // If the pass starts at 1000 and the local clock shows 990, Start becomes 990, so the start
    // doesn't hold the pass back.
    const int64_t start = foundation::SecondsSinceStringDateWithMillis(answer.premium->startsAt);
    End = foundation::SecondsSinceStringDateWithMillis(answer.premium->endsAt);
    // No pass is sold that begins later, but the game's clock may be behind the back end's.
    Start = std::min(start, _clock->Now());
    Type = PremiumTypeExtensions::ToPremiumType(answer.premium->type);
  }
  PremiumOwnedByAnotherAccount = answer.ownedByAnotherAccount;
  IsPurchaseBlocked = answer.purchaseBlocked;
  _wasActive = IsActive();
  NotifyObservers();
}

void MetagamePremiumCache::NotifyIfActiveChanged() {
  if (std::exchange(_wasActive, IsActive()) != _wasActive) NotifyObservers();
}

bool MetagamePremiumCache::IsActive() const {
  const int64_t now = _clock->Now();
  // In the second End the pass can still be active, though RemainingTime already gives 0.
  return !PremiumOwnedByAnotherAccount && Start <= now && now <= End;
}

int64_t MetagamePremiumCache::RemainingTime() const { return std::max<int64_t>(0, End - _clock->Now()); }

PremiumPerksConfig MetagamePremiumCache::Perks() const {
  PremiumPerksConfig perks = _config->PerksConfig;
  perks.FreeEntryEnabled = false;  // there are no free entries, whatever the document says
  // Both the pass's config and the remote configuration must allow the bag queue.
  perks.BagQueueEnabled &= _configuration->RemoteConfiguration().TourMechanicConfiguration.BagQueueEnabled;
  return perks;
}

bool MetagamePremiumCache::ShowBagQueueForAllUsers() const {
  return _configuration->RemoteConfiguration().TourMechanicConfiguration.ShowBagQueueForAllUsers;
}

core::Task<bool> MetagamePremiumClient::GetPremium() {
  // Copied, since the client may be destroyed while the request is out.
  const auto premium = _premium;
  const auto season = _season;
  // Read before the update: the track is unlocked only if this answer turns an inactive pass
  // active.
  const bool wasActive = premium->IsActive();
  const json::Value answer = co_await _queue->RequestAsync("metagame.premiumHandler.getPlayerPremium");
  premium->UpdateCache(answer);
  if (!wasActive && premium->IsActive()) season->UnlockPremiumTrack();
  co_return premium->PremiumOwnedByAnotherAccount;
}

}  // namespace metagame
