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
};

// Writes down what is done to it.
struct FakeClub final : IMetagameClubCache {
  metagame::Club club;
  std::string changes;
  bool isFull = true;

  explicit FakeClub(std::string id = "club1") {
    club.Id = std::move(id);
    club.Trophies = 1000;
  }
  const metagame::ClubSummary* ClubSummary() const override { return &club; }
  const metagame::Club* Club() const override { return isFull ? &club : nullptr; }
  bool IsClubOwner() const override { return false; }
  void SetClubScore(int32_t score) override { club.Trophies = score; }
  void AddMember(const ClubMember& member) override { changes += "+" + member.Id; }
  void RemoveMember(const std::string& memberId) override { changes += "-" + memberId; }
  void SetMemberRole(const std::string& memberId, ClubMemberRole role) override {
    changes += memberId + "=" + std::string(core::Name(role));
  }
  void SetClubOwner(const std::string& memberId) override { changes += memberId + "=Owner"; }
  void AddApplication(const ClubApplication& application) override {
    changes += "?" + application.ApplicantId;
  }
  void RemoveApplication(const std::string& applicantId) override { changes += "!" + applicantId; }
};

}  // namespace metagame
