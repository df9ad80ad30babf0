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
  std::string id, changes;
  int32_t score = 1000;
  bool isFull = true;

  bool IsInAClub() const override { return !id.empty(); }
  const std::string& ClubId() const override { return id; }
  int32_t Trophies() const override { return score; }
  bool HasFullClubInformation() const override { return isFull; }
  void SetClubScore(int32_t newScore) override { score = newScore; }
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
