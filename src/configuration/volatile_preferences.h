#pragma once

#include "engine/core/event.h"

namespace configuration {

// What is going on outside of the game while this process lives, such as purchases or screens of other
// programs. Meanwhile the connection stays open even if the game is in the background.
struct VolatilePreferences {
  static VolatilePreferences& Current();

  core::Event<bool> IapStatusUpdated;  // whether anything is being bought or claimed
  bool WaitingForVideoResponse = false, WaitingForShareResponse = false, WaitingForGDPRResponse = false,
       WaitingForSocialLoginResponse = false;

  void AddOngoingIap(const std::string& sku);
  void RemoveOngoingIap(const std::string& sku);
  void AddOngoingOrderClaim(const std::string& transactionId, const std::string& sku);
  void RemoveOngoingOrderClaim(const std::string& transactionId);
  std::string GetOngoingOrderClaim(const std::string& transactionId) const;  // the product; empty if none
  void MarkOrderClaimed(const std::string& transactionId);
  bool IsOrderClaimedOrClaiming(const std::string& transactionId) const;
  void ClearOrderClaims();

  bool WaitingForIapResponse() const { return !_ongoingIaps.empty() || !_ongoingOrderClaims.empty(); }
  // True while the player pays, watches, answers or logs in outside of the game. Sharing doesn't count: whoever
  // copies an invitation may stay in the game.
  bool IsPlayerBusy() const {
    return WaitingForIapResponse() || WaitingForVideoResponse || WaitingForGDPRResponse ||
           WaitingForSocialLoginResponse;
  }
  bool PreventBackgroundDisconnect() const { return IsPlayerBusy() || WaitingForShareResponse; }

 private:
  std::set<std::string> _ongoingIaps, _claimedOrders;
  std::map<std::string, std::string> _ongoingOrderClaims;  // products by transaction
};

}  // namespace configuration
