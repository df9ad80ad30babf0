#include "backend/population.h"

#include <gtest/gtest.h>

#include "backend/controls.h"
#include "backend/documents.h"
#include "backend/matches/matchmaker.h"
#include "engine/core/folders.h"
#include "engine/core/utf8.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

struct PopulationTest : ::testing::Test {
  const Documents documents{core::Folders::Content() / "metagame"};
  const Controls controls{core::Folders::Data() / "none.json"};
  const Clock clock{controls};
  const Population population{documents, clock};
};

TEST_F(PopulationTest, EverybodyHasAPlaceAndAProperName) {
  EXPECT_EQ(Population::TrophiesOf(1), 9000);
  EXPECT_EQ(Population::TrophiesOf(Population::kSize), 0);
  EXPECT_NEAR(Population::CountAbove(412), 12'710, 15);
  EXPECT_EQ(Population::CountAbove(100'000), 0);
  std::set<std::string> names;
  for (int32_t number = 1; number <= Population::kSize; number += 7) {
    const Population::Inhabitant somebody = population.At(number);
    ASSERT_EQ(Population::FindInhabitant(somebody.id), number);
    const size_t length = core::utf8::Length(somebody.name);
    ASSERT_TRUE(length >= 3 && length <= 10) << somebody.name;
    names.insert(somebody.name);
  }
  EXPECT_GT(names.size(), 2000u);
  EXPECT_EQ(Population::FindInhabitant("me"), std::nullopt);
}

TEST_F(PopulationTest, DecksAreWhatTheirTrophiesAllow) {
  const auto& items = *documents.Configs().ItemsConfig;
  std::map<int32_t, int32_t> levels{{1600, 8}, {2300, 10}, {3000, 12}};
  const auto bots = MatchmakingSettings::Read(documents);
  // Here, the cards have the same level as those of bots in matches.
  for (const int32_t trophies : {0, 29, 30, 99, 100, 299, 300, 699, 700, 1000})
    levels[trophies] = bots.SkillFor(trophies, 0).metadata.cardLevel;
  for (const auto& [trophies, level] : levels) {
    const auto deck = population.DeckOf(population.FindByName("Ann", trophies));
    ASSERT_EQ(deck.size(), core::Members<match::ItemType>().size());
    EXPECT_TRUE(items.GetItemConfig(deck[0].id).IsCharacter());
    for (const Population::Card& card : deck) {
      const metagame::ItemConfig& config = items.GetItemConfig(card.id);
      EXPECT_EQ(config.GetDisplayLevel(card.level), std::min(level, config.GetDisplayMaxLevel())) << trophies;
    }
  }
}

TEST_F(PopulationTest, ClubsHaveStrongerAndWeakerMembers) {
  std::set<std::string> names;
  for (int32_t number = 1; number <= Population::kClubs; ++number)
    names.insert(population.ClubAt(number).Name);
  EXPECT_EQ(names.size(), static_cast<size_t>(Population::kClubs));

  const metagame::Club club = population.ClubAt(3);
  EXPECT_EQ(Population::FindClub(club.Id), 3);
  EXPECT_EQ(club.GetOwner()->Id, population.At(3).id);
  EXPECT_EQ(club.Members.back().Id, population.At(4803).id);
  int32_t trophies = 0;
  for (const metagame::ClubMember& member : club.Members) trophies += member.Trophies;
  EXPECT_EQ(club.Trophies, trophies);
  for (int32_t number = 1; number <= Population::kSize; ++number) {
    const Population::Membership member = Population::MembershipOf(number);
    ASSERT_EQ(Population::NumberOf(member), number);
    ASSERT_TRUE(member.club >= 1 && member.club <= Population::kClubs);
    ASSERT_TRUE(member.place >= 0 && member.place < Population::kClubSize);
  }
  EXPECT_EQ(club.MemberCount, Population::kClubSize);
  EXPECT_EQ(club.Division, "master1");
  EXPECT_EQ(population.ClubAt(Population::kClubs).Division, "beginner");
}

}  // namespace backend
