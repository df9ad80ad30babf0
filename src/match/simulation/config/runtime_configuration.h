#pragma once

#include "engine/core/enumeration.h"
#include "match/simulation/cheats/cheat_data.h"
#include "match/simulation/config/sound_configuration.h"

namespace match {

// How strokes miss their aim: by a distance in any direction, or not at all.
ENUM(ErrorType, int32_t, None, PolarDisplacement)
ENUM(ErrorDistributionType, int32_t, None, Gaussian, Uniform)

// How a stroke's power is cut when its swipe asks for more than the player's reach allows.
ENUM(PowerDumpType, int32_t, AbsoluteWhole, AbsoluteCap, RelativeCap, AbsoluteLinear)

// The player's own swipe sensitivity: an offset to 1 within a range.
struct SwipeCalibrationConfiguration {
  bool Enabled = true;
  float MinRange = -0.5f, MaxRange = 0.5f, DefaultValue = 0;
};

// Which video the arenas' screens show, and whether players keep a copy of it.
struct ArenaVideoConfiguration {
  std::string RemoteVideosABGroupName;  // empty: none
  bool CacheVideo = false;
};

// On some tours opponents are found by their skill, so their trophies tell nothing.
struct MatchmakingConfiguration {
  bool EnableTrueSkill = false;
  std::vector<std::string> ExclusivelyOnTours;

  bool IsTrueSkillEnabled(std::string_view tourId) const {
    return EnableTrueSkill && std::ranges::find(ExclusivelyOnTours, tourId) != ExclusivelyOnTours.end();
  }
};

// Whether matches show the players' own special moves.
struct SignatureMovesConfiguration {
  bool Enabled = false;
};

// Whether players may take boosters to their matches.
struct BoostersConfiguration {
  bool Enabled = true;
};

// What the online services set for every player. A match reads these members; the defaults hold without them.
struct RemoteConfiguration {
  float ScreenDpiReferenceValue = 326, ScreenDpiDefaultValue = 460;
  SwipeCalibrationConfiguration SwipeCalibration;
  bool EnableStrokeTypeIndicator = true;
  int32_t DisableDefaultStrokeTypeIndicatorAtTour = INT32_MAX;  // from there on players ask for it
  match::SoundConfiguration SoundConfiguration;
  ArenaVideoConfiguration ArenaVideoSettings;
  match::MatchmakingConfiguration MatchmakingConfiguration;
  match::SignatureMovesConfiguration SignatureMovesConfiguration;
  match::BoostersConfiguration BoostersConfiguration;
};

// The switches and variants a match asks for. These are the answers of a shipped build; developers' builds
// override them.
class IRuntimeConfiguration {
 public:
  virtual ~IRuntimeConfiguration() = default;

  virtual const match::RemoteConfiguration& RemoteConfiguration() const = 0;

  virtual ErrorType Error() const { return ErrorType::PolarDisplacement; }
  virtual ErrorDistributionType ErrorDistribution() const { return ErrorDistributionType::Gaussian; }
  virtual bool ErrorMultiplierWithSwipeSpeed() const { return true; }
  virtual bool ShowErrorDebugger() const { return false; }

  // Which of several curves of the gameplay parameters holds.
  virtual int32_t RadialErrorByScoreIndex() const { return 0; }
  virtual int32_t RadialErrorMultiplierByNormalizedSwipeSpeedIndex() const { return 0; }
  virtual int32_t NormalizedSpeedByTimeIndex() const { return 0; }
  virtual int32_t TimeToLandIncreaseByScoreIndex() const { return 0; }
  virtual int32_t RelativeNssPenaltyByScoreIndex() const { return 0; }

  virtual match::PowerDumpType PowerDumpType() const { return match::PowerDumpType::AbsoluteWhole; }
  virtual bool HandicappedReach() const { return false; }
  virtual bool SwipeBar() const { return false; }             // shows how strong the swipe is
  virtual bool UseFakeNetProjection() const { return true; }  // shows simpler what the net takes of the aim
  virtual bool StatsOverride() const { return false; }
  virtual std::string StatsOverrideInfo() const { return {}; }
  virtual float CustomSlowdownFactor() const { return -1; }
  virtual TimeToLandBuffCheatData TimeToLandBuffCheat() const { return {}; }
  virtual BallHeightScoreCheatData BallHeightScoreCheat() const { return {}; }
  virtual bool EnableNewReplayFormat() const { return true; }

  // The match camera in the rally: where it stands from the player, in metres, and what its picture holds.
  virtual float TransposerY() const { return 7; }
  virtual float TransposerZ() const { return -5; }
  virtual float FrameSize() const { return 0.88f; }  // the share of the picture that the court may fill
  virtual float MaxCameraDistance() const { return 24; }
  virtual float MinCameraDistance() const { return 5; }
  virtual float ScreenY() const { return 0.5f; }
};

class ReleaseRuntimeConfiguration : public IRuntimeConfiguration {
 public:
  const match::RemoteConfiguration& RemoteConfiguration() const override { return _remoteConfiguration; }

 private:
  match::RemoteConfiguration _remoteConfiguration;
};

}  // namespace match
