#pragma once

#include "engine/core/vector.h"
#include "match/model/score_variables.h"
#include "match/model/stroke_type.h"

namespace match {

// A moment of the ball's flight at which the player may strike it.
struct BallPositionData {
  bool IsValid = false;
  float ParametricTime = 0;  // time of the flight; in seconds once divided by the ball's power
  core::Vector3 BallPosition, BallVelocity;
  bool IsVolley = false;              // before the first bounce
  float PositioningAngleWithNet = 0;  // the ball's elevation in degrees, seen from the net's top
};

// What is added to the score of the stroke itself.
struct AdjustedScoreData {
  float BallAngleAdjustment = 0, InputPositionAdjustment = 0, StrokePowerAdjustment = 0;
};

// A place from which the player may strike the ball at the moment that `BallPositionData` describes.
struct ScoreData {
  const match::BallPositionData* BallPositionData = nullptr;
  core::Vector3 CharacterReceivePosition;
  float TimeSurplus = 0;  // seconds by which the player is there before the ball
  float Score = 0;
  AdjustedScoreData AdjustedScore;
  match::ScoreVariables ScoreVariables;

  bool IsFullyReachable() const { return TimeSurplus >= 0 && ScoreVariables.HandicapTime >= 0; }
};

// Where a player goes, and when and how they meet the ball if they can.
struct FreezeData {
  int32_t TicksTillStrokeContact = -1;  // from the start of the flight
  core::Vector3 ReceivePosition;        // also set when there is no contact
  core::Vector3 StrokePoint;
  match::ScoreVariables ScoreVariables;
  AdjustedScoreData AdjustedScore;
  match::StrokeType StrokeType = match::StrokeType::None;
  float TimeSurplus = -1;
  bool LongCatch = false;  // the player is in time only with the LongCatch skill's speed boost

  bool IsValid() const { return TicksTillStrokeContact >= 0; }
};

// For a ball that touches the net on its way.
struct LetFreezeData : FreezeData {
  float TimeTillLetReaction = 0;           // seconds from the start of the flight
  core::Vector3 BeforeLetReceivePosition;  // where the player would go without the net
};

}  // namespace match
