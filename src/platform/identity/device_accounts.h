#pragma once

#include "engine/core/json.h"
#include "platform/device/platform_player_consent.h"
#include "platform/device/tracking_transparency_service.h"

namespace platform {

// Stands in for the other companies' libraries: who the device's owner is with them. device-accounts.json in
// the data folder, read at each call. A login without an entry isn't offered.
//
//   {"GooglePlayGames": {"id": "g-1001", "name": "Ana", "token": "test:g-1001", "accessToken": "a1"},
//    "SignInWithGoogle": {"id": "s-2001", "next": "cancel"},      // how the next sign-in ends
//    "GameCenter": {"id": "c-4001"}, "SignInWithApple": {"id": "a-5001", "next": "Revoked"},
//    "Facebook": {"id": "f-3001", "friends": ["f-3002"], "next": "Success"},
//    "age": {"available": false, "lower": 18, "upper": 99, "status": 0, "child": false},
//    "advertising": {"id": "38400000-8cf0-11bd-b23e-10b96e40000d", "limited": true},  // he wants no tracking
//    "consent": "Granted"}     // what an earlier version of the game kept: taken over at the first start
json::Value DeviceAccounts(std::string_view entry);  // null when there is none

struct DeviceAccount {
  std::string Id, Name;
  std::string Token;  // without one in the file: a JWT of the id, good for an hour
  std::string AccessToken;
  std::vector<std::string> Friends;
  std::string Next = "Success";  // anything else is the error, "cancel" the player's own wish

  bool Succeeds() const { return !Id.empty() && Next == "Success"; }
  std::string Error() const { return Next == "Success" ? "Nobody is signed in on this device" : Next; }
};
DeviceAccount ReadDeviceAccount(std::string_view provider);  // nobody's when there is no entry

std::optional<AdvertisingId> ReadAdvertisingId();  // none when the device has nothing for advertisers
DataCollectionConsentStatus ReadLegacyConsent();

}  // namespace platform
