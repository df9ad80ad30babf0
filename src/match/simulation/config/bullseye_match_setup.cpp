/*
 * Loads the turns and ring points of the bullseye minigame, then answers what a hit scores and how
 * many balls are left. ContinueRules derives a second setup from the loaded one, and the scoring
 * and counting methods work on either without knowing which they have.
 */
#include "match/simulation/config/bullseye_match_setup.h"

#include "match/simulation/config/content_reader.h"

namespace match {

BullseyeSetupTurn::BullseyeSetupTurn(const ContentReader& in)
    : BallCount(in.GetInt("balls")),
      TargetRadius(in.GetFloat("radius")),
      TargetPercentA(in.GetFloat("innerRing")),
      TargetPercentB(in.GetFloat("middleRing")),
      AnimationTime(in.GetFloat("seconds")),
      AnimationKeys(in.GetPath("path")) {}

BullseyeMatchSetup::BullseyeMatchSetup(const ContentReader& in)
    : _scores{in.GetInt("innerScore"), in.GetInt("middleScore"), in.GetInt("outerScore")} {
  for (const ContentReader& turn : in.Items("turns")) _turns.emplace_back(turn);
  for (const ContentReader& item : in.Items("characterItem"))
    _characterItem.push_back({item.GetText("id"), item.GetInt("level")});
}

BullseyeMatchSetup BullseyeMatchSetup::ContinueRules(double scoreMultiplier,
                                                     std::span<const int32_t> turns) const {
  // The copy keeps the ring scores and character items; only the multiplier and the turns are
  // replaced.
  BullseyeMatchSetup setup = *this;
  setup._scoreMultiplier = scoreMultiplier;
  setup._turns.clear();
  for (const int32_t turn : turns) {
    // Checked against this object's turns, since the copy's are already cleared. With three turns,
    // 1 to 3 pass, and 3 picks index 2.
    if (turn < 1 || turn > std::ssize(_turns))
      throw core::OutOfRange("there is no turn " + std::to_string(turn));
    // A turn may be listed more than once or out of order.
    setup._turns.push_back(_turns[turn - 1]);
  }
  return setup;
}

int32_t BullseyeMatchSetup::GetScore(BullseyeHitTargetType ring) const {
  // Must come before the lookup, which subtracts 1 because the scores have no entry for a miss.
  if (ring == BullseyeHitTargetType::NoHit) return 0;
  // The fraction is cut off after multiplying: 25 points times 1.5 give 37.
  return core::TruncToInt32(_scores.at(static_cast<size_t>(ring) - 1) * _scoreMultiplier);
}

int32_t BullseyeMatchSetup::BallCountFrom(size_t turn) const {
  int32_t balls = 0;
  // A turn at or past the end gives 0 balls.
  for (; turn < _turns.size(); ++turn) balls += _turns[turn].BallCount;
  return balls;
}

}  // namespace match
