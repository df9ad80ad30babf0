#include "match/assembly/factory/online_match.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/rules/input/input_world.h"

namespace match {
namespace {

using testing::OnlineClient;
using testing::OnlineMatch;
using testing::ScoreOf;

// Somebody who holds a device: serves, swipes at most balls and taps where he wants to wait.
class Person : public ISwipeSource {
 public:
  explicit Person(OnlineClient& client) : _client(client), _random(client.match.Seed * 2 + client.id) {}

  std::vector<RawInput> Consume() override {
    const GameEntity& player = _client.Player();
    if (_isSwiping) {
      _isSwiping = false;
      if (player.hasStrokeContact()) _answered = player.strokeContact().StrokeTick;
      _finger.End(_target, _seconds);
    } else if (WantsToSwipe(player)) {
      _isSwiping = true;
      _seconds = 0.03f + Any(5) * 0.01f;
      // The swipe's direction aims, its length says how far.
      const core::Vector3 position = player.position().Position;
      const bool isServe = player.hasServer();
      const core::Vector3 aim{isServe ? (position.x > 0 ? -2.f : 2.f) : Any(7) - 3, 0,
                              position.z > 0 ? -6.f : 6.f};
      const core::Vector2 start = _view.WorldToScreenPoint(position);
      const core::Vector2 way = _view.WorldToScreenPoint(position + (aim - position).Normalized()) - start;
      _target = start + way.Normalized() * (isServe ? 300.f + Any(100) : 250.f + Any(150));
      _finger.Begin(start);
      _finger.Move(core::Lerp(start, _target, 0.5f), _seconds);
    } else if (player.isStroker() && Any(12) == 0) {
      Tapped({30.f + Any(480), 30.f + Any(500)});
    }
    return _finger.Consume();
  }

 private:
  float Any(int32_t end) { return static_cast<float>(_random.Next() % end); }

  bool WantsToSwipe(const GameEntity& player) {
    if (player.hasServer() && !player.hasServing() && !player.isStroker()) return Any(20) == 0;
    if (!player.hasStrokeContact() || player.strokeContact().StrokeTick == _answered) return false;
    const int32_t left = player.strokeContact().StrokeTick - player.clock().Tick;
    if (left > 3) return false;
    if (Any(8) != 0) return Any(3) == 0;
    _answered = player.strokeContact().StrokeTick;  // lets it go
    return false;
  }

  OnlineClient& _client;
  core::SeededRandom _random;
  const testing::FakeCourtView _view{_client.id == 2};
  testing::ScriptedFinger _finger;
  bool _isSwiping = false;
  core::Vector2 _target;
  float _seconds = 0;
  int32_t _answered = -1;
};

void LetPersonPlay(OnlineClient& client, core::Services& services) {
  services.Provide<ISwipeSource>(std::make_shared<Person>(client));
  services.Provide<ICourtView>(std::make_shared<testing::FakeCourtView>(client.id == 2));
}

MatchData MatchOfTwoPeople(int32_t seed) {
  MatchData match;
  match.Seed = seed;
  match.PointsToWinGame = 3;
  for (PlayerGameplayProfile* player : {&match.P1, &match.P2}) {
    const bool first = player == &match.P1;
    player->Id = first ? 1 : 2;
    player->Team = first ? Team::A : Team::B;
    player->PlayerId = first ? "ann" : "bob";
    player->AttributesWrapper = testing::MatchContent().Gameplay->Presets.Get("average");
  }
  return match;
}

void ExpectSameScore(OnlineMatch& match) {
  for (size_t i = 0; i < 2; ++i)
    EXPECT_EQ(ScoreOf(match.Client(i).contexts), ScoreOf(match.Server().Contexts()));
}

TEST(OnlineMatch, ClientsPredictWhatTheServerDecides) {
  for (const int32_t seed : {1, 2, 3, 4, 5}) {
    SCOPED_TRACE(seed);
    OnlineMatch match(MatchOfTwoPeople(seed), {}, LetPersonPlay);
    match.Play();
    ExpectSameScore(match);
    for (size_t i = 0; i < 2; ++i) EXPECT_EQ(match.Mispredictions(match.Client(i)), "");
  }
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

}  // namespace
}  // namespace match
