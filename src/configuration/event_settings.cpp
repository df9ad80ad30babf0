/*
 * Ties the settings of game events, live operations and tournaments to their JSON keys, and
 * answers three questions that need a search through them. Each lookup has its own answer for a
 * missing entry: a feature flag that isn't listed is off, a remote rule that isn't listed is on,
 * and a level above every league's limit gets the league with the highest limit. The lookups only
 * read their own struct's list or map, so they need no setup and reflect its present contents.
 */
#include "configuration/event_settings.h"

#include "engine/core/fields.h"

// The keys' spelling is part of the format, capitals included: the RemoteActions types have
// "enabled" where most others have "Enabled", and "FeatureToogle" is written just so. Correcting a
// string here would stop existing JSON from matching it. Tables of nested types come before those
// of the types that contain them, as with WheelConfiguration and LiveopsSDKConfiguration.
FIELDS(configuration::BlitzConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::BossModeConfiguration, {"Enabled", &R::Enabled},
       {"MainMenuPlayButtonEnabled", &R::MainMenuPlayButtonEnabled}, {"Group", &R::Group})
FIELDS(configuration::SuperBullseyeConfiguration,
       {"UseLegacyBullseyeBagOpening", &R::UseLegacyBullseyeBagOpening},
       {"EnableLeagueRewardsMultiplier", &R::EnableLeagueRewardsMultiplier})
FIELDS(configuration::FootballConfiguration, {"EnableFootballTutorialVideo", &R::EnableFootballTutorialVideo})
FIELDS(configuration::FreeKickConfiguration, {"Enabled", &R::Enabled},
       {"MainMenuPlayButtonEnabled", &R::MainMenuPlayButtonEnabled},
       {"TicketUpsellEnabled", &R::TicketUpsellEnabled})
FIELDS(configuration::GachaRouletteNoveltyConfiguration,
       {"TierOnePromotionPercentage", &R::TierOnePromotionPercentage},
       {"TierOneNearMissPercentage", &R::TierOneNearMissPercentage},
       {"TierTwoPromotionPercentage", &R::TierTwoPromotionPercentage},
       {"TierTwoNearMissPercentage", &R::TierTwoNearMissPercentage},
       {"TierThreePromotionPercentage", &R::TierThreePromotionPercentage},
       {"TierThreeNearMissPercentage", &R::TierThreeNearMissPercentage},
       {"FirstRowSpinDelay", &R::FirstRowSpinDelay}, {"SubsequentSpinDelay", &R::SubsequentSpinDelay},
       {"BaseSpinDuration", &R::BaseSpinDuration},
       {"AlternativeSubsequentSpinDuration", &R::AlternativeSubsequentSpinDuration},
       {"SubsequentExtraSpinDuration", &R::SubsequentExtraSpinDuration},
       {"PromotionAnimationDelay", &R::PromotionAnimationDelay},
       {"PromotionAnimationDuration", &R::PromotionAnimationDuration},
       {"FixedPromotionRotationAnimationDuration", &R::FixedPromotionRotationAnimationDuration},
       {"TierOneEndAnimationDelay", &R::TierOneEndAnimationDelay},
       {"TierTwoEndAnimationDelay", &R::TierTwoEndAnimationDelay},
       {"TierThreeEndAnimationDelay", &R::TierThreeEndAnimationDelay},
       {"AlternativeSubsequentSpinSpeedUp", &R::AlternativeSubsequentSpinSpeedUp},
       {"MultiPullSpinSpeedMultiplier", &R::MultiPullSpinSpeedMultiplier},
       {"SinglePullSpinSpeedMultiplier", &R::SinglePullSpinSpeedMultiplier},
       {"JackpotSpinSpeedMultiplier", &R::JackpotSpinSpeedMultiplier},
       {"AlternativeSpinEndPrizePresentationDelay", &R::AlternativeSpinEndPrizePresentationDelay},
       {"AlternativeJackpotSpinEndPrizePresentationDelay",
        &R::AlternativeJackpotSpinEndPrizePresentationDelay},
       {"DoorOpenAnimationDuration", &R::DoorOpenAnimationDuration})
