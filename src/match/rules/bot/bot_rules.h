#pragma once

#include "match/simulation/config/rules.h"

namespace match {

class RudaraCourtProperties;

class ContentReader;

// The areas that bots aim at and walk in, by the half of the court on which they lie. Loaded once, shared by
// every match.
class BotCourtCoverageProperties {
 public:
  struct Half {
    core::Rect CloseToNet, Baseline, LeftPerimeter, RightPerimeter, BackPerimeter, FrontPerimeter, RallyWalk,
        LeftBaselineCorner, RightBaselineCorner;
    std::array<core::Rect, 2> ReceiveServeWalk;  // by CourtSide
  };

  explicit BotCourtCoverageProperties(const ContentReader& in);
  const Half& On(HalfCourtSide half) const { return half == HalfCourtSide::Positive ? _positive : _negative; }

 private:
  Half _negative, _positive;
};

// Gives each bot its areas: those it aims at lie on the opponent's half, those it walks in lie on the bot's
// half.
class BotRules {
 public:
  BotRules(std::shared_ptr<const BotCourtCoverageProperties> areas,
           std::shared_ptr<const RudaraCourtProperties> court)
      : _areas(std::move(areas)), _court(std::move(court)) {}

  const core::Rect& GetServiceReceiverWalkableArea(int32_t scoreA, int32_t scoreB, Team team) const;
  // Where the receiver of the bot's serve may walk.
  const core::Rect& GetServeReceiveWalkableArea(int32_t scoreA, int32_t scoreB, Team team) const;
  const core::Rect& GetRandomWalkableArea(Team team) const { return Own(team).RallyWalk; }
  const core::Rect& GetBaselineArea(Team team) const { return Own(team).Baseline; }
  // On the bot's own half, where it walks. The data file lists this area with those of the other half.
  const core::Rect& GetCloseToNetArea(Team team) const { return Opponents(team).CloseToNet; }

  const core::Rect& GetLeftPerimeterRect(Team team) const { return Opponents(team).LeftPerimeter; }
  const core::Rect& GetRightPerimeterRect(Team team) const { return Opponents(team).RightPerimeter; }
  const core::Rect& GetBackPerimeterRect(Team team) const { return Opponents(team).BackPerimeter; }
  const core::Rect& GetFrontPerimeterRect(Team team) const { return Opponents(team).FrontPerimeter; }
  const core::Rect& GetLeftBaselineCornerArea(Team team) const { return Opponents(team).LeftBaselineCorner; }
  const core::Rect& GetRightBaselineCornerArea(Team team) const {
    return Opponents(team).RightBaselineCorner;
  }

  // Stripes of one centimetre along the outer edges of the perimeters: deliberate misses start there.
  core::Rect GetLeftStripeRect(Team team) const;
  core::Rect GetRightStripeRect(Team team) const;
  core::Rect GetBackStripeRect(Team team) const;

 private:
  HalfCourtSide OwnHalf(Team team) const;
  HalfCourtSide OpponentsHalf(Team team) const;
  const BotCourtCoverageProperties::Half& Own(Team team) const { return _areas->On(OwnHalf(team)); }
  const BotCourtCoverageProperties::Half& Opponents(Team team) const {
    return _areas->On(OpponentsHalf(team));
  }

  std::shared_ptr<const BotCourtCoverageProperties> _areas;
  std::shared_ptr<const RudaraCourtProperties> _court;
  AdDeuceServeSideRule _serveSideRule;
  FixedCourtSideRule _halfCourtSideRules;
};

}  // namespace match
