#pragma once

#include "configuration/cheat_data.h"
#include "configuration/remote_configuration.h"
#include "engine/core/event.h"

namespace configuration {

// How strokes miss their aim: by a distance in any direction, or not at all.
ENUM(ErrorType, int32_t, None, PolarDisplacement)
ENUM(ErrorDistributionType, int32_t, None, Gaussian, Uniform)

// How a stroke's power is cut when its swipe asks for more than the player's reach allows.
ENUM(PowerDumpType, int32_t, AbsoluteWhole, AbsoluteCap, RelativeCap, AbsoluteLinear)

// The features that a build of the program contains. Operators switch features in RemoteConfiguration.
struct FeatureToggle {
  bool IsNewsInviteButtonVisible = true, IsBagsVisible = true, IsSeasonButtonVisible = true,
       IsShopEnabled = true, IsTutorialEnabled = true, IsPopupsEnabled = true, IsSocialOnlyFriends = false,
       IsLeagueWidgetVisible = true, IsQuestNotificationEnabled = true;

  static FeatureToggle WhiteLabel() { return {false, false, false, false, false, false, true, false, false}; }
};

// Variants of the match that developers can choose. Each has a type, a name, its value in shipped builds, its
// initial value in developers' builds, and the preference that stores their choice.
#define RUNTIME_VARIANTS(V)                                                                                  \
  V(ErrorType, Error, ErrorType::PolarDisplacement, ErrorType::PolarDisplacement, "error_type")              \
  V(ErrorDistributionType, ErrorDistribution, ErrorDistributionType::Gaussian,                               \
    ErrorDistributionType::Gaussian, "error_distribution_type")                                              \
  V(configuration::PowerDumpType, PowerDumpType, PowerDumpType::AbsoluteWhole, PowerDumpType::AbsoluteWhole, \
    "power_dump_mode")                                                                                       \
  /* The gameplay parameters have several curves each: the index of the one in use. */                       \
  V(int32_t, RadialErrorByScoreIndex, 0, 0, "radial_error_by_score_index")                                   \
  V(int32_t, RadialErrorMultiplierByNormalizedSwipeSpeedIndex, 0, 0,                                         \
    "radial_error_multiplier_by_normalized_speed_index")                                                     \
  V(int32_t, NormalizedSpeedByTimeIndex, 0, 0, "normalized_speed_by_time_index")                             \
  V(int32_t, MaxTimeToLandByNormalizedSwipeLengthIndex, 0, 0,                                                \
    "max_time_to_land_by_normalized_swipe_length_index")                                                     \
  V(int32_t, TimeToLandIncreaseByScoreIndex, 0, 0, "time_to_land_increase_by_score_index")                   \
  V(int32_t, RelativeNssPenaltyByScoreIndex, 0, 0, "relative_nss_penalty_by_score_index")                    \
  V(bool, HandicappedReach, false, false, "handicapped_reach")                                               \
  V(bool, StatsOverride, false, false, "stats_override")                                                     \
  V(std::string, StatsOverrideInfo, "", "", "stats_override_info")                                           \
  V(bool, UseAnimationMetadata, true, true, "use_animation_metadata")                                        \
  V(bool, EnableNewReplayFormat, true, true, "new_replay_format")                                            \
  /* Debug drawings over the match, and other aids for developers. */                                        \
  V(bool, ShowFilledError, false, false, "show_filled_error")                                                \
  V(bool, ReachGizmos, false, false, "reach_gizmos")                                                         \
  V(bool, ShowErrorDebugger, false, false, "error_debugger")                                                 \
  V(bool, ShowAnimationTracker, false, false, "animation_tracker")                                           \
  V(bool, ShowPowerDumpDebug, false, false, "power_dump_debug")                                              \
  V(bool, ShowScoreHeatmapDebug, false, false, "score_heatmap_debug")                                        \
  V(bool, ShowAutomaticWalkDebug, false, false, "automatic_walk_debug")                                      \
  V(bool, FakeFriends, false, false, "fake_friends")                                                         \
  V(bool, GlobalFriends, false, false, "global_friends")                                                     \
  V(bool, ForceAccountSyncError, false, false, "force_account_sync_error")                                   \
  V(bool, AutoEquip, false, false, "enable_auto_equip")                                                      \
  V(bool, TutorialAutoEquip, false, false, "enable_tutorial_auto_equip")                                     \
  V(bool, DisableStrongShotTutorial, false, false, "disable_strong_shot_tutorial")                           \
  V(bool, EnableSequencedTargetHitPractice, false, false, "enable_sequenced_target_hit_practice")            \
  V(bool, MetagameThrottling, false, false, "metagame_throttling")                                           \
  V(float, MetagameThrottlingMean, 0, 0.5f, "metagame_throttling_mean")                                      \
  V(float, MetagameThrottlingVariance, 0, 0.25f, "metagame_throttling_variance")                             \
  /* The match camera during rallies: its offset from the player, in metres, and its framing. */             \
  V(float, TransposerDamping, 0.5f, 0.5f, "transposer_damping")                                              \
  V(float, AimDamping, 0.2f, 0.2f, "aim_damping")                                                            \
  V(float, FrameDamping, 2, 2, "frame_damping")                                                              \
  V(float, FrameSize, 0.88f, 0.88f, "frame_size") /* the share of the picture that the court may fill */     \
  V(float, FollowLerp, 2.5f, 2.5f, "follow_lerp")                                                            \
  V(float, OffsetToMiddle, 1, 1, "offset_middle")                                                            \
  V(float, ScreenHeightOffset, 0, 0, "screen_height_offset")                                                 \
  V(float, MaxCameraDistance, 24, 24, "max_camera_distance")                                                 \
  V(float, MinCameraDistance, 5, 5, "min_camera_distance")                                                   \
  V(float, PlayerAnchorDistance, 3, 3, "player_anchor_distance")                                             \
  V(float, PlayerAnchorRadius, 1.5f, 1.5f, "player_anchor_radius")                                           \
  V(float, TransposerY, 7, 7, "transposer_y")                                                                \
  V(float, TransposerZ, -5, -5, "transposer_z")                                                              \
  V(float, ScreenY, 0.5f, 0.5f, "screen_y")

// The only source of switches and tuning values. It lives as long as the process. A login changes the
// RemoteConfiguration in place, so references to it stay up to date.
class IRuntimeConfiguration {
 public:
  virtual ~IRuntimeConfiguration() = default;

#define ASK(Type, Name, Release, Debug, Key) \
  virtual Type Name() const { return Release; }
  RUNTIME_VARIANTS(ASK)
#undef ASK
  virtual bool SwipeBar() const { return false; }             // shows how strong the swipe is
  virtual bool UseFakeNetProjection() const { return true; }  // shows only roughly what the net blocks
  virtual float CustomSlowdownFactor() const { return -1; }
  virtual TimeToLandBuffCheatData TimeToLandBuffCheat() const { return {}; }
  virtual BallHeightScoreCheatData BallHeightScoreCheat() const { return {}; }
  bool ErrorMultiplierWithSwipeSpeed() const { return true; }

