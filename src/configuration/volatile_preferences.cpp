/*
 * Keeps track of purchases and order claims in memory only, so a restart forgets them. Adding or
 * removing one raises IapStatusUpdated after the change, so listeners that query the object see
 * the new state.
 */
#include "configuration/volatile_preferences.h"

namespace configuration {

VolatilePreferences& VolatilePreferences::Current() {
  static auto* const preferences = new VolatilePreferences;  // leaked: purchases may still end during exit
  return *preferences;
}

void VolatilePreferences::AddOngoingIap(const std::string& sku) {
  _ongoingIaps.insert(sku);
  IapStatusUpdated(true);
}

void VolatilePreferences::RemoveOngoingIap(const std::string& sku) {
  _ongoingIaps.erase(sku);
  // Stays true while another purchase or a claim is still open.
  IapStatusUpdated(WaitingForIapResponse());
}

void VolatilePreferences::AddOngoingOrderClaim(const std::string& transactionId, const std::string& sku) {
  // Claiming the same transaction again replaces its product.
  _ongoingOrderClaims[transactionId] = sku;
  IapStatusUpdated(true);
}

void VolatilePreferences::RemoveOngoingOrderClaim(const std::string& transactionId) {
  _ongoingOrderClaims.erase(transactionId);
  IapStatusUpdated(WaitingForIapResponse());
}

std::string VolatilePreferences::GetOngoingOrderClaim(const std::string& transactionId) const {
  const auto claim = _ongoingOrderClaims.find(transactionId);
  return claim == _ongoingOrderClaims.end() ? "" : claim->second;
}

void VolatilePreferences::MarkOrderClaimed(const std::string& transactionId) {
  // Orders without an id can't be told apart: remembering one would make all others look claimed.
  if (!transactionId.empty()) _claimedOrders.insert(transactionId);
}

bool VolatilePreferences::IsOrderClaimedOrClaiming(const std::string& transactionId) const {
  return !transactionId.empty() &&
         (_claimedOrders.contains(transactionId) || _ongoingOrderClaims.contains(transactionId));
}

// Forgets purchases as well as claims, without raising IapStatusUpdated.
void VolatilePreferences::ClearOrderClaims() {
  _ongoingIaps.clear();
  _ongoingOrderClaims.clear();
  _claimedOrders.clear();
}

}  // namespace configuration
