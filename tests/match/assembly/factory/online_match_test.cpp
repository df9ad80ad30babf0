#include "match/assembly/factory/online_people.h"

namespace match {
namespace {

using testing::LetPersonPlay;
using testing::MatchOfTwoPeople;
using testing::OnlineClient;
using testing::OnlineMatch;
using testing::ScoreOf;

void PlayAndExpectNoSurprises(int32_t seed, const testing::NetworkQuality& quality) {
  SCOPED_TRACE(seed);
  OnlineMatch match(MatchOfTwoPeople(seed), quality, LetPersonPlay);
  match.Play();
  for (size_t i = 0; i < 2; ++i) {
    OnlineClient& client = match.Client(i);
    EXPECT_EQ(ScoreOf(client.contexts), ScoreOf(match.Server().Contexts()));
    EXPECT_EQ(match.Mispredictions(client), "");
  }
}

TEST(OnlineMatch, ClientsPredictWhatTheServerDecides) {
  for (const int32_t seed : {1, 2, 3, 18, 131}) PlayAndExpectNoSurprises(seed, {});
}

// 100 to 150 ms each way, and every twentieth packet lost.
TEST(OnlineMatch, ClientsPredictOverAPoorNetworkToo) {
  for (const int32_t seed : {2, 7, 8})
    PlayAndExpectNoSurprises(seed, {.Delay = 2, .Jitter = 1, .LossPercent = 5});
}

TEST(OnlineMatch, RunsAgainFromTheMessagesThatPeopleSent) {
  OnlineMatch match(MatchOfTwoPeople(1), {}, LetPersonPlay);
  match.Play();
  const ReplayOutcome& recorded = match.Outcome();
  const auto replay = std::make_shared<Replay>(
      ExtractReplay(match.Server().Contexts(), match.Server().Match(), GameplayRemoteConfig(), recorded));
  ASSERT_GT(replay->MessageHistory.size(), 10u);
  replay->Inputs.clear();
  const testing::Watched watched = testing::Watch(replay);
  EXPECT_EQ(watched.Scores.at(Team::A), recorded.scoreTeamA);
  EXPECT_EQ(watched.Scores.at(Team::B), recorded.scoreTeamB);
  EXPECT_EQ(watched.Stats.WrongRallies, 0);
}

TEST(OnlineMatch, RunsAgainToTheBitAfterAPoorNetwork) {
  for (const int32_t seed : {1, 2, 3}) {
    SCOPED_TRACE(seed);
    OnlineMatch match(MatchOfTwoPeople(seed), {.Delay = 2, .Jitter = 3, .LossPercent = 10}, LetPersonPlay);
    match.Play();
    const Replay replay = ExtractReplay(match.Server().Contexts(), match.Server().Match(),
                                        GameplayRemoteConfig(), match.Outcome());
    ASSERT_GE(replay.Snapshots.size(), 3u);
    testing::ExpectSameCourse(replay);
  }
}

}  // namespace
}  // namespace match
