/*
 * Holds the switches and numbers of the game's events, its live operations and its tournaments, as
 * plain structs whose initialisers are the defaults. Larger settings contain smaller ones by
 * value, so copying one copies the whole tree. Three structs also offer a lookup in their own list
 * or map; the rest leave it to the caller to combine their switches.
 */
#pragma once

#include "engine/core/ordered_map.h"

namespace configuration {

struct BlitzConfiguration {
  bool Enabled = false;
};

struct BossModeConfiguration {
  // Nothing here ties the button to Enabled: either can be true without the other, so code that
  // shows the button has to ask for both.
  bool Enabled = false, MainMenuPlayButtonEnabled = false;
  std::string Group;
};

struct SuperBullseyeConfiguration {
  bool UseLegacyBullseyeBagOpening = false, EnableLeagueRewardsMultiplier = false;
};

struct FootballConfiguration {
  bool EnableFootballTutorialVideo = true;
};

struct FreeKickConfiguration {
  bool Enabled = false, MainMenuPlayButtonEnabled = false, TicketUpsellEnabled = false;
};

// How the academy's roulette spins: chances from 0 to 100, times in seconds.
struct GachaRouletteNoveltyConfiguration {
  float TierOnePromotionPercentage = 30, TierOneNearMissPercentage = 70, TierTwoPromotionPercentage = 20,
        TierTwoNearMissPercentage = 50, TierThreePromotionPercentage = 10, TierThreeNearMissPercentage = 30;
  float FirstRowSpinDelay = 0.4f, SubsequentSpinDelay = 0.4f, BaseSpinDuration = 2,
        AlternativeSubsequentSpinDuration = 2, SubsequentExtraSpinDuration = 1,
        PromotionAnimationDelay = 0.1f, PromotionAnimationDuration = 0.8f,
        FixedPromotionRotationAnimationDuration = 0.4f, TierOneEndAnimationDelay = 2.5f,
        TierTwoEndAnimationDelay = 1.5f, TierThreeEndAnimationDelay = 0.5f;
  float AlternativeSubsequentSpinSpeedUp = 0.5f, MultiPullSpinSpeedMultiplier = 2,
        SinglePullSpinSpeedMultiplier = 2, JackpotSpinSpeedMultiplier = 2;
  float AlternativeSpinEndPrizePresentationDelay = 1.2f,
        AlternativeJackpotSpinEndPrizePresentationDelay = 1.8f, DoorOpenAnimationDuration = 0.6f;
};

struct GachaConfiguration {
  bool Enabled = false, WidgetEnabled = false;
  std::string GachaFaqSectionId = "12709831316497";
  // The default is ten minutes: for a cycle that ends at 12:00, buying stops at 11:50.
  float GachaDisableBuyTicketsSeconds = 600;  // before the cycle's end
  GachaRouletteNoveltyConfiguration NoveltyConfiguration;
  bool MultiPullEnabled = true;
  std::string TourIdToUnlock = "Tour4";
  bool BuyTicketPopupEnabled = false;
};

struct PopABarrelConfiguration {
  bool PopABarrelEnabled = false, StringsEnabled = false, EnergyDrinkEnabled = false,
       PendingAutomaticWalkBehaviourEnabled = false, LegacyCollisionDetection = false;
  float EarlyMissedTimeoutMultiplier = 0;
  int32_t RejoinBallLaunchSampleRate = 0;
  bool TicketUpsellEnabled = false, GoldenClockEnabled = false, InfoPopupVideoEnabled = false;
};

struct CommunityEventCounter {
  bool IsGlobal = false;
  std::string JourneyID, EventName;
};
struct CommunityEventsConfiguration {
  bool Enabled = false;
  core::OrderedMap<std::string, CommunityEventCounter> Counters;
};

struct TowerOfFortuneConfiguration {
  bool Enabled = false;
  bool DisableLoseRewardsOnQuit = false;  // true: players can resume a run that they left
  bool ContinueWithAds = false;
  std::string MinimumTourId;
  int32_t MaximumNumberOfRetries = 0;
  float AnimationSpeed = 0;
  bool EntryWithAds = false;
};

struct TicketsRefactorConfiguration {
  bool Enabled = false, TokensEnable = true;
};

struct MainMenuPlayButtonConfiguration {
  std::vector<std::string> EventTypePriorityOrder{"tournament"};
};

struct WheelConfiguration {
  bool Enabled = false;
  std::string APIToken;
  float MinSwipeUnits = 0, MinSwipeAngle = 0;  // the smallest swipe that spins the wheel
};
struct LiveopsSDKConfiguration {
  int32_t RudaraGameID = 0;
  bool SDKEnabled = false;
  float InitializationTimeout = 0;
  // Qualified because the member has the same name as its type.
  configuration::WheelConfiguration WheelConfiguration;
};

struct LiveopsToolsConfiguration {
  int32_t LiveopsGameId = 0;
  std::string ApiURL;
  bool LogsEnabled = false, PauseOnApplicationPause = false;
};

struct FeatureFlag {
  std::string Name;
  // An entry with just a name is therefore off, and it still overrides an earlier entry of that
  // name: after x=true, a bare x makes IsEnabled("x") false.
  bool Enable = false;
};
struct FeatureFlags {
  std::vector<FeatureFlag> Flags;

