#include "ui/screens/mainhub/popups/priority_trigger.h"

#include "configuration/shop_settings.h"

namespace ui {

namespace {

using Names = std::vector<std::string>;
using enum MainHubTrigger;

// These lists apply only if operators have none of their own. content/metagame/remote_config.json does have
// some ("MainHubPresenterConfiguration"): change the order there.
constexpr MainHubTrigger kColdStart[] = {
    TrophyRoad,
    GrandTourUnlocked,
    AfterSkipTutorialChangePlayerNamePopup,
    SignatureMoveAutoUpgrade,
    PendingOrders,
    InterruptedBagOpening,
    PendingChests,
    GameUpdateAvailable,
    WheelFreeSpinPopup,
    ClubSlamCycleChange,
    TowerOfFortuneFinalLevelReached,
    FeaturedStringPopup,
    ClubCompetitionAnnouncement,
    ClubEventAnnouncement,
    ClubSlamTopClubPopup,
    LeagueChange,
    ChampionBadge,
    PendingChests,
    PendingBullseyeChests,
    BossModePendingReward,
    TowerOfFortunePendingRewards,
    WildcardCapNudge,
    BoosterUnlocked,
    TowerOfFortuneUnlockedPopup,
    TournamentTransition,
    PreviousSeasonRewards,
    Rating,
    SeasonStart,
    SeasonEnd,
    BankruptOnLastMatch,
    DailyQuestCompleted,
    DoubleLossOffers,
    RollingOffer,
    PiggyBank,
    ClubsUnlocked,
    Offers,
    BlackFridayPopup,
    BullseyeIntro,
    TournamentEvent,
    LeagueRankUp,
    FreeGameDay,
    ClubsApplicationApproved,
    ClubInvitation,
    MaxedCardTradeAvailable,
    StringTradeAvailable,
    ClubLeagueChange,
    CustomPopup,
};
constexpr MainHubTrigger kRestart[] = {
    TrophyRoad,
    GrandTourUnlocked,
    AfterSkipTutorialChangePlayerNamePopup,
    SignatureMoveAutoUpgrade,
    PendingOrders,
    InterruptedBagOpening,
    PendingChests,
    WheelFreeSpinPopup,
    BoosterUnlocked,
    ClubSlamCycleChange,
    TowerOfFortunePendingRewards,
    WildcardCapNudge,
    TowerOfFortuneFinalLevelReached,
    PendingBullseyeChests,
    FeaturedStringPopup,
    ClubCompetitionAnnouncement,
    ClubEventAnnouncement,
    ClubSlamTopClubPopup,
    ChampionBadge,
    LeagueChange,
    TournamentTransition,
    IntrusiveOffers,
    LeagueRankUp,
    DailyQuestCompleted,
    RollingOffer,
    PiggyBank,
    BlackFridayPopup,
    ClubsUnlocked,
    FreeGameDay,
    ClubsApplicationApproved,
    ClubInvitation,
    ClubLeagueChange,
    CustomPopup,
};
constexpr MainHubTrigger kTransition[] = {
    TrophyRoad,
    AfterSkipTutorialChangePlayerNamePopup,
    PendingOrders,
    SignatureMoveAutoUpgrade,
    InterruptedBagOpening,
    BoosterUnlocked,
    ClubSlamCycleChange,
    TowerOfFortunePendingRewards,
    WildcardCapNudge,
    TowerOfFortuneFinalLevelReached,
    PendingBullseyeChests,
    FeaturedStringPopup,
    ClubCompetitionAnnouncement,
    ClubEventAnnouncement,
    ClubSlamTopClubPopup,
    ChampionBadge,
    LeagueChange,
    TournamentTransition,
    RollingOffer,
    IntrusiveOffers,
    LeagueRankUp,
    DailyQuestCompleted,
    PiggyBank,
    ClubsUnlocked,
    FreeGameDay,
    ClubsApplicationApproved,
    ClubInvitation,
    ClubLeagueChange,
    CustomPopup,
};
constexpr MainHubTrigger kLegacyFirst[] = {
    PendingOrders,
    InterruptedBagOpening,
    GameUpdateAvailable,
    ClubSlamCycleChange,
    TowerOfFortuneFinalLevelReached,
    FeaturedStringPopup,
    ClubCompetitionAnnouncement,
    ClubEventAnnouncement,
    ClubSlamTopClubPopup,
    LeagueChange,
    ChampionBadge,
    PendingChests,
    PendingBullseyeChests,
    BossModePendingReward,
    TowerOfFortunePendingRewards,
    TowerOfFortuneUnlockedPopup,
    TournamentTransition,
    PreviousSeasonRewards,
    Rating,
    SeasonStart,
    SeasonEnd,
    BankruptOnLastMatch,
    DailyQuestCompleted,
    DoubleLossOffers,
    PiggyBank,
    ClubsUnlocked,
    Offers,
    BlackFridayPopup,
    BullseyeIntro,
    TournamentEvent,
    LeagueRankUp,
    FreeGameDay,
    ClubsApplicationApproved,
    ClubInvitation,
    MaxedCardTradeAvailable,
    StringTradeAvailable,
    ClubLeagueChange,
    CustomPopup,
};
constexpr MainHubTrigger kLegacyLater[] = {
    PendingOrders,
    InterruptedBagOpening,
    ClubSlamCycleChange,
    TowerOfFortunePendingRewards,
    TowerOfFortuneFinalLevelReached,
    PendingBullseyeChests,
    FeaturedStringPopup,
    ClubCompetitionAnnouncement,
    ClubEventAnnouncement,
    ClubSlamTopClubPopup,
    ChampionBadge,
    LeagueChange,
    TournamentTransition,
    IntrusiveOffers,
    LeagueRankUp,
    DailyQuestCompleted,
    PiggyBank,
    ClubsUnlocked,
    FreeGameDay,
    ClubsApplicationApproved,
    ClubInvitation,
    ClubLeagueChange,
    CustomPopup,
};

// Returns the operators' list if there is one, otherwise `usual`.
MainHubTriggers Choose(const Names& custom, std::span<const MainHubTrigger> usual) {
  if (!custom.empty()) return IPriorityTrigger::ConvertToMainHubTriggerList(custom);
  return {usual.begin(), usual.end()};
}
// Older documents have other names for these lists.
const Names& RestartList(const configuration::MainHubPresenterConfiguration& lists) {
  return lists.RestartPriorityTriggers.empty() ? lists.CustomPriorityTriggers : lists.RestartPriorityTriggers;
}
const Names& TransitionList(const configuration::MainHubPresenterConfiguration& lists) {
  return lists.TransitionPriorityTriggers.empty() ? lists.CustomPriorityTransitionTriggers
                                                  : lists.TransitionPriorityTriggers;
}

class PriorityTrigger final : public IPriorityTrigger {
 public:
  using IPriorityTrigger::IPriorityTrigger;
  MainHubTriggers GetPriorityTriggers(LifecycleState state) override {
    switch (state) {
      case LifecycleState::ColdStart: return Choose(_configuration->ColdStartPriorityTriggers, kColdStart);
      case LifecycleState::Restart: return Choose(RestartList(*_configuration), kRestart);
      case LifecycleState::RegainFocus: return Choose(_configuration->HomeFocusPriorityTriggers, kTransition);
      case LifecycleState::TabTransition: break;
    }
    return Choose(TransitionList(*_configuration), kTransition);
  }
};

// Returns one list the first time, and another one from then on.
class LegacyPriorityTrigger final : public IPriorityTrigger {
 public:
  using IPriorityTrigger::IPriorityTrigger;
  MainHubTriggers GetPriorityTriggers(LifecycleState) override {
    if (std::exchange(_loaded, true)) return Choose(TransitionList(*_configuration), kLegacyLater);
    return Choose(RestartList(*_configuration), kLegacyFirst);
  }

