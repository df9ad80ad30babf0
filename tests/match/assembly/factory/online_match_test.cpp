/*
 * Plays whole matches between a server and two simulated clients over a network of chosen quality,
 * then compares what the clients predicted with what the server decided. A test builds an
 * OnlineMatch with a callback that provides each client's services, calls Play and reads the
 * results afterwards. Hooks such as Swallows and AfterStep act during Play, so they are set before
 * it. The last tests turn the server's record into a Replay and simulate it again.
 */
#include "match/assembly/factory/online_people.h"
#include "match/model/components/emoji_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/input_context.h"
#include "match/simulation/cheats/physics_stats_override_utils.h"
#include "match/simulation/config/gameplay_content.h"

namespace match {
namespace {

using testing::LetPersonPlay;
using testing::MatchOfTwoPeople;
using testing::OnlineClient;
using testing::OnlineMatch;
using testing::ScoreOf;

// Checks the predictions as well as the score, because a client that was corrected on the way can
// still end with the right score.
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

// Packets take 100 to 150 ms each way, and every twentieth is lost.
TEST(OnlineMatch, ClientsPredictOverAPoorNetworkToo) {
  // The numbers count steps of 50 ms: a Delay of 2 is 100 ms, and a Jitter of 1 adds up to one
  // step more.
  for (const int32_t seed : {2, 7, 8})
    PlayAndExpectNoSurprises(seed, {.Delay = 2, .Jitter = 1, .LossPercent = 5});
}

// Taps to run in the same step in which a serve begins.
class HastyPerson : public testing::Person {
 public:
  explicit HastyPerson(OnlineClient& client)
      : Person(client.contexts, client.id, client.match.Seed),
        _serveStarts(client.contexts.gameState.GetGroup(
            GameStateMatcher::AnyOf(GameStateMatcher::StartRally, GameStateMatcher::RetryServe))) {}

  // The tap goes in before the base class hands out its input. After it, the tap would wait for
  // the next call and miss the step in which the serve begins.
  std::vector<RawInput> Consume() override {
    if (!_serveStarts.IsEmpty()) Tapped({100, 300});
    return Person::Consume();
  }

