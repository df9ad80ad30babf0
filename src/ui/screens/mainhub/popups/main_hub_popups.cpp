#include "ui/screens/mainhub/popups/main_hub_popup.h"

#include "ui/screens/mainhub/popups/offer_popups.h"

namespace ui {

std::span<const MainHubPopup> MainHubPopups() {
  using enum MainHubTrigger;
  using enum MainHubPopup::Characters;
  static constexpr MainHubPopup popups[] = {
      {AfterSkipTutorialChangePlayerNamePopup, NotNeeded},
      {PendingOrders, Needed, IsAnyOrderPending, ShowPendingOrders},
      {InterruptedBagOpening, NeededAfterOnboarding},
      {IntrusiveOffers, Needed, IsIntrusiveOfferDue, ShowIntrusiveOffer},
      {Offers, Needed, IsAutomaticOfferDue, ShowAutomaticOffer},
      {PiggyBank, Needed},
      {DoubleLossOffers, Needed},
      {PendingChests, NeededAfterOnboarding},
      {PendingBullseyeChests, Needed},
      {Rating, NotNeeded},
      {TournamentEvent, Needed},
      {LeagueChange, NotNeeded},
      {LeagueRankUp, Needed},
      {TournamentTransition, Needed},
      {BullseyeIntro, Needed},
      {SeasonStart, NotNeeded},
      {SeasonEnd, Needed},
      {PreviousSeasonRewards, Needed},
      {ChampionBadge, Needed},
      {MaxedCardTradeAvailable, Needed},
      {ClubsUnlocked, NotNeeded},
      {ClubsApplicationApproved, NotNeeded},
      {ClubLeagueChange, NotNeeded},
      {BankruptOnLastMatch, Needed},
      {DailyQuestCompleted, Needed},
      {ClubSlamCycleChange, NotNeeded},
      {ClubCompetitionAnnouncement, NotNeeded},
      {ClubSlamTopClubPopup, NotNeeded},
      {FreeGameDay, Needed},
      {ClubEventAnnouncement, NotNeeded},
      {TowerOfFortunePendingRewards, Needed},
      {TowerOfFortuneFinalLevelReached, Needed},
      {CustomPopup, NotNeeded},
      {CoinsPiggyBank, Needed},
      {TowerOfFortuneUnlockedPopup, Needed},
      {FeaturedStringPopup, Needed},
      {GameUpdateAvailable, NotNeeded},
      {PromotionalVideo, NotNeeded},
      {BoosterUnlocked, NotNeeded},
      {GrandTourUnlocked, NotNeeded},
      {WheelFreeSpinPopup, Needed},
      {TrophyRoad, Needed},
      {GrandTourSeasonEndPopup, Needed},
      {StringTradeAvailable, Needed},
      {RollingOffer, Needed},
      {TrophiesPerCharacterPopup, Needed},
      {CharacterUnlockedOffer, Needed},
      {StarChampionNewCyclePopup, Needed},
      {ReengagementWelcomeBackCharacterPopup, NotNeeded},
      {SignatureMoveAutoUpgrade, Needed},
      {BossModePendingReward, Needed},
      {WildcardCapNudge, Needed},
      {ClubInvitation, Needed},
      {BlackFridayPopup, NotNeeded},
  };
  return popups;
}

}  // namespace ui
