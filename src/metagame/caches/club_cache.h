#pragma once

#include "engine/core/date_time.h"
#include "metagame/caches/metagame_cache.h"
#include "metagame/model/clubs/club_roles.h"

namespace metagame {

struct ClubMember {
  std::string Id, Name, ProfileImageUrl;
  ClubMemberRole Role = ClubMemberRole::Member;
  int32_t Trophies = 0;
  core::DateTime LastLogin;
};

struct ClubApplication {
  std::string ApplicantId, ApplicantName, ApplicantImageUrl;
  int32_t ApplicantTrophies = 0;
  std::string Message;
};

// The local player's club. Without one, or with only its summary, changes to its members do nothing.
class IMetagameClubCache : public MetagameCache<IMetagameClubCache> {
 public:
  virtual bool IsInAClub() const = 0;
  virtual const std::string& ClubId() const = 0;  // empty in no club
  virtual int32_t Trophies() const = 0;
  virtual bool HasFullClubInformation() const = 0;  // with its members and applications

  virtual void SetClubScore(int32_t score) = 0;
  virtual void AddMember(const ClubMember& member) = 0;
  virtual void RemoveMember(const std::string& memberId) = 0;
  virtual void SetMemberRole(const std::string& memberId, ClubMemberRole role) = 0;
  virtual void SetClubOwner(const std::string& memberId) = 0;
  virtual void AddApplication(const ClubApplication& application) = 0;
  virtual void RemoveApplication(const std::string& applicantId) = 0;
};

}  // namespace metagame
