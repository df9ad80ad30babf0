/*
 * Implements the Facebook interface with fixed answers, so that a test can derive from it and stay
 * short. Callbacks passed to Init and to the login methods are dropped without being called, so
 * code that waits for one of them gets no answer. The queries describe a kit that is available but
 * not initialised, with nobody logged in.
 */
#pragma once

#include "platform/identity/facebook_sdk.h"

namespace platform {

// Does nothing. Tests override the part that they need.
struct QuietFacebookSdk : IFacebookSdk {
  void Init(std::function<void()>, std::function<void(bool)>) override {}
  bool IsAvailable() const override { return true; }
  bool IsInitialized() const override { return false; }
  std::optional<std::string> AppId() const override { return {}; }
  void LoginWithTrackingPreference(FacebookLoginTracking, const std::vector<std::string>&, OnLogin) override {
  }
  void LogInWithReadPermissions(const std::vector<std::string>&, OnLogin) override {}
  void LogOut() override {}
  bool IsLoggedIn() const override { return false; }
  std::optional<FacebookAccessToken> CurrentAccessToken() const override { return {}; }
  std::optional<FacebookAuthenticationToken> CurrentAuthenticationToken() const override { return {}; }
  std::optional<FacebookProfile> CurrentProfile() const override { return {}; }
  // Answers with no list at all, which callers can tell from an empty list of friends.
  core::Task<std::optional<std::vector<FacebookPerson>>> LoadFriends() override { co_return std::nullopt; }
  bool LogsEventsItself() const override { return false; }
  void SetDataProcessingOptions(const std::vector<std::string>&) override {}
  void SetAdvertiserTracking(bool) override {}
  void ActivateApp() override {}
  void LogPurchase(float, const std::string&, const Parameters&) override {}
};

}  // namespace platform
