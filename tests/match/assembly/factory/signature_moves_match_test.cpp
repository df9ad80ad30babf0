#include "match/assembly/factory/online_people.h"

namespace match {
namespace {

class SignatureMovesMatchTest : public ::testing::TestWithParam<SignatureMoveType> {};

// Two people who both have the move. What it gives changes strokes and ways, so a client that had it at another
// moment than the server would see his ball and himself jump.
TEST_P(SignatureMovesMatchTest, ClientsPredictTheMove) {
  const auto& moves = testing::MatchContent().Configs->SignatureMovesConfig->SignatureMoveCollection();
  const auto move = std::ranges::find(moves, GetParam(), [](const auto& entry) { return entry.second.Type; });
  for (const int32_t seed : {1, 7, 9}) {
    SCOPED_TRACE(seed);
    MatchData data = testing::MatchOfTwoPeople(seed);
    data.P1.SignatureMove = data.P2.SignatureMove = {move->first, move->second.GetMaxLevel()};
    testing::OnlineMatch match(data, {}, testing::LetPersonPlay);
    match.Play();
    for (size_t i = 0; i < 2; ++i) EXPECT_EQ(match.Mispredictions(match.Client(i)), "");
  }
}

using enum SignatureMoveType;
INSTANTIATE_TEST_SUITE_P(, SignatureMovesMatchTest,
                         ::testing::Values(Adaptable, BackOnMyFeet, CantKeepUp, CantTouchThis, EdgeStriker,
                                           FlyingThroughTheField, Focused, GoldenBoy, Hotshot, NetRusher,
                                           OneHitOnePoint, PutOnAShow, Resilient, Smash360, Sniper, SteadyHand,
                                           TheBastion),
                         [](const auto& move) { return std::string(core::Name(move.param)); });

}  // namespace
}  // namespace match