FIELDS(configuration::GachaConfiguration, {"Enabled", &R::Enabled}, {"WidgetEnabled", &R::WidgetEnabled},
       {"GachaFaqSectionId", &R::GachaFaqSectionId},
       {"GachaDisableBuyTicketsSeconds", &R::GachaDisableBuyTicketsSeconds},
       {"NoveltyConfiguration", &R::NoveltyConfiguration}, {"MultiPullEnabled", &R::MultiPullEnabled},
       {"TourIdToUnlock", &R::TourIdToUnlock}, {"BuyTicketPopupEnabled", &R::BuyTicketPopupEnabled})
FIELDS(configuration::PopABarrelConfiguration, {"PopABarrelEnabled", &R::PopABarrelEnabled},
       {"StringsEnabled", &R::StringsEnabled}, {"EnergyDrinkEnabled", &R::EnergyDrinkEnabled},
       {"PendingAutomaticWalkBehaviourEnabled", &R::PendingAutomaticWalkBehaviourEnabled},
       {"LegacyCollisionDetection", &R::LegacyCollisionDetection},
       {"EarlyMissedTimeoutMultiplier", &R::EarlyMissedTimeoutMultiplier},
       {"RejoinBallLaunchSampleRate", &R::RejoinBallLaunchSampleRate},
       {"TicketUpsellEnabled", &R::TicketUpsellEnabled}, {"GoldenClockEnabled", &R::GoldenClockEnabled},
       {"InfoPopupVideoEnabled", &R::InfoPopupVideoEnabled})
FIELDS(configuration::CommunityEventCounter, {"IsGlobal", &R::IsGlobal}, {"JourneyID", &R::JourneyID},
       {"EventName", &R::EventName})
FIELDS(configuration::CommunityEventsConfiguration, {"Enabled", &R::Enabled}, {"Counters", &R::Counters})
FIELDS(configuration::TowerOfFortuneConfiguration, {"Enabled", &R::Enabled},
       {"DisableLoseRewardsOnQuit", &R::DisableLoseRewardsOnQuit}, {"ContinueWithAds", &R::ContinueWithAds},
       {"MinimumTourId", &R::MinimumTourId}, {"MaximumNumberOfRetries", &R::MaximumNumberOfRetries},
       {"AnimationSpeed", &R::AnimationSpeed}, {"EntryWithAds", &R::EntryWithAds})
FIELDS(configuration::TicketsRefactorConfiguration, {"Enabled", &R::Enabled},
       {"TokensEnable", &R::TokensEnable})
FIELDS(configuration::MainMenuPlayButtonConfiguration, {"EventTypePriorityOrder", &R::EventTypePriorityOrder})
FIELDS(configuration::WheelConfiguration, {"Enabled", &R::Enabled}, {"APIToken", &R::APIToken},
       {"MinSwipeUnits", &R::MinSwipeUnits}, {"MinSwipeAngle", &R::MinSwipeAngle})
FIELDS(configuration::LiveopsSDKConfiguration, {"RudaraGameID", &R::RudaraGameID},
       {"SDKEnabled", &R::SDKEnabled}, {"InitializationTimeout", &R::InitializationTimeout},
       {"WheelConfiguration", &R::WheelConfiguration})
FIELDS(configuration::LiveopsToolsConfiguration, {"LiveopsGameId", &R::LiveopsGameId}, {"ApiURL", &R::ApiURL},
       {"LogsEnabled", &R::LogsEnabled}, {"PauseOnApplicationPause", &R::PauseOnApplicationPause})
FIELDS(configuration::FeatureFlag, {"Name", &R::Name}, {"Enable", &R::Enable})
FIELDS(configuration::FeatureFlags, {"Flags", &R::Flags})
FIELDS(configuration::PlayerJourneyConfiguration, {"Url", &R::Url}, {"PollingCooldown", &R::PollingCooldown},
       {"AutomaticStartPollingAfter", &R::AutomaticStartPollingAfter}, {"Enable", &R::Enable},
       {"ApiToken", &R::ApiToken}, {"RetryCount", &R::RetryCount},
       {"PopupRetryTimeout", &R::PopupRetryTimeout}, {"GameId", &R::GameId},
       {"DaysCacheActions", &R::DaysCacheActions}, {"FeatureToogle", &R::FeatureToogle},
       {"AnalyticsEventsEnabled", &R::AnalyticsEventsEnabled})
