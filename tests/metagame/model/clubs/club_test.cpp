/*
 * Reads a club from an answer of the server, changes its members and checks that the count, the
 * trophies and the owner follow. Badges and Club Slam courts are converted to their names and
 * back.
 */
#include "metagame/model/clubs/club.h"

#include <gtest/gtest.h>

#include "engine/core/fields.h"
#include "metagame/model/clubs/club_badge.h"
#include "metagame/model/clubs/club_slam_court.h"

namespace metagame {

// Ann's `role` and `rank` disagree on purpose, Bob has neither, and "cat" applies twice.
static json::Value Answer() {
  return json::Parse(R"({"id": "0123456789abcdef", "name": "Aces", "badge": "badge-lion-red", "region": "en",
      "trophies": 900, "autoApprove": true, "allowApplication": true, "description": "", "division": "rookie1",
      "minPlayerTrophies": 50, "cheerUpLastUpdate": "2025-01-06T00:00:00Z",
      "members": [{"publicId": "ann", "name": "Ann", "trophies": 500, "lastLogin": "2025-01-06T00:00:00Z",
                   "role": "boss", "rank": "OWNER"},
                  {"publicId": "bob", "name": "Bob", "trophies": 400, "lastLogin": "2025-01-06T00:00:00Z"}],
      "applications": [{"applicantPublicId": "cat", "message": "hi"}, {"applicantPublicId": "cat"}]})");
}

TEST(ClubTest, MembersChange) {
  Club club = Club::Read(Answer());
  EXPECT_EQ(club.Code(), "#01234567");
  EXPECT_EQ(club.GetOwner()->Id, "ann");
  // Bob has no rank and so becomes an ordinary member, while Ann is the owner by her `rank`,
  // whatever her `role` says.
  EXPECT_EQ(club.FindMember("bob")->Role, ClubMemberRole::Member);
  ASSERT_EQ(club.Applications.size(), 1);
  // Applications are kept by applicant, and the later one without a message has replaced "hi".
  EXPECT_EQ(club.Applications.at("cat").Message, "");

  // The client may hear of a new member twice: from an answer and from the chat.
  club.AddMember({.Id = "cat"});
  club.AddMember({.Id = "cat", .Name = "Cat"});
  EXPECT_EQ(club.MemberCount, 3);
  EXPECT_EQ(club.FindMember("cat")->Name, "Cat");
  EXPECT_TRUE(club.SetMemberRole("cat", ClubMemberRole::SubLeader));
  EXPECT_EQ(json::From(*club.FindMember("cat"))["role"].Text(), "subleader");
  EXPECT_TRUE(club.RemoveMember("ann"));
  EXPECT_FALSE(club.RemoveMember("ann"));
  EXPECT_EQ(club.MemberCount, 2);
  // The club had 900 trophies; Ann took her 500 with her and Cat brought none. Nobody succeeds
  // Ann, so callers must expect a club without an owner.
  EXPECT_EQ(club.Trophies, 400);
  EXPECT_EQ(club.GetOwner(), nullptr);
}

// The second argument of `Read` permits missing members; without it, they are an error.
TEST(ClubTest, OnlyAClubThatWasJustFoundedMayBeIncomplete) {
  json::Value answer = Answer();
  answer.Remove("minPlayerTrophies");
  EXPECT_THROW(Club::Read(answer), core::Error);
  EXPECT_EQ(Club::Read(answer, true).Name, "Aces");
}

TEST(ClubTest, BadgesAndCourtsHaveTheirNames) {
  EXPECT_EQ(ClubBadge("badge-lion-red"), ClubBadge("lion", "red"));
  // The fourth part is accepted, but it isn't kept. A badge without a colour is constructed as
  // well, and only `valid` tells that it can't be used.
  EXPECT_EQ(ClubBadge("badge-lion-red-4").ToString(), "badge-lion-red");
  EXPECT_FALSE(ClubBadge("badge-lion").valid);

  using Courts = ClubSlamCourtExtensions;
  EXPECT_EQ(Courts::GetCourtFromTourId(Courts::GetTourId(ClubSlamCourt::Hard2)), ClubSlamCourt::Hard2);
  // The number of the court isn't part of the asset's name, so courts can share an asset.
  EXPECT_EQ(Courts::GetAssetName(ClubSlamCourt::Football4), "ClubSlamFootballCourt");
  EXPECT_FALSE(Courts::IsClubSlamCourt("TourClubSlamhard1"));
  EXPECT_THROW(Courts::GetTourId(static_cast<ClubSlamCourt>(8)), core::Argument);
}

}  // namespace metagame
