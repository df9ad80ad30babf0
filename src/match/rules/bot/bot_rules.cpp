/*
 * Loads the areas for one half of the court, mirrors them at the net for the other, and finds the
 * right one for a team. A lookup first turns the team into a half and then picks the area there;
 * those that concern a serve also turn the score into a side. Stripes are computed on each call
 * from the perimeters.
 */
#include "match/rules/bot/bot_rules.h"

#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/rudara_court_properties.h"

namespace match {

using core::Rect;

namespace {

// In metres. PushOut adds at least ten times as much, so the place within the stripe hardly
// matters.
constexpr float kStripeWidth = 0.01f;

// The old upper edge becomes the new lower one: y from 2 to 10 turns into -10 to -2.
Rect Mirrored(const Rect& r) { return {r.x, -r.YMax(), r.width, r.height}; }

}  // namespace

BotCourtCoverageProperties::BotCourtCoverageProperties(const ContentReader& in) {
  const ContentReader half = in.At("positiveHalf");
  _positive = {half.GetRect("closeToNet"),
               half.GetRect("baseline"),
               half.GetRect("leftPerimeter"),
               half.GetRect("rightPerimeter"),
               half.GetRect("backPerimeter"),
               half.GetRect("frontPerimeter"),
               half.GetRect("rallyWalk"),
               half.GetRect("leftBaselineCorner"),
               half.GetRect("rightBaselineCorner"),
               {half.GetRect("adReceiveServeWalk"), half.GetRect("deuceReceiveServeWalk")}};

  // Mirrored at the net: left stays left, but the ad and deuce sides change places.
  _negative = {in.GetRect("negativeCloseToNet"),
               Mirrored(_positive.Baseline),
               Mirrored(_positive.LeftPerimeter),
               Mirrored(_positive.RightPerimeter),
               Mirrored(_positive.BackPerimeter),
               Mirrored(_positive.FrontPerimeter),
               Mirrored(_positive.RallyWalk),
               Mirrored(_positive.LeftBaselineCorner),
               Mirrored(_positive.RightBaselineCorner),
               {Mirrored(_positive.ReceiveServeWalk[1]), Mirrored(_positive.ReceiveServeWalk[0])}};
}

HalfCourtSide BotRules::OwnHalf(Team team) const {
  return team == Team::B ? _halfCourtSideRules.GetTeamBCourtSide() : _halfCourtSideRules.GetTeamACourtSide();
}
HalfCourtSide BotRules::OpponentsHalf(Team team) const {
  return team == Team::A ? _halfCourtSideRules.GetTeamBCourtSide() : _halfCourtSideRules.GetTeamACourtSide();
}

// The serve's side is used as the index. The constructor stores the ad area first and the deuce
// area second, so CourtSide has to number them in this order.
const Rect& BotRules::GetServiceReceiverWalkableArea(int32_t scoreA, int32_t scoreB, Team team) const {
  return Own(team).ReceiveServeWalk[static_cast<size_t>(_serveSideRule.GetServeSide(scoreA, scoreB))];
}

const Rect& BotRules::GetServeReceiveWalkableArea(int32_t scoreA, int32_t scoreB, Team team) const {
  return _court->GetServiceReceiverWalkArea(_serveSideRule.GetServeSide(scoreA, scoreB), OpponentsHalf(team));
}

Rect BotRules::GetLeftStripeRect(Team team) const {
  const Rect& band = GetLeftPerimeterRect(team);
  return {band.x, band.y, kStripeWidth, band.height};
}
Rect BotRules::GetRightStripeRect(Team team) const {
  const Rect& band = GetRightPerimeterRect(team);
  return {band.XMax(), band.y, kStripeWidth, band.height};
}
Rect BotRules::GetBackStripeRect(Team team) const {
  const Rect& band = GetBackPerimeterRect(team);
  const bool positive = OpponentsHalf(team) == HalfCourtSide::Positive;
  // The edge far from the net has the highest y on the positive half and the lowest on the
  // negative: a band from -13 to -11 gives a stripe that starts at -13.
  return {band.x, positive ? band.YMax() : band.y, band.width, kStripeWidth};
}

}  // namespace match