FIELDS(configuration::RemoteActionsRule, {"enabled", &R::enabled})
FIELDS(configuration::RemoteActionsAnalyticsSettings, {"enableDebug", &R::enableDebug},
       {"sendCounterInfo", &R::sendCounterInfo}, {"useSessionCount", &R::useSessionCount},
       {"sendPopupActionEvents", &R::sendPopupActionEvents},
       {"sendSaveCountersEvents", &R::sendSaveCountersEvents})
FIELDS(configuration::RemoteActionsConfiguration, {"url", &R::url},
       {"audienceFeatureEnabled", &R::audienceFeatureEnabled}, {"enabled", &R::enabled},
       {"apiToken", &R::apiToken}, {"counterStoreTTLMs", &R::counterStoreTTLMs}, {"rules", &R::rules},
       {"analyticsSettings", &R::analyticsSettings}, {"enablePollingOfGetRules", &R::enablePollingOfGetRules},
       {"timeToPollGetRulesInSeconds", &R::timeToPollGetRulesInSeconds})
FIELDS(configuration::TournamentConfiguration, {"ConditionsUrl", &R::ConditionsUrl})
FIELDS(configuration::TournamentGroupConfiguration,
       {"TryAgainAfterMatchEnabled", &R::TryAgainAfterMatchEnabled},
       {"ValuesByMatchSlotEnabled", &R::ValuesByMatchSlotEnabled})
FIELDS(configuration::CharacterLevelLeagueRecommendation, {"Enabled", &R::Enabled},
       {"MaxLevelByLeague", &R::MaxLevelByLeague})
FIELDS(configuration::TournamentLeagueRecommendationConfiguration,
       {"TournamentLeagueRecommendation", &R::TournamentLeagueRecommendation})

namespace configuration {

// Searches from the back, so a later entry overrides an earlier one of the same name. With the
// flags a=true, b=true, a=false, the answer is false for a, true for b and false for an unlisted
// c.
bool FeatureFlags::IsEnabled(std::string_view name) const {
  // Names are compared exactly, with case. The result is a reverse iterator, so it has to be
  // checked against rend() and not end().
  const auto flag = std::ranges::find(Flags.rbegin(), Flags.rend(), name, &FeatureFlag::Name);
  // The check for the end must come first, as there is no flag to read when nothing was found.
  return flag != Flags.rend() && flag->Enable;
}

// The map works as a list of exceptions. With "7" set to false and "8" to true, rule 7 is off,
// rule 8 is on, and so is rule 9, which isn't listed. The configuration's own enabled switch isn't
// looked at, so this can return true while remote actions as a whole are off.
bool RemoteActionsConfiguration::IsRuleEnabled(int32_t ruleId) const {
  // The keys are text, so the number is turned into plain decimal digits first: 7 finds "7" but
  // not "07".
  const auto rule = rules.find(std::to_string(ruleId));
  // Being absent settles the answer before the entry is read, which also keeps the end iterator
  // from being dereferenced.
  return rule == rules.end() || rule->second.enabled;
}

// Picks the league with the lowest limit that still admits the level, in one pass that also
// remembers the highest limit as a fallback. With the default map, level 10 passes over rookie (6)
// and junior (9), takes challenger (11) and keeps it, as master's 15 is not lower. Level 20 fits
// nowhere and gets master. The map's order matters only between equal limits.
std::string CharacterLevelLeagueRecommendation::GetLeagueTypeForLevel(int32_t maxCharacterLevel) const {
  // Both point at entries of the map itself, which stays unchanged during the loop. Null means
  // that no entry has qualified so far.
  const std::pair<std::string, int32_t>*fitting = nullptr, *highest = nullptr;
  for (const auto& league : MaxLevelByLeague) {
    // A limit includes its own level, so level 9 is still junior. The strict comparison between
    // limits lets the first of two equal ones win.
    if (league.second >= maxCharacterLevel && (!fitting || league.second < fitting->second))
      fitting = &league;
    // Here the last of two equal limits wins, the other way round from above. With a=10 and b=10,
    // level 10 gives a, but level 11 gives b.
    if (!highest || league.second >= highest->second) highest = &league;
  }
  // highest is null only if the map is empty, and only then is the result an empty string. The
  // name is returned as a copy, so it outlives later changes to the map.
  return fitting ? fitting->first : highest ? highest->first : "";
}

}  // namespace configuration
