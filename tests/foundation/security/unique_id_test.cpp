#include "foundation/security/unique_id.h"

#include <gtest/gtest.h>

using namespace foundation;

TEST(UniqueId, ReadsAllFormsAndRefusesOthers) {
  const UniqueId expected = UniqueId::NamespaceDNS;
  EXPECT_EQ(expected.ToString(), "6ba7b810-9dad-11d1-80b4-00c04fd430c8");
  for (const char* text :
       {"6ba7b810-9dad-11d1-80b4-00c04fd430c8", "6ba7b8109dad11d180b400c04fd430c8",
        "{6BA7B810-9DAD-11D1-80B4-00C04FD430C8}", " (6ba7b8109dad11d180b400c04fd430c8) and more"})
    EXPECT_EQ(UniqueId::Parse(text), expected) << text;

  const std::pair<std::string, std::string> refused[] = {
      {"", "Unrecognized format"},
      {"6ba7b8109dad11d180b400c04fd430c", "Unrecognized format"},
      {"6ba7b810-9dad-11g1-80b4-00c04fd430c8", "Not a hex character"}};
  for (const auto& [text, message] : refused) {
    UniqueId id = expected;
    EXPECT_FALSE(UniqueId::TryParse(text, id));
    EXPECT_EQ(id, UniqueId::Empty);
    try {
      UniqueId::Parse(text);
      ADD_FAILURE() << text;
    } catch (const core::Format& error) {
      EXPECT_EQ(error.what(), message);
    }
  }
}

TEST(UniqueId, NamesGiveTheStandardsIdentifiers) {
  const UniqueId id = UniqueId::GenerateName(UniqueId::NamespaceDNS, "www.example.com");
  EXPECT_EQ(id.ToString(), "2ed6657d-e927-568b-95e1-2665a8aea6a2");
  EXPECT_EQ(id.Version(), 5);
}

TEST(UniqueId, SequentialOnesAreOrderedByTimeAlsoAcrossThreads) {
  std::array<std::vector<UniqueId>, 3> made;
  std::vector<std::thread> threads;
  for (auto& ids : made)
    threads.emplace_back([&ids] {
      for (int i = 0; i < 500; ++i) ids.push_back(UniqueId::GenerateSequential());
    });
  for (auto& thread : threads) thread.join();
  std::set<UniqueId> all;
  for (const auto& ids : made) {
    EXPECT_TRUE(std::ranges::is_sorted(ids, UniqueId::SequentialComparer()));
    all.insert(ids.begin(), ids.end());
  }
  EXPECT_EQ(all.size(), 1500u);
  EXPECT_EQ(all.begin()->Version(), 1);
  EXPECT_EQ(all.begin()->F() & 3, 3);

  // The id contains the time at which it was generated.
  const UniqueId id = UniqueId::GenerateSequential();
  const uint64_t ticks =
      (uint64_t(id.C() & 0x0FFF) << 48) | (uint64_t(uint16_t(id.B())) << 32) | uint32_t(id.A());
  const auto seconds = static_cast<int64_t>(ticks / 10'000'000) - 12'219'292'800;
  EXPECT_NEAR(static_cast<double>(seconds), static_cast<double>(std::time(nullptr)), 2);
  EXPECT_THROW(UniqueId::SequentialComparer::Compare(id, UniqueId::Generate()), core::Format);
}

TEST(UniqueId, BytesAndGuidsComeBackUnchanged) {
  const UniqueId id = UniqueId::Generate();
  EXPECT_EQ(id.Version(), 4);
  EXPECT_EQ(UniqueId(id.ToGuid()), id);
  std::array<uint8_t, 20> data{};
  EXPECT_EQ(id.GetBytes(data, 4), 16u);
  EXPECT_EQ(UniqueId(std::span<const uint8_t>(data).subspan(4)), id);
  EXPECT_THROW(id.GetBytes(data, 5), core::Argument);
  EXPECT_THROW(UniqueId(std::span<const uint8_t>(data).first(15)), core::Argument);
  EXPECT_EQ(UniqueId(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11)
                .CompareTo(UniqueId(0xFFFFFFFF, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0)),
            -1);
}
