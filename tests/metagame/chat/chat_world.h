#pragma once

#include "metagame/caches/club_cache.h"
#include "metagame/caches/player_cache.h"

namespace metagame {

struct FakePlayer final : IMetagamePlayerCacheReadonly {
  std::string id = "me", name = "Me", picture;
  const std::string& PublicId() const override { return id; }
  const std::string& Name() const override { return name; }
  const std::string& ProviderUserPicUrl() const override { return picture; }
  int32_t Trophies() const override { return 100; }
  int32_t TotalMatches() const override { return 0; }
  int32_t Wins() const override { return 0; }
};

struct FakeClub final : IMetagameClubCacheReadonly {
  metagame::Club club;

  explicit FakeClub(std::string id = "club1") {
    club.Id = std::move(id);
    club.Trophies = 1000;
  }
  const metagame::ClubSummary* ClubSummary() const override { return &club; }
  const metagame::Club* Club() const override { return &club; }
  bool IsClubOwner() const override { return false; }
  bool IsPlayerMuted(const std::string&) const override { return false; }
};

}  // namespace metagame
