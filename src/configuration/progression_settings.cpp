/*
 * Maps the members of the progression, matchmaking, club and tutorial settings to text names, with
 * one FIELDS entry per struct. A struct that contains others comes after them: SocialBubbleConfigs
 * and TrophyRoadRankingConfigs precede TrophyRoadConfiguration, FriendlyMatchTourConfig precedes
 * FriendlyMatchConfiguration, and the swipe assist segment precedes the list of segments. Only
 * stored data is named here. IsTrueSkillEnabled and GetSwipeAssistConfigurationSegment have no
 * entry, because their answers are worked out from the named members at each call. Defaults stay
 * in the header's initializers and are not repeated.
 */
#include "configuration/progression_settings.h"

#include "engine/core/fields.h"

// R is the struct given as the first argument of its own entry, which is why Enabled can appear in
// many entries without a clash. Each text equals the member's name letter for letter, including
// those that start with a small letter: enableNativeAndroid, maxOfMinimumTrophiesRequired and
// deltaTrophies. Keep these as they are instead of matching them to the capitals around them. The
// text names the member, not its type: SocialBubbleConfig is the member, while its struct is
// SocialBubbleConfigs. A new member needs a pair here as well as its declaration, or it has no
// text name.
FIELDS(configuration::GrandTourConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::SocialBubbleConfigs, {"SocialBubbleEnabled", &R::SocialBubbleEnabled},
       {"ShowClubMembers", &R::ShowClubMembers}, {"MaxFriendsToBeShown", &R::MaxFriendsToBeShown},
       {"StepsPerMarker", &R::StepsPerMarker}, {"OpenRankingOnClick", &R::OpenRankingOnClick})
FIELDS(configuration::TrophyRoadRankingConfigs, {"RankingEnabled", &R::RankingEnabled},
       {"GrandTourLeaderboardEnabled", &R::GrandTourLeaderboardEnabled})
FIELDS(configuration::TrophyRoadConfiguration, {"FallbackEnabled", &R::FallbackEnabled},
       {"SocialBubbleConfig", &R::SocialBubbleConfig},
       {"TrophyRoadRankingConfigs", &R::TrophyRoadRankingConfigs})
FIELDS(configuration::TrophiesPerChampionConfiguration, {"LevelCapShift", &R::LevelCapShift},
       {"ChangeStarChampionEnabled", &R::ChangeStarChampionEnabled},
       {"MinTourChangeStarChampion", &R::MinTourChangeStarChampion},
       {"UseStrictLevelCap", &R::UseStrictLevelCap})
FIELDS(configuration::TourMechanicConfiguration, {"BagQueueEnabled", &R::BagQueueEnabled},
       {"ShowBagQueueForAllUsers", &R::ShowBagQueueForAllUsers},
       {"ShowProPassBannerOncePerDay", &R::ShowProPassBannerOncePerDay},
       {"PlayButtonEnabled", &R::PlayButtonEnabled})
FIELDS(configuration::ForcedBotMatchesConfiguration, {"Quantity", &R::Quantity},
       {"CharacterPool", &R::CharacterPool})
FIELDS(configuration::FriendlyMatchTourConfig, {"TourId", &R::TourId}, {"TourNameKey", &R::TourNameKey})
FIELDS(configuration::FriendlyMatchConfiguration, {"ExtraTours", &R::ExtraTours},
       {"RegularTours", &R::RegularTours}, {"FixedLevelCap", &R::FixedLevelCap})
FIELDS(configuration::MatchmakingConfiguration, {"ABGroup", &R::ABGroup},
       {"EnableTrueSkill", &R::EnableTrueSkill}, {"ExclusivelyOnTours", &R::ExclusivelyOnTours})
FIELDS(configuration::MatchmakingScreenConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::MatchmakingStringFilterConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::QuestConfiguration, {"Group", &R::Group})
FIELDS(configuration::ReengagementConfiguration, {"Enabled", &R::Enabled},
       {"WelcomeCharacterEnabled", &R::WelcomeCharacterEnabled})
FIELDS(configuration::LeaderboardConfiguration, {"RegionEnabled", &R::RegionEnabled},
       {"CharacterEnabled", &R::CharacterEnabled})
FIELDS(configuration::LeaguePointsConfiguration, {"FaqSectionId", &R::FaqSectionId})
FIELDS(configuration::LeagueRankUpAnimationRemoteConfig, {"DurationSeconds", &R::DurationSeconds},
       {"ScrollDuration", &R::ScrollDuration}, {"ScrollerOffset", &R::ScrollerOffset},
       {"StartDelaySeconds", &R::StartDelaySeconds})
FIELDS(configuration::RatingRemoteConfiguration, {"MaxRequests", &R::MaxRequests},
       {"FirstRatingMinWins", &R::FirstRatingMinWins}, {"RatingWinMultiplier", &R::RatingWinMultiplier})
FIELDS(configuration::RatingConfiguration, {"enableNativeAndroid", &R::enableNativeAndroid})
FIELDS(configuration::ChampionBadgeRemoteConfiguration, {"Enabled", &R::Enabled}, {"Group", &R::Group},
       {"MaxRefuseCountPerLevel", &R::MaxRefuseCountPerLevel})
FIELDS(configuration::PlayerTitlesConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::ClubInvitationConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::ClubInviteLinkConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::ClubMaxTrophiesConfiguration,
       {"maxOfMinimumTrophiesRequired", &R::maxOfMinimumTrophiesRequired},
       {"deltaTrophies", &R::deltaTrophies})
FIELDS(configuration::ClubsAdvancedSearchConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::SwipeAssistConfigurationSegment, {"MaxAccountTrophies", &R::MaxAccountTrophies},
       {"Enabled", &R::Enabled}, {"MaxIterations", &R::MaxIterations},
       {"ReduceMultiplier", &R::ReduceMultiplier})
FIELDS(configuration::SwipeAssistConfiguration, {"Segments", &R::Segments})
FIELDS(configuration::TutorialConfiguration,
       {"SkipOnboardingTutorialEnabled", &R::SkipOnboardingTutorialEnabled},
       {"EnableRecoverAccount", &R::EnableRecoverAccount},
       {"CustomizationAssetName", &R::CustomizationAssetName},
       {"CustomizationBundleName", &R::CustomizationBundleName},
       {"EnableCustomization", &R::EnableCustomization})
