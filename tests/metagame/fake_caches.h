#pragma once

#include "metagame/caches/player_cache.h"
#include "metagame/caches/premium_cache.h"

// Simple caches for tests that are about something else.
namespace metagame {

struct FakePlayer final : IMetagamePlayerCache {
  int64_t coins = 0, gems = 0;

  const std::string& PublicId() const override { return none; }
  const std::string& Name() const override { return none; }
  const std::string& ProviderUserPicUrl() const override { return none; }
  int32_t Trophies() const override { return 0; }
  int32_t TotalMatches() const override { return 0; }
  int32_t Wins() const override { return 0; }
  void AddTrophies(int32_t) override {}
  void AddSoftCurrency(int32_t value) override { coins += value; }
  void AddHardCurrency(int32_t value) override { gems += value; }
  void RemoveHardCurrency(int32_t value) override { gems -= value; }

  const std::string none;
};

struct FakePremium final : IMetagamePremiumCacheReadonly {
  explicit FakePremium(bool isEnabled = true) : isEnabled(isEnabled) {}
  bool isEnabled, isActive = false;

  bool IsEnabled() const override { return isEnabled; }
  bool IsActive() const override { return isActive; }
};

}  // namespace metagame
