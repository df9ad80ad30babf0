#pragma once

#include "engine/core/json.h"
#include "platform/device/platform_player_consent.h"
#include "platform/device/tracking_transparency_service.h"

namespace platform {

// Stands in for other companies' libraries: returns what they would say about the device's owner. Reads
// device-accounts.json in the data folder at each call. Players can't use a login that has no entry there.
//
//   {"GooglePlayGames": {"id": "g-1001", "name": "Ana", "token": "test:g-1001", "accessToken": "a1"},
//    "SignInWithGoogle": {"id": "s-2001", "next": "cancel"},      // how the next sign-in ends
//    "GameCenter": {"id": "c-4001"}, "SignInWithApple": {"id": "a-5001", "next": "Revoked"},
//    "Facebook": {"id": "f-3001", "friends": ["f-3002"], "next": "Success"},
//    "age": {"available": false, "lower": 18, "upper": 99, "status": 0, "child": false},
//    "advertising": {"id": "38400000-8cf0-11bd-b23e-10b96e40000d", "limited": true},  // no tracking wanted
//    "consent": "Granted"}     // the answer in an earlier version of the game: taken over at the first start
json::Value DeviceAccounts(std::string_view entry);  // null when there is none

struct DeviceAccount {
  std::string Id, Name;
  std::string Token;  // default: an unsigned JWT for the id, valid for an hour
  std::string AccessToken;
  std::vector<std::string> Friends;
  std::string Next = "Success";  // anything else is an error; "cancel": the player cancels

  bool Succeeds() const { return !Id.empty() && Next == "Success"; }
  std::string Error() const { return Next == "Success" ? "Nobody is signed in on this device" : Next; }
};
DeviceAccount ReadDeviceAccount(std::string_view provider);  // empty if there is no entry

std::optional<AdvertisingId> ReadAdvertisingId();  // nullopt if the device has no id for advertisers
DataCollectionConsentStatus ReadLegacyConsent();

}  // namespace platform