 private:
  const ecs::Group<GameStateEntity> _serveStarts;
};

TEST(OnlineMatch, NobodyRunsAwayFromAServe) {
  OnlineMatch match(MatchOfTwoPeople(13), {.Delay = 2, .Jitter = 4, .LossPercent = 5, .LongestHang = 5},
                    [](OnlineClient& client, core::Services& services) {
                      LetPersonPlay(client, services);
                      // Comes after LetPersonPlay, which provides a plain Person under the same
                      // interface; the later one has to win. The court view from that call stays.
                      services.Provide<ISwipeSource>(std::make_shared<HastyPerson>(client));
                    });
  match.Play();
  for (size_t i = 0; i < 2; ++i) EXPECT_EQ(match.Mispredictions(match.Client(i)), "");
}

// Packets take 300 to 350 ms each way, and every tenth is lost.
TEST(OnlineMatch, StrokesCountFromFarAway) {
  size_t made = 0, refused = 0;
  for (int32_t seed = 1; seed <= 50; ++seed) {
    OnlineMatch match(MatchOfTwoPeople(seed), {.Delay = 6, .Jitter = 1, .LossPercent = 10}, LetPersonPlay);
    match.Play();
    made += match.StrokesMade().size();
    refused += match.StrokesRefused().size();
  }
  EXPECT_GT(made, 500u);
  // Fewer than one refusal per hundred strokes: with 501 made, 5 refusals pass and 6 do not.
  // Multiplying avoids the rounding of an integer division.
  EXPECT_LT(refused * 100, made);
}

// The ball's toss arrives, but the stroke is lost.
TEST(OnlineMatch, AServeThatNeverComesIsAFaultBeforeItCostsThePoint) {
  OnlineMatch match(MatchOfTwoPeople(1), {}, LetPersonPlay);
  const auto faults = match.Server().Contexts().gameState.GetGroup(GameStateMatcher::Fault);
  // Stays empty until the first fault, and so doubles as the flag that both hooks read.
  std::string scoreAtFault;
  // Drops strokes until a fault has been noted, then lets them through. Other types of input pass,
  // which is how the toss arrives.
  match.Swallows = [&](const InputPayload& input) {
    return scoreAtFault.empty() && TypeOf(input) == InputMessageType::StrokeInput;
  };
  match.AfterStep = [&](OnlineClient&) {
    if (scoreAtFault.empty() && !faults.IsEmpty()) scoreAtFault = ScoreOf(match.Server().Contexts());
  };
  match.Play();
  EXPECT_EQ(scoreAtFault, "0:0");
}

// Client and server both take the new stats at the start, so no player is moved back.
TEST(OnlineMatch, ClientsPredictADevelopersStats) {
  const auto cheats = std::make_shared<ServerCheats>();
  cheats->Stats = {{1, json::Write(PhysicsStatsOverrideUtils::GetAllMaxStatsPreset())}};
  for (const int32_t seed : {1, 2}) {
    OnlineMatch match(MatchOfTwoPeople(seed), {}, LetPersonPlay, cheats);
    // Both clients hold player 1 in their contexts, so both need the override. It reads the same
    // JSON that the server gets through the cheats.
    for (size_t i = 0; i < 2; ++i)
      PhysicsStatsOverrideUtils::OverridePlayer(match.Client(i).contexts.game, 1, cheats->Stats.at(1),
                                                CharacterConstantsOf(*testing::MatchContent().Configs),
                                                testing::MatchContent().Gameplay->CharacterCurves);
    match.Play();
    // Proves that the server took the stats as well. The comparison is exact, so a change to the
    // preset or the curves can change this number.
    EXPECT_EQ(testing::PlayerIn(match.Server().Contexts(), 1).speed().Value, 5.05f);
    for (size_t i = 0; i < 2; ++i) EXPECT_EQ(match.Mispredictions(match.Client(i)), "") << seed;
  }
}

TEST(OnlineMatch, ADeveloperTriesAnotherMoveInTheMiddleOfAMatch) {
  using enum SignatureMoveType;
  for (const SignatureMoveType move : {CantKeepUp, TheGladiator, UnderarmServe, Smash360, TheRockstar}) {
    SCOPED_TRACE(core::Name(move));
    const auto cheats = std::make_shared<ServerCheats>();
    OnlineMatch match(MatchOfTwoPeople(1), {}, LetPersonPlay, cheats);
    const auto moves = match.Client(0).contexts.game.GetGroup(
        GameMatcher::AnyOf(GameMatcher::CantKeepUp, GameMatcher::TheGladiator, GameMatcher::UnderarmServe,
                           GameMatcher::Smash360, GameMatcher::TheRockstar));
    bool isAsked = false, isShown = false;
    match.AfterStep = [&](OnlineClient& client) {
      if (client.id != 1) return;
      // The tick is tested first, so the exchange runs from tick 41 on and yields false just once:
      // the move is asked for a single time.
      if (client.Player().clock().Tick > 40 && !std::exchange(isAsked, true)) {
        cheats->SignatureMovesToAdd[1] = move;
        cheats->TriggersToAdd = {1};
      }
      isShown |= !moves.IsEmpty();
    };
    match.Play();
    EXPECT_TRUE(isShown);
  }
}

// Sends emojis at the start of the match, and notes those it receives.
class TalkativePerson : public testing::Person {
 public:
  using Emojis = std::map<int32_t, std::vector<std::string>>;  // by the player who sends them

  // Keeps references to both maps, which the test declares before the match so that they outlive
  // it.
  TalkativePerson(OnlineClient& client, Emojis& sent, Emojis& seen)
      : Person(client.contexts, client.id, client.match.Seed), _client(client), _sent(sent), _seen(seen) {}

  // Notes an emoji on each call that finds the component, so an emoji that stayed for two calls
  // would be listed twice and fail the test.
  std::vector<RawInput> Consume() override {
    for (const int32_t id : {1, 2})
      if (const GameEntity& player = testing::PlayerIn(_client.contexts, id); player.hasEmoji())
        _seen[id].push_back(player.emoji().EmojiId);
    if (const int32_t now = _client.Player().clock().Tick; now % 7 == 0 && now < 700) {
      _sent[_client.id].push_back(std::to_string(now));
      _client.contexts.input.CreateEntity().AddEmojiInput(now, _client.id, std::to_string(now));
    }
    return Person::Consume();
  }

