#include "match/assembly/factory/online_people.h"

namespace match {
namespace {

class SignatureMovesMatchTest : public ::testing::TestWithParam<SignatureMoveType> {};

// Two people who both have the move. What it gives changes strokes and ways, so a client that had it at another
// moment than the server would see his ball and himself jump.
TEST_P(SignatureMovesMatchTest, ClientsPredictTheMoveAndReplaysRepeatIt) {
  const auto& moves = testing::MatchContent().Configs->SignatureMovesConfig->SignatureMoveCollection();
  const auto move = std::ranges::find(moves, GetParam(), [](const auto& entry) { return entry.second.Type; });
  for (const int32_t seed : {1, 7, 9}) {
    SCOPED_TRACE(seed);
    MatchData data = testing::MatchOfTwoPeople(seed);
    data.P1.SignatureMove = data.P2.SignatureMove = {move->first, move->second.GetMaxLevel()};
    testing::OnlineMatch match(data, {}, testing::LetPersonPlay);
    match.Play();
    for (size_t i = 0; i < 2; ++i) EXPECT_EQ(match.Mispredictions(match.Client(i)), "");
    testing::ExpectSameCourse(ExtractReplay(match.Server().Contexts(), match.Server().Match(),
                                            GameplayRemoteConfig(), match.Outcome()));
  }
}

// All but Relentless: how tired the opponent is only the server knows in time.
std::vector<SignatureMoveType> PredictedMoves() {
  std::vector<SignatureMoveType> moves;
  for (const core::EnumMember& member : core::Members<SignatureMoveType>()) {
    const auto type = static_cast<SignatureMoveType>(member.value);
    if (type != SignatureMoveType::None && type != SignatureMoveType::Relentless) moves.push_back(type);
  }
  return moves;
}

INSTANTIATE_TEST_SUITE_P(, SignatureMovesMatchTest, ::testing::ValuesIn(PredictedMoves()),
                         [](const auto& move) { return std::string(core::Name(move.param)); });

}  // namespace
}  // namespace match
