/*
 * Holds the settings for progress through the game, from tours and trophies to matchmaking, clubs
 * and the tutorial. They are plain data with defaults, apart from two lookups: one decides whether
 * a tour finds opponents by skill, the other picks the swipe assist that fits a player's trophies.
 * Both read their lists as they stand at the call and change nothing. With the default empty lists
 * the first says no and the second returns null.
 */
#pragma once

namespace configuration {

struct GrandTourConfiguration {
  bool Enabled = false;
};

struct SocialBubbleConfigs {
  bool SocialBubbleEnabled = true, ShowClubMembers = true;
  int32_t MaxFriendsToBeShown = 20, StepsPerMarker = 4;
  bool OpenRankingOnClick = false;
};
struct TrophyRoadRankingConfigs {
  bool RankingEnabled = true, GrandTourLeaderboardEnabled = false;
};
struct TrophyRoadConfiguration {
  bool FallbackEnabled = false;
  SocialBubbleConfigs SocialBubbleConfig;
  // The type is qualified because the member has the same name. With the bare name, the
  // declaration would change what that name means within the struct, which C++ forbids.
  configuration::TrophyRoadRankingConfigs TrophyRoadRankingConfigs;
};

struct TrophiesPerChampionConfiguration {
  int32_t LevelCapShift = 2;
  bool ChangeStarChampionEnabled = false;
  std::string MinTourChangeStarChampion = "Tour5";
  bool UseStrictLevelCap = false;
};

struct TourMechanicConfiguration {
  bool BagQueueEnabled = false, ShowBagQueueForAllUsers = false, ShowProPassBannerOncePerDay = true,
       PlayButtonEnabled = true;
};

// An account's first matches are against bots.
struct ForcedBotMatchesConfiguration {
  int32_t Quantity = 0;
  std::vector<std::string> CharacterPool;
};

struct FriendlyMatchTourConfig {
  std::string TourId, TourNameKey;
};
struct FriendlyMatchConfiguration {
  std::vector<FriendlyMatchTourConfig> ExtraTours;
  bool RegularTours = true;
  int32_t FixedLevelCap = 0;
};

// On some tours opponents are found by skill, so their trophies say nothing about their strength.
struct MatchmakingConfiguration {
  std::string ABGroup;
  bool EnableTrueSkill = false;
  std::vector<std::string> ExclusivelyOnTours;

  // Needs both the switch and a listed tour. If the list holds only "Tour5", then "Tour5" gives
  // true and "Tour6" false. An empty list enables no tour, not all of them. Letter case counts.
  bool IsTrueSkillEnabled(std::string_view tourId) const {
    return EnableTrueSkill && std::ranges::find(ExclusivelyOnTours, tourId) != ExclusivelyOnTours.end();
  }
};

struct MatchmakingScreenConfiguration {
  bool Enabled = false;
};
struct MatchmakingStringFilterConfiguration {
  bool Enabled = false;
};
struct QuestConfiguration {
  std::string Group = "default";
};
struct ReengagementConfiguration {
  bool Enabled = false, WelcomeCharacterEnabled = false;
};
struct LeaderboardConfiguration {
  bool RegionEnabled = false, CharacterEnabled = false;
};
struct LeaguePointsConfiguration {
  std::string FaqSectionId = "747";
};
struct LeagueRankUpAnimationRemoteConfig {
  float DurationSeconds = 3, ScrollDuration = 0.32f, ScrollerOffset = 0.5f, StartDelaySeconds = 0.7f;
};

// When players are asked how they like the game.
struct RatingRemoteConfiguration {
  int32_t MaxRequests = 6, FirstRatingMinWins = 2, RatingWinMultiplier = 10;
};
struct RatingConfiguration {
  bool enableNativeAndroid = false;
};

struct ChampionBadgeRemoteConfiguration {
  bool Enabled = false;
  std::string Group;
  std::map<std::string, int32_t> MaxRefuseCountPerLevel;
};
struct PlayerTitlesConfiguration {
  bool Enabled = false;
};

struct ClubInvitationConfiguration {
  bool Enabled = false;
};
struct ClubInviteLinkConfiguration {
  bool Enabled = false;
};
struct ClubMaxTrophiesConfiguration {
  int32_t maxOfMinimumTrophiesRequired = 10000, deltaTrophies = 50;
};
struct ClubsAdvancedSearchConfiguration {
  bool Enabled = false;
};

// How much strokes that would go out are shortened, for players with few trophies.
struct SwipeAssistConfigurationSegment {
  int32_t MaxAccountTrophies = 0;
  bool Enabled = false;
  int32_t MaxIterations = 0;
  float ReduceMultiplier = 1;
};
struct SwipeAssistConfiguration {
  // Keep these in rising order of MaxAccountTrophies, since the lookup takes the first match and a
  // high limit in front would hide the lower ones.
  std::vector<SwipeAssistConfigurationSegment> Segments;

  // Returns the first segment that includes these trophies. Null if there is none.
  const SwipeAssistConfigurationSegment* GetSwipeAssistConfigurationSegment(int32_t playerMaxTrophies) const {
    // The limit is inclusive. With limits of 100 and 500, a player with 100 trophies gets the
    // first segment, 101 the second and 501 none.
    const auto segment = std::ranges::find_if(
        Segments, [&](const auto& segment) { return segment.MaxAccountTrophies >= playerMaxTrophies; });
    // The pointer leads into Segments, so it must not be kept once the vector changes. Enabled
    // plays no part in the search, so the caller has to check it.
    return segment == Segments.end() ? nullptr : &*segment;
  }
};

struct TutorialConfiguration {
  bool SkipOnboardingTutorialEnabled = false, EnableRecoverAccount = false;
  std::string CustomizationAssetName, CustomizationBundleName;
  bool EnableCustomization = false;
};

}  // namespace configuration