 private:
  OnlineClient& _client;
  Emojis &_sent, &_seen;
};

TEST(OnlineMatch, BothPlayersSeeEveryEmojiOnce) {
  // Both clients write to one `sent`, under their own ids, while each has its own `seen`. The
  // comparison thus covers a player's own emojis too.
  TalkativePerson::Emojis sent, seen[2];
  OnlineMatch match(MatchOfTwoPeople(1), {}, [&](OnlineClient& client, core::Services& services) {
    LetPersonPlay(client, services);
    services.Provide<ISwipeSource>(std::make_shared<TalkativePerson>(client, sent, seen[client.id - 1]));
  });
  match.Play();
  // The multiples of 7 from 7 to 693 make 99. Tick 0 would be the hundredth, so sending must start
  // after it.
  EXPECT_EQ(sent[1].size(), 99u);
  EXPECT_EQ(seen[0], sent);
  EXPECT_EQ(seen[1], sent);
}

// Late strokes of a device that hangs may belong to a point that is already decided.
TEST(OnlineMatch, GoesOnWhenDevicesStandStill) {
  for (const int32_t seed : {80, 278, 457}) {
    SCOPED_TRACE(seed);
    OnlineMatch match(MatchOfTwoPeople(seed), {.Delay = 1, .Jitter = 2, .LossPercent = 15, .LongestHang = 20},
                      LetPersonPlay);
    // Reaching the end is the check here; gtest reports an exception that escapes as a failure.
    match.Play();
  }
}

TEST(OnlineMatch, RunsAgainFromTheMessagesThatPeopleSent) {
  OnlineMatch match(MatchOfTwoPeople(1), {}, LetPersonPlay);
  match.Play();
  const ReplayOutcome& recorded = match.Outcome();
  const auto replay = std::make_shared<Replay>(ExtractReplay(
      match.Server().Contexts(), match.Server().Match(), GameplayRemoteConfig::Online(), recorded));
  ASSERT_GT(replay->MessageHistory.size(), 10u);
  replay->Inputs.clear();
  const testing::Watched watched = testing::Watch(replay);
  EXPECT_EQ(watched.Scores.at(Team::A), recorded.scoreTeamA);
  EXPECT_EQ(watched.Scores.at(Team::B), recorded.scoreTeamB);
  // The snapshots are still in the replay and could pull a wrong run back to the right score, so
  // equal scores alone would prove little.
  EXPECT_EQ(watched.Stats.WrongRallies, 0);
}

TEST(OnlineMatch, RunsAgainToTheBitAfterAPoorNetwork) {
  for (const int32_t seed : {1, 2, 3}) {
    SCOPED_TRACE(seed);
    OnlineMatch match(MatchOfTwoPeople(seed), {.Delay = 2, .Jitter = 3, .LossPercent = 10}, LetPersonPlay);
    match.Play();
    const Replay replay = ExtractReplay(match.Server().Contexts(), match.Server().Match(),
                                        GameplayRemoteConfig::Online(), match.Outcome());
    // ExpectSameCourse compares at the snapshots and would pass without any. A match to three
    // points has at least three rallies.
    ASSERT_GE(replay.Snapshots.size(), 3u);
    testing::ExpectSameCourse(replay);
  }
}

// While the player is away, the server decides for them to let balls pass. It does so at the tick that it
// estimates their client has reached.
TEST(OnlineMatch, RunsAgainToTheBitAfterAPlayerWasAway) {
  OnlineMatch match(MatchOfTwoPeople(1), {.Absence = {320, 380, 780}}, LetPersonPlay);
  match.Play();
  // Goes through the file format, so the resync must survive being written and read.
  const Replay replay = *ReplaySerializer::Parse(
      ReplaySerializer::Serialize(ExtractReplay(match.Server().Contexts(), match.Server().Match(),
                                                GameplayRemoteConfig::Online(), match.Outcome())),
      std::nullopt);
  ASSERT_EQ(replay.Resyncs.size(), 1u);
  testing::ExpectSameCourse(replay);
}

}  // namespace
}  // namespace match
