/*
 * Checks how PlatformAgeAssurance stands between the game and an age library that may throw, fail
 * to start or answer from another thread. AgeSdk plays that library: it keeps the success
 * callbacks it is given, and a test calls them when it chooses. Make hands the same sdk and
 * identification to each adapter it builds, so a test can change either one and look at what the
 * adapter passes on.
 */
#include "platform/accounts/platform_age_assurance.h"

#include "engine/core/engine_test.h"

namespace platform {
namespace {

struct AgeSdk final : IAgeAssuranceSdk {
  bool starts = true;
  std::string player;
  std::vector<OnSignals> requests;

  bool Initialize(const std::string& playerId, const std::string&) override {
    player = playerId;
    return starts;
  }
  void SetPlayerId(const std::string& playerId) override { player = playerId; }
  bool IsAgeVerificationAvailable() override { throw core::Error("not now"); }
  void RequestAgeSignals(OnSignals success, OnError) override { requests.push_back(std::move(success)); }
  int32_t GetAgeLower() override { return 13; }
  int32_t GetAgeUpper() override { throw core::Error("not now"); }
  bool IsChild() override { return true; }
  int32_t GetVerificationStatus() override { return -7; }
  int32_t GetResolutionStatus() override { return 1; }
  void OpenSettings() override { throw core::Error("no settings"); }
};

struct AgeAssuranceTest : core::EngineTest {
  std::shared_ptr<AgeSdk> sdk = std::make_shared<AgeSdk>();
  std::shared_ptr<Identification> identification = std::make_shared<Identification>();
  std::shared_ptr<PlatformAgeAssurance> Make() {
    return core::Make<PlatformAgeAssurance>(MakeNullPlatformLogger(), identification, sdk);
  }
};

TEST_F(AgeAssuranceTest, TheLastRequestIsAnsweredOnTheMainThread) {
  const auto age = Make();
  const auto first = age->RequestAgeSignals(), second = age->RequestAgeSignals();
  EXPECT_TRUE(first.IsCancelled());
  // Both callbacks run on a worker thread, the overtaken request's included. After the join the
  // answer is there, so second stays open only for want of a frame.
  std::thread([&] {
    for (const auto& answer : sdk->requests) answer(13, 15, 3);
  }).join();
  EXPECT_FALSE(second.IsEnded());
  core::Frame::Step(0.1);
  EXPECT_EQ(second.Get().Value().AgeUpper, 15);
  EXPECT_EQ(second.Get().Value().Status, VerificationStatus::Unknown);  // a status from a newer library
}

TEST_F(AgeAssuranceTest, FaultsOfTheLibraryStayInside) {
  auto age = Make();
  EXPECT_EQ(age->GetAgeLower(), 13);
  // GetAgeUpper throws in the fake and becomes -1; the status -7 comes out as Unknown.
  EXPECT_EQ(age->GetAgeUpper(), -1);
  EXPECT_EQ(age->VerificationStatus(), VerificationStatus::Unknown);
  EXPECT_EQ(age->ResolutionStatus(), ResolutionStatus::Resolved);
  EXPECT_FALSE(age->CheckAgeVerificationAvailability().IsSuccessful());
  age->OpenSettings();

  sdk->starts = false;
  age = Make();
  // The fake would still answer 13 and true, so -1 and false show that a library that didn't start
  // isn't relied on.
  EXPECT_EQ(age->GetAgeLower(), -1);
  EXPECT_FALSE(age->IsChild());
  EXPECT_STREQ(age->RequestAgeSignals().Get().Exception()->what(), "Bridge not initialized");
  EXPECT_TRUE(sdk->requests.empty());
}

TEST_F(AgeAssuranceTest, TheLibraryKnowsWhoPlays) {
  identification->Player.AccountId = "ana";
  auto age = Make();
  EXPECT_EQ(sdk->player, "ana");
  identification->PlayerUpdated(PlatformPlayer{.AccountId = "eve"});
  EXPECT_EQ(sdk->player, "eve");
  // identification outlives the adapter, which must stop listening when it goes; otherwise the
  // last update would set ana.
  age = nullptr;
  identification->PlayerUpdated(PlatformPlayer{.AccountId = "ana"});
  EXPECT_EQ(sdk->player, "eve");
}

}  // namespace
}  // namespace platform
