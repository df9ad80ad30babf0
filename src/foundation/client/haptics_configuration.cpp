/*
 * Ties text names to the members of the vibration settings, so that the engine's field code can
 * reach them by name. The tables run from the inside out: first the parts of a pattern, then one
 * group of settings for each area of the game, and last the configuration that holds the groups.
 * There is no logic here; a new setting needs an entry in the table of its struct.
 */
#include "foundation/client/haptics_configuration.h"

#include "engine/core/fields.h"

// In each table, R is the struct named first. The text equals the member's name throughout, but
// the two are separate: renaming a member doesn't change its text. The tables stand outside the
// namespace, so they name their types in full. In the groups below, each pattern is followed by a
// scale of its own whose name ends in AndroidScale. HapticsPopABarrelConfiguration has only a
// switch, since that game plays the good and bad stroke patterns.
FIELDS(foundation::AhapEventParameter, {"ParameterID", &R::ParameterID},
       {"ParameterValue", &R::ParameterValue})
FIELDS(foundation::AhapEvent, {"EventType", &R::EventType}, {"Time", &R::Time},
       {"EventDuration", &R::EventDuration}, {"EventParameters", &R::EventParameters})
FIELDS(foundation::AhapPatternEntry, {"Event", &R::Event})
FIELDS(foundation::AhapMetadata, {"Project", &R::Project}, {"Created", &R::Created},
       {"Description", &R::Description})
FIELDS(foundation::AhapPattern, {"Version", &R::Version}, {"Metadata", &R::Metadata},
       {"Pattern", &R::Pattern})

FIELDS(foundation::HapticsGameplayConfiguration, {"Enabled", &R::Enabled}, {"ErrorMax", &R::ErrorMax},
       {"GoodStrokeMaxError", &R::GoodStrokeMaxError}, {"GoodStroke", &R::GoodStroke},
       {"BadStroke", &R::BadStroke}, {"CriticalStroke", &R::CriticalStroke},
       {"GoodStrokeAndroidScale", &R::GoodStrokeAndroidScale},
       {"BadStrokeAndroidScale", &R::BadStrokeAndroidScale},
       {"CriticalStrokeAndroidScale", &R::CriticalStrokeAndroidScale})
FIELDS(foundation::HapticsUiConfiguration, {"Enabled", &R::Enabled}, {"ButtonClick", &R::ButtonClick},
       {"ButtonClickAndroidScale", &R::ButtonClickAndroidScale})
FIELDS(foundation::HapticsRewardsConfiguration, {"Enabled", &R::Enabled}, {"Coins", &R::Coins},
       {"CoinsAndroidScale", &R::CoinsAndroidScale})
FIELDS(foundation::HapticsGachaConfiguration, {"Enabled", &R::Enabled}, {"Reveal", &R::Reveal},
       {"RevealAndroidScale", &R::RevealAndroidScale}, {"Scroll", &R::Scroll},
       {"ScrollAndroidScale", &R::ScrollAndroidScale})
FIELDS(foundation::HapticsTrophyRoadConfiguration, {"Enabled", &R::Enabled}, {"Milestone", &R::Milestone},
       {"MilestoneAndroidScale", &R::MilestoneAndroidScale})
FIELDS(foundation::HapticsPopABarrelConfiguration, {"Enabled", &R::Enabled})
FIELDS(foundation::HapticsBullseyeConfiguration, {"Enabled", &R::Enabled}, {"Hit", &R::Hit},
       {"HitAndroidScale", &R::HitAndroidScale})
FIELDS(foundation::HapticsBossModeConfiguration, {"Enabled", &R::Enabled}, {"GiantGrow", &R::GiantGrow},
       {"GiantGrowAndroidScale", &R::GiantGrowAndroidScale}, {"GiantShrink", &R::GiantShrink},
       {"GiantShrinkAndroidScale", &R::GiantShrinkAndroidScale})
FIELDS(foundation::HapticsConfiguration, {"HapticsGameplay", &R::HapticsGameplay},
       {"HapticsUi", &R::HapticsUi}, {"HapticsRewards", &R::HapticsRewards},
       {"HapticsGacha", &R::HapticsGacha}, {"HapticsTrophyRoad", &R::HapticsTrophyRoad},
       {"HapticsPopABarrel", &R::HapticsPopABarrel}, {"HapticsBullseye", &R::HapticsBullseye},
       {"HapticsBossMode", &R::HapticsBossMode},
       {"HapticsMaxDisabledAndroidApi", &R::HapticsMaxDisabledAndroidApi},
       {"HapticsUsePackageHaptics", &R::HapticsUsePackageHaptics})
