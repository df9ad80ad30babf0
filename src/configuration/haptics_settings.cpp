/*
 * Gives the members of the haptics settings the text names by which they can be looked up, through
 * one FIELDS entry per struct. The structs build on each other: event parameters sit in events,
 * events in pattern entries, entries in patterns, patterns in the sections for areas of the game,
 * and the sections in HapticsConfiguration. The entries keep to that order, so each struct is
 * described after the ones it contains. Default values live in the header alone.
 */
#include "configuration/haptics_settings.h"

#include "engine/core/fields.h"

// In each entry R stands for the struct in the first argument, so the same spelling &R::Enabled
// reaches a different member in each section. The names of the pattern structs follow the spelling
// of Apple's format, such as ParameterID and EventParameters. Changing such a text cuts its member
// off from patterns that are already written.
FIELDS(configuration::AhapEventParameter, {"ParameterID", &R::ParameterID},
       {"ParameterValue", &R::ParameterValue})
FIELDS(configuration::AhapEvent, {"EventType", &R::EventType}, {"Time", &R::Time},
       {"EventDuration", &R::EventDuration}, {"EventParameters", &R::EventParameters})
FIELDS(configuration::AhapPatternEntry, {"Event", &R::Event})
FIELDS(configuration::AhapMetadata, {"Project", &R::Project}, {"Created", &R::Created},
       {"Description", &R::Description})
FIELDS(configuration::AhapPattern, {"Version", &R::Version}, {"Metadata", &R::Metadata},
       {"Pattern", &R::Pattern})

FIELDS(configuration::HapticsGameplayConfiguration, {"Enabled", &R::Enabled}, {"ErrorMax", &R::ErrorMax},
       {"GoodStrokeMaxError", &R::GoodStrokeMaxError}, {"GoodStroke", &R::GoodStroke},
       {"BadStroke", &R::BadStroke}, {"CriticalStroke", &R::CriticalStroke},
       {"GoodStrokeAndroidScale", &R::GoodStrokeAndroidScale},
       {"BadStrokeAndroidScale", &R::BadStrokeAndroidScale},
       {"CriticalStrokeAndroidScale", &R::CriticalStrokeAndroidScale})
FIELDS(configuration::HapticsUiConfiguration, {"Enabled", &R::Enabled}, {"ButtonClick", &R::ButtonClick},
       {"ButtonClickAndroidScale", &R::ButtonClickAndroidScale})
FIELDS(configuration::HapticsRewardsConfiguration, {"Enabled", &R::Enabled}, {"Coins", &R::Coins},
       {"CoinsAndroidScale", &R::CoinsAndroidScale})
FIELDS(configuration::HapticsGachaConfiguration, {"Enabled", &R::Enabled}, {"Reveal", &R::Reveal},
       {"RevealAndroidScale", &R::RevealAndroidScale}, {"Scroll", &R::Scroll},
       {"ScrollAndroidScale", &R::ScrollAndroidScale})
FIELDS(configuration::HapticsTrophyRoadConfiguration, {"Enabled", &R::Enabled}, {"Milestone", &R::Milestone},
       {"MilestoneAndroidScale", &R::MilestoneAndroidScale})
FIELDS(configuration::HapticsPopABarrelConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::HapticsBullseyeConfiguration, {"Enabled", &R::Enabled}, {"Hit", &R::Hit},
       {"HitAndroidScale", &R::HitAndroidScale})
FIELDS(configuration::HapticsBossModeConfiguration, {"Enabled", &R::Enabled}, {"GiantGrow", &R::GiantGrow},
       {"GiantGrowAndroidScale", &R::GiantGrowAndroidScale}, {"GiantShrink", &R::GiantShrink},
       {"GiantShrinkAndroidScale", &R::GiantShrinkAndroidScale})
FIELDS(configuration::HapticsConfiguration, {"HapticsGameplay", &R::HapticsGameplay},
       {"HapticsUi", &R::HapticsUi}, {"HapticsRewards", &R::HapticsRewards},
       {"HapticsGacha", &R::HapticsGacha}, {"HapticsTrophyRoad", &R::HapticsTrophyRoad},
       {"HapticsPopABarrel", &R::HapticsPopABarrel}, {"HapticsBullseye", &R::HapticsBullseye},
       {"HapticsBossMode", &R::HapticsBossMode},
       {"HapticsMaxDisabledAndroidApi", &R::HapticsMaxDisabledAndroidApi},
       {"HapticsUsePackageHaptics", &R::HapticsUsePackageHaptics})
