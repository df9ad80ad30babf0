#include "match/simulation/players/serve_contact.h"

#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/strokes/character_util.h"
#include "match/simulation/strokes/stroke_util.h"
#include "match/simulation/trajectory/ball_trajectory_util.h"

namespace match {

StrokeContactComponent PlanServeContact(const GameEntity& server, int32_t throwTick, float fixedStep) {
  const GameplayAttributes& attributes = *server.gameplayAttributes().CharacterAttributes;
  const core::Vector3 position = server.position().Position;
  const core::Vector3 reachCenter = CharacterUtil::CharacterReachCenter(attributes, position);
  const bool underarm = server.isUnderarmServeAnimation();
  const core::Vector3 contact =
      BallTrajectoryUtil::GetThrowStrokeContactPoint(position, attributes.Height(), underarm);
  const StrokeType type =
      StrokeUtil::GetStrokeContactStrokeType(attributes.LeftHanded(), true, underarm, false,
                                             attributes.Reach(), reachCenter, contact, core::Vector3::Zero);
  const int32_t ticks = core::SecondsToTicks(kServeThrowTime, fixedStep);
  return {.TicksFromInitialPosition = ticks,
          .StrokeTick = throwTick + ticks,
          .StrokePoint = contact,
          .StrokeType = StrokeUtil::AddDefaultStrokeTypeStrenght(type),
          .ScoreVariables = {.StrokeDistance = core::Distance(contact, reachCenter),
                             .BallSpeedAtStrokePosition = 0,
                             .BallHeight = contact.y,
                             .BallRelativeHeight = contact.y / attributes.Height(),
                             .HandicapTime = 0,
                             .Accuracy = 1},
          .LongCatch = false};
}

}  // namespace match
