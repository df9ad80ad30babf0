#include "match/assembly/factory/online_people.h"
#include "match/model/components/signature_move_match_stats_component.h"
#include "match/netcode/messages/signature_move_match_stats.h"

namespace match {
namespace {

class SignatureMovesMatchTest : public ::testing::TestWithParam<SignatureMoveType> {
 protected:
  static MatchData MatchWith(SignatureMoveType type, int32_t seed) {
    const auto& moves = testing::MatchContent().Configs->SignatureMovesConfig->SignatureMoveCollection();
    const auto move = std::ranges::find(moves, type, [](const auto& entry) { return entry.second.Type; });
    if (move == moves.end()) throw core::OutOfRange("no champion has it: tools/card_generator/cards.py");
    MatchData data = testing::MatchOfTwoPeople(seed);
    data.P1.SignatureMove = data.P2.SignatureMove = {move->first, move->second.GetMaxLevel()};
    data.P1.EquippedItems[0].Level = 3;  // some moves need a stronger or a weaker deck
    return data;
  }

  // Some moves are rarely triggered. Matches with these seeds soon trigger them.
  static int32_t FirstSeed(SignatureMoveType type) {
    static const std::map<SignatureMoveType, int32_t> seeds = {
        {SignatureMoveType::CantKeepUp, 72},  {SignatureMoveType::Resilient, 287},
        {SignatureMoveType::Smash360, 32},    {SignatureMoveType::TheGladiator, 67},
        {SignatureMoveType::TheMagician, 56}, {SignatureMoveType::TheTiger, 33}};
    const auto seed = seeds.find(type);
    return seed == seeds.end() ? 7 : seed->second;
  }

  static bool HasCounted(const ServerMatch& server) {
    return std::ranges::any_of(std::array{1, 2}, [&](int32_t id) {
      return testing::PlayerIn(server.Contexts(), id).signatureMoveMatchStats().Stats->TotalTriggers > 0;
    });
  }
};

// Both players have the move. It changes strokes and running, so if a client gave it at another moment than
// the server, the player would see the ball and themselves jump.
TEST_P(SignatureMovesMatchTest, ClientsPredictTheMoveAndReplaysRepeatIt) {
  const int32_t first = FirstSeed(GetParam());
  for (int32_t seed = first, played = 0; played < 2; ++seed) {
    SCOPED_TRACE(seed);
    ASSERT_LT(seed, first + 50) << "the move no longer comes into play";
    testing::OnlineMatch match(MatchWith(GetParam(), seed), {}, testing::LetPersonPlay);
    match.Play();
    played += HasCounted(match.Server());
    for (size_t i = 0; i < 2; ++i) EXPECT_EQ(match.Mispredictions(match.Client(i)), "");
    testing::ExpectSameCourse(ExtractReplay(match.Server().Contexts(), match.Server().Match(),
                                            GameplayRemoteConfig::Online(), match.Outcome()));
  }
}

// All moves that clients can predict and that these players trigger. Relentless depends on the opponent's
// stamina, which only the server knows in time. The other three are hardly ever triggered, because these
// players play well, from inside the court, and serve from where they stand.
std::vector<SignatureMoveType> PredictedMoves() {
  using enum SignatureMoveType;
  constexpr std::array others = {None, Relentless, EdgeStriker, TheClutchPerformer, UnderarmServe};
  std::vector<SignatureMoveType> moves;
  for (const core::EnumMember& member : core::Members<SignatureMoveType>()) {
    const auto type = static_cast<SignatureMoveType>(member.value);
    if (std::ranges::find(others, type) == others.end()) moves.push_back(type);
  }
  return moves;
}

INSTANTIATE_TEST_SUITE_P(, SignatureMovesMatchTest, ::testing::ValuesIn(PredictedMoves()),
                         [](const auto& move) { return std::string(core::Name(move.param)); });

}  // namespace
}  // namespace match
