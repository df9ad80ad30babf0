/*
 * Plays the sounds of the trophy road, each through a method made from the list of names, which
 * posts one event of the bank loaded by the constructor.
 */
#pragma once

#include "ui/sound/sound_player.h"

namespace ui {

// Each name becomes a method that plays its event: PlayBarNormalFill plays "PlayTrophyRoadBarNormalFill".
#define TROPHY_ROAD_SOUNDS(PLAY) \
  PLAY(BarNormalFill)            \
  PLAY(BarNewRecordFill)         \
  PLAY(MilestoneReached)         \
  PLAY(ClaimReward)              \
  PLAY(ClaimText)                \
  PLAY(TooltipAppear)            \
  PLAY(TooltipExpand)            \
  PLAY(TooltipRetract)           \
  PLAY(TourUnlock)               \
  PLAY(TourReset)

class TrophyRoadAudioCollection : private SoundPlayer {
 public:
  TrophyRoadAudioCollection() : SoundPlayer("trophy_road") {}

// The prefix keeps events apart: TourUnlock posts "PlayTrophyRoadTourUnlock", not the metagame's
// "PlayTourUnlock".
#define PLAY(Name) \
  void Play##Name() const { PostEvent("PlayTrophyRoad" #Name); }
  TROPHY_ROAD_SOUNDS(PLAY)
#undef PLAY
  void StopBarNormalFill() const { StopEvent("PlayTrophyRoadBarNormalFill"); }
  // Takes the name of the Play event, as stopping goes by what was started.
  void StopBarNewRecordFill() const { StopEvent("PlayTrophyRoadBarNewRecordFill"); }
};

}  // namespace ui