  bool IsEnabled(std::string_view name) const;  // the last one with this name decides; false if there is none
};
struct PlayerJourneyConfiguration {
  std::string Url;
  int32_t PollingCooldown = 10, AutomaticStartPollingAfter = 900;
  bool Enable = true;
  std::string ApiToken;
  int32_t RetryCount = 3, PopupRetryTimeout = 15, GameId = 0, DaysCacheActions = 7;
  // The braces nest as struct, then vector, then flag, which works only while FeatureFlags is an
  // aggregate with Flags as its first member. With this default, IsEnabled is true for these two
  // names and false for any other.
  FeatureFlags FeatureToogle{{{"automatic_polling_restart", true}, {"use_polling", true}}};
  std::vector<std::string> AnalyticsEventsEnabled;
};

struct RemoteActionsRule {
  // The default is the opposite of what a missing rule gets: an entry left as it is switches its
  // rule off, while no entry at all leaves the rule on.
  bool enabled = false;
};
struct RemoteActionsAnalyticsSettings {
  bool enableDebug = false, sendCounterInfo = false, useSessionCount = false, sendPopupActionEvents = false,
       sendSaveCountersEvents = false;
};
struct RemoteActionsConfiguration {
  std::string url;
  bool audienceFeatureEnabled = false, enabled = false;
  std::string apiToken;
  // In milliseconds, so the default is 2 seconds; timeToPollGetRulesInSeconds below is in whole
  // seconds. Don't mix the two units.
  int32_t counterStoreTTLMs = 2000;
  // The keys are rule ids in plain decimal digits, as IsRuleEnabled builds them from its number.
  core::OrderedMap<std::string, RemoteActionsRule> rules;
  RemoteActionsAnalyticsSettings analyticsSettings;
  bool enablePollingOfGetRules = false;
  int32_t timeToPollGetRulesInSeconds = 10;

  bool IsRuleEnabled(int32_t ruleId) const;  // true unless it is switched off
};

struct TournamentConfiguration {
  std::string ConditionsUrl;
};
struct TournamentGroupConfiguration {
  bool TryAgainAfterMatchEnabled = false, ValuesByMatchSlotEnabled = false;
};

// Which tournament league suits a player, by the level of their best character.
struct CharacterLevelLeagueRecommendation {
  // GetLeagueTypeForLevel doesn't look at this switch and answers either way, so callers have to
  // check it themselves.
  bool Enabled = true;
  // Each number is the highest level that its league takes, that level included. The defaults thus
  // give rookie up to 6, junior for 7 to 9, challenger for 10 and 11, and master from 12 upwards,
  // even beyond 15.
  core::OrderedMap<std::string, int32_t> MaxLevelByLeague{
      {"rookie", 6}, {"junior", 9}, {"challenger", 11}, {"master", 15}};

  std::string GetLeagueTypeForLevel(int32_t maxCharacterLevel) const;  // empty if there is none
};
struct TournamentLeagueRecommendationConfiguration {
  CharacterLevelLeagueRecommendation TournamentLeagueRecommendation;
};

}  // namespace configuration
