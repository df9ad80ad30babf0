#pragma once

#include "match/simulation/config/rudara_court_properties.h"
#include "match/simulation/config/serve_rules.h"

namespace match {

// One match's rules: the court, who serves from where, and the points that win. Most answers depend on the
// team and the current score.
class Rules {
 public:
  Rules(int32_t pointsToWinGame, std::unique_ptr<IServeRule> serveRule,
        std::unique_ptr<IServeSideRule> serveSideRule, std::unique_ptr<IHalfCourtSideRule> halfCourtSideRules,
        std::shared_ptr<const RudaraCourtProperties> courtProperties, bool forfeitAllowed);
  std::shared_ptr<Rules> Copy() const;

  int32_t PointsToWinGame() const { return _pointsToWinGame; }
  const RudaraCourtProperties& CourtProperties() const { return *_courtProperties; }
  IServeRule& ServeRule() const { return *_serveRule; }

  HalfCourtSide GetHalfCourtSide(Team team) const;
  HalfCourtSide GetOpposingHalfCourtSide(core::Vector3 position) const;
  CourtSide GetServeSide(int32_t scoreA, int32_t scoreB) const {
    return _serveSideRule->GetServeSide(scoreA, scoreB);
  }
  // Returns the id of the player who serves.
  int16_t GetServer(int32_t scoreA, int32_t scoreB) const { return _serveRule->GetServer(scoreA, scoreB); }
  Team GetServerTeam(int32_t scoreA, int32_t scoreB) const {
    return _serveRule->GetServerTeam(scoreA, scoreB);
  }
  // Returns who will serve first, before the match begins. Asks a copy, because some rules draw a new random
  // server each time they are asked.
  Team GetFirstServerTeam() const { return _serveRule->Copy()->GetServerTeam(0, 0); }

  core::Vector3 GetServerPosition(int32_t scoreA, int32_t scoreB, Team team) const;
  core::Vector3 GetServeReceiverPosition(int32_t scoreA, int32_t scoreB, Team team) const;
  const core::Rect& GetServerWalkableArea(int32_t scoreA, int32_t scoreB, Team team) const;
  const core::Rect& GetServiceReceiverWalkableArea(int32_t scoreA, int32_t scoreB, Team team) const;
  const core::Rect& GetRallyWalkableArea(Team team) const;

  // Where the strokes of the team must land, and that area's far edge.
  const core::Rect& GetServeInboundsRect(int32_t scoreA, int32_t scoreB, Team team) const;
  const core::Rect& GetRallyInboundsRect(Team team) const;
  float GetServeBaseline(int32_t scoreA, int32_t scoreB, Team team) const;
  float GetRallyBaseline(Team team) const;

  // `position` is a point on the ground plane: x and z.
  bool IsBehindBaseline(core::Vector2 position, float offset, Team team) const;

  // Where the lines between the service boxes meet, in the half opposite to the team, or to the point.
  core::Vector3 GetTPosition(Team team) const;
  core::Vector3 GetOpposingTPosition(core::Vector3 position) const;

  float GetNetHeight(float x) const { return _courtProperties->GetNetHeight(x); }
  const core::Rect& GetCourtLimits() const { return _courtProperties->CourtLimitsRect(); }
  const std::vector<core::Rect>& GetDangerRects() const { return _courtProperties->DangerRects(); }

 private:
  float FarEdge(const core::Rect& inbounds, Team team) const;

  int32_t _pointsToWinGame;
  std::unique_ptr<IServeRule> _serveRule;
  std::unique_ptr<IServeSideRule> _serveSideRule;
  std::unique_ptr<IHalfCourtSideRule> _halfCourtSideRules;
  std::shared_ptr<const RudaraCourtProperties> _courtProperties;
  bool _forfeitAllowed;
};

}  // namespace match