 private:
  bool _loaded = false;
};

}  // namespace

IPriorityTrigger::IPriorityTrigger(const configuration::MainHubPresenterConfiguration& configuration)
    : _configuration(std::make_shared<const configuration::MainHubPresenterConfiguration>(configuration)) {}

std::unique_ptr<IPriorityTrigger> IPriorityTrigger::Create(
    const configuration::MainHubPresenterConfiguration& configuration) {
  if (configuration.UseLegacyLogic) return std::make_unique<LegacyPriorityTrigger>(configuration);
  return std::make_unique<PriorityTrigger>(configuration);
}

MainHubTriggers IPriorityTrigger::GetPriorityTriggersMandatoryOnly(LifecycleState state) {
  const MainHubTriggers mandatory = ConvertToMainHubTriggerList(_configuration->MandatoryTriggers);
  MainHubTriggers all = GetPriorityTriggers(state);
  std::erase_if(
      all, [&](MainHubTrigger trigger) { return std::ranges::find(mandatory, trigger) == mandatory.end(); });
  return all;
}

MainHubTriggers IPriorityTrigger::ConvertToMainHubTriggerList(std::span<const std::string> names) {
  MainHubTriggers triggers;
  for (const std::string& name : names) {
    const auto named = core::ParseIgnoringCase<MainHubTrigger>(name);
    for (const core::EnumMember& member : core::Members<MainHubTrigger>())
      if (named == MainHubTrigger(member.value) || name == std::to_string(member.value))
        triggers.push_back(MainHubTrigger(member.value));
  }
  return triggers;
}

}  // namespace ui
