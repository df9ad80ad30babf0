/*
 * Gives the code compile-time constants for names that the animator controllers use. A macro turns
 * a bare identifier into a NameId with the same text, and the enums carry numbers for layers and
 * idle poses. The controllers must spell the names identically, since nothing here checks them.
 */
#pragma once

#include "engine/core/name_id.h"

// Names that the code and the characters' animator controllers share.
namespace presentation::AnimatorHash {

// The values count up from 0, so inserting a layer in the middle would renumber those after it.
enum Layers : uint8_t { Base, OverrideLayer, AdditiveLayer };

// Starts at -1, so Idle_InGame is 0, Idle_CloseToNet 1 and Idle_Service 2. The underlying type has
// to be signed to hold the first value.
enum class IdleIndex : int8_t { Idle_Receiver = -1, Idle_InGame, Idle_CloseToNet, Idle_Service };

// The animator's parameters.
struct Player {
// #name makes the string from the identifier, so renaming a constant also changes the name looked
// up in the controller.
#define PARAMETER(name) static constexpr core::NameId name = #name;
  // Legs and posture
  PARAMETER(Moving)
  PARAMETER(Running)
  PARAMETER(SideStepping)
  PARAMETER(RunSpeed)
  PARAMETER(SideWalkSpeed)
  PARAMETER(Pace)  // 1 for a brisk walk
  PARAMETER(WalkSpeed)
  PARAMETER(WalkRight)
  PARAMETER(WalkForward)
  PARAMETER(RunDistance)
  PARAMETER(LookDirection)
  PARAMETER(Stamina)
  PARAMETER(InGame)
  PARAMETER(ServerWalk)
  PARAMETER(ReceiverWalk)
  PARAMETER(IdleIndex)
  PARAMETER(LeftHanded)
  PARAMETER(LeftHandedFloat)
  // Strokes
  PARAMETER(Prepare)
  PARAMETER(Swing)
  PARAMETER(Time)
  PARAMETER(SpeedDump)
  PARAMETER(Random)
  PARAMETER(Close)
  PARAMETER(Optimal)
  PARAMETER(Far)
  PARAMETER(SuperFar)
  PARAMETER(Weak)
  PARAMETER(Medium)
  PARAMETER(Strong)
  PARAMETER(SuperStrong)
  PARAMETER(Body)
  PARAMETER(LowBall)
  PARAMETER(Forward)
  PARAMETER(Serve)
  PARAMETER(UnderarmServe)
  PARAMETER(StartServe)
  PARAMETER(ServeBounce)
  PARAMETER(ForehandGroundStroke)
  PARAMETER(BackhandGroundStroke)
  PARAMETER(ForehandVolley)
  PARAMETER(BackhandVolley)
  PARAMETER(SmashForehand)
  PARAMETER(SmashBackhand)
  PARAMETER(SmashStepBack)
  PARAMETER(Smash360)
  // Reactions
  PARAMETER(PointCelebration)
  PARAMETER(CelebrationFinal)
  PARAMETER(IsProud)
  PARAMETER(Bummer)
  PARAMETER(GaveUp)
  PARAMETER(ReachesOut)
  PARAMETER(GiveUpStart)
  PARAMETER(GiveUpTime)
  PARAMETER(Forehand)
  PARAMETER(Backhand)
  PARAMETER(FlyBy)
  PARAMETER(Reset)
  PARAMETER(Neutral)
  // Written by the clips
  PARAMETER(DominantHandIK)
  PARAMETER(NonDominantHandIK)
#undef PARAMETER

  struct Store {
    static constexpr core::NameId Taunt = "Taunt";
  };
};

}  // namespace presentation::AnimatorHash
