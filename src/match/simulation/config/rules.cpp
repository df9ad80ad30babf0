/*
 * Answers where a team stands, serves and must land the ball. Most questions go through two steps:
 * the rule objects turn the score into a serve side and the team into a half of the court, then
 * the court properties supply the matching position or rectangle. Nothing is cached here, so
 * answers follow the rule objects' current state.
 */
#include "match/simulation/config/rules.h"

namespace match {

using core::Rect;
using core::Vector3;

// Takes ownership of the three rule objects. None of the pointers may be null, as the methods use
// them unchecked.
Rules::Rules(int32_t pointsToWinGame, std::unique_ptr<IServeRule> serveRule,
             std::unique_ptr<IServeSideRule> serveSideRule,
             std::unique_ptr<IHalfCourtSideRule> halfCourtSideRules,
             std::shared_ptr<const RudaraCourtProperties> courtProperties, bool forfeitAllowed)
    : _pointsToWinGame(pointsToWinGame),
      _serveRule(std::move(serveRule)),
      _serveSideRule(std::move(serveSideRule)),
      _halfCourtSideRules(std::move(halfCourtSideRules)),
      _courtProperties(std::move(courtProperties)),
      _forfeitAllowed(forfeitAllowed) {}

// The rule objects are copied because asking them can change their state; the court is constant
// and therefore shared.
std::shared_ptr<Rules> Rules::Copy() const {
  return std::make_shared<Rules>(_pointsToWinGame, _serveRule->Copy(), _serveSideRule->Copy(),
                                 _halfCourtSideRules->Copy(), _courtProperties, _forfeitAllowed);
}

HalfCourtSide Rules::GetHalfCourtSide(Team team) const {
  return team == Team::B ? _halfCourtSideRules->GetTeamBCourtSide()
                         : _halfCourtSideRules->GetTeamACourtSide();
}

// Gives the half in which the point itself lies; z = 0 counts as positive.
HalfCourtSide Rules::GetOpposingHalfCourtSide(Vector3 position) const {
  return position.z >= 0 ? HalfCourtSide::Positive : HalfCourtSide::Negative;
}

Vector3 Rules::GetServerPosition(int32_t scoreA, int32_t scoreB, Team team) const {
  return _courtProperties->GetServePosition(GetServeSide(scoreA, scoreB), GetHalfCourtSide(team));
}

Vector3 Rules::GetServeReceiverPosition(int32_t scoreA, int32_t scoreB, Team team) const {
  return _courtProperties->GetServeReceivePosition(GetServeSide(scoreA, scoreB), GetHalfCourtSide(team));
}

const Rect& Rules::GetServerWalkableArea(int32_t scoreA, int32_t scoreB, Team team) const {
  return _courtProperties->GetServerWalkArea(GetServeSide(scoreA, scoreB), GetHalfCourtSide(team));
}

const Rect& Rules::GetServiceReceiverWalkableArea(int32_t scoreA, int32_t scoreB, Team team) const {
  return _courtProperties->GetServiceReceiverWalkArea(GetServeSide(scoreA, scoreB), GetHalfCourtSide(team));
}

const Rect& Rules::GetRallyWalkableArea(Team team) const {
  return _courtProperties->GetRallyWalkArea(GetHalfCourtSide(team));
}

// The team is the one that serves; the rectangle lies across the net from it. The reference points
// into the court properties.
const Rect& Rules::GetServeInboundsRect(int32_t scoreA, int32_t scoreB, Team team) const {
  return _courtProperties->GetServiceInboundsRect(GetServeSide(scoreA, scoreB), GetHalfCourtSide(team));
}

const Rect& Rules::GetRallyInboundsRect(Team team) const {
  return _courtProperties->GetRallyInboundsRect(GetHalfCourtSide(team));
}

// The inbounds area lies across the net, so its far edge is the one farthest from the team: for a
// team on the positive half and an area from y = -12 to 0, that is -12.
float Rules::FarEdge(const Rect& inbounds, Team team) const {
  return GetHalfCourtSide(team) == HalfCourtSide::Positive ? inbounds.YMin() : inbounds.YMax();
}

float Rules::GetServeBaseline(int32_t scoreA, int32_t scoreB, Team team) const {
  return FarEdge(GetServeInboundsRect(scoreA, scoreB, team), team);
}

float Rules::GetRallyBaseline(Team team) const { return FarEdge(GetRallyInboundsRect(team), team); }

// Refers to the team's own baseline, unlike GetRallyBaseline. A positive offset moves the point
// away from the net first: with the baseline at 11.9, y = 11.5 and an offset of 0.5 give 12.0,
// which is behind. A point exactly on the line is not.
bool Rules::IsBehindBaseline(core::Vector2 position, float offset, Team team) const {
  const Rect& singles = _courtProperties->SinglesCourtRect();
  return GetHalfCourtSide(team) == HalfCourtSide::Positive ? position.y + offset > singles.YMax()
                                                           : position.y - offset < singles.YMin();
}

Vector3 Rules::GetTPosition(Team team) const {
  return GetHalfCourtSide(team) == HalfCourtSide::Positive ? _courtProperties->NegativeTPosition()
                                                           : _courtProperties->PositiveTPosition();
}

// A point at z = 0 counts as on the positive half, as in GetOpposingHalfCourtSide, and gets the
// negative T.
Vector3 Rules::GetOpposingTPosition(Vector3 position) const {
  return position.z < 0 ? _courtProperties->PositiveTPosition() : _courtProperties->NegativeTPosition();
}

}  // namespace match