  const configuration::RemoteConfiguration& RemoteConfiguration() const { return _remote; }
  virtual void UpdateRemoteConfiguration(configuration::RemoteConfiguration remote);
  core::Event<const CustomizationAssetsConfiguration&> CustomizationAssetsUpdated;

  configuration::FeatureToggle FeatureToggle;

  bool IsWheelEnabled() const {
    return _remote.LiveopsSDKConfiguration.SDKEnabled &&
           _remote.LiveopsSDKConfiguration.WheelConfiguration.Enabled;
  }

 protected:
  configuration::RemoteConfiguration _remote;
};

class ReleaseRuntimeConfiguration : public IRuntimeConfiguration {};

// Returns a configuration with the operators' switches as shipped, for programs without a back end and until
// the login.
std::shared_ptr<IRuntimeConfiguration> ShippedConfiguration(const std::filesystem::path& content);

// For developers' builds. Stores developers' choices in this installation's preferences. These also override
// some of the operators' switches.
class DebugRuntimeConfiguration final : public IRuntimeConfiguration {
 public:
  DebugRuntimeConfiguration();

#define CHOOSE(Type, Name, Release, Debug, Key)  \
  Type Name() const override { return _##Name; } \
  void Set##Name(Type value) {                   \
    _##Name = value;                             \
    Store(Key, value);                           \
  }
  RUNTIME_VARIANTS(CHOOSE)
#undef CHOOSE
  bool SwipeBar() const override { return _swipeBar; }
  void SetSwipeBar(bool value) { _swipeBar = value; }  // not stored, like the next two
  bool UseFakeNetProjection() const override { return _useFakeNetProjection; }
  void SetUseFakeNetProjection(bool value) { _useFakeNetProjection = value; }
  float CustomSlowdownFactor() const override { return _customSlowdownFactor; }
  void SetCustomSlowdownFactor(float value) { _customSlowdownFactor = value; }
  TimeToLandBuffCheatData TimeToLandBuffCheat() const override;
  BallHeightScoreCheatData BallHeightScoreCheat() const override;

  void UpdateRemoteConfiguration(configuration::RemoteConfiguration remote) override;
  // Overrides one of the operators' switches, named by its preference, such as "enable_skins". Throws
  // core::Argument for unknown ones.
  void Override(std::string_view key, bool value);
  void OverrideDiscountType(DiscountType type);

 private:
  static void Store(const char* key, int32_t value);
  static void Store(const char* key, float value);
  static void Store(const char* key, const std::string& value);
  template <class E>
  requires std::is_enum_v<E>
  static void Store(const char* key, E value) { Store(key, static_cast<int32_t>(value)); }
  void ApplyRemoteConfigOverrides();

#define KEEP(Type, Name, Release, Debug, Key) Type _##Name = Debug;
  RUNTIME_VARIANTS(KEEP)
#undef KEEP
  bool _swipeBar = false, _useFakeNetProjection = true;
  float _customSlowdownFactor = 0;
};

}  // namespace configuration
