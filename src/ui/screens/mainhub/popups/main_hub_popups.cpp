/*
 * Holds the hub's popups in one constant table and tells whether the asset bundle that a popup
 * needs can be used. A row ties a trigger to its need for characters, the rule that says when it
 * is due, the function that shows it and, for some, one that marks it as seen without showing it.
 * MainHubPresentRequestPool keeps a span over the table, finds rows by trigger and asks the rule
 * before it shows or marks anything. The order of the rows doesn't decide which popup comes first:
 * that follows from the queue of triggers handed to the pool.
 */
#include "assets/bundles/asset_bundle_library.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "ui/screens/mainhub/popups/booster_popups.h"
#include "ui/screens/mainhub/popups/champion_popups.h"
#include "ui/screens/mainhub/popups/club_contest_popups.h"
#include "ui/screens/mainhub/popups/club_popups.h"
#include "ui/screens/mainhub/popups/event_popups.h"
#include "ui/screens/mainhub/popups/grand_tour_popups.h"
#include "ui/screens/mainhub/popups/league_popups.h"
#include "ui/screens/mainhub/popups/main_hub_popup.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/mainhub/popups/notice_popups.h"
#include "ui/screens/mainhub/popups/offer_popups.h"
#include "ui/screens/mainhub/popups/piggy_bank_popups.h"
#include "ui/screens/mainhub/popups/reward_popups.h"
#include "ui/screens/mainhub/popups/season_popups.h"
#include "ui/screens/mainhub/popups/tournament_popups.h"
#include "ui/screens/mainhub/popups/tower_popups.h"
#include "ui/screens/mainhub/popups/trade_popups.h"
#include "ui/screens/mainhub/trophy_road_home.h"

namespace ui {

// Asking has a side effect: for a known bundle that isn't loaded, the call starts the load and
// answers false. A rule that uses this check may therefore say no on one return home and yes on a
// later one, with nothing else changed. An empty name means that the popup needs no bundle, so it
// counts as ready.
bool IsBundleReady(const HubContext& hub, const std::string& bundle) {
  assets::IAssetBundleLibrary& library = *hub.Services->AssetBundleLibrary;
  if (bundle.empty()) return true;
  // Checked before anything is requested: a name without a definition gives false and starts no
  // load, so the popup stays away for as long as the definition is missing.
  if (!library.HasBundleDefinition(bundle)) return false;
  if (!library.WillNeedLoad(bundle).NeedsLoad) return true;
  // Nobody waits for this load. Its success shows only when a later call finds that NeedsLoad has
  // become false.
  library.LoadAssetBundle(bundle, assets::BundleLoadIntent::ByDemand).Forget();
  return false;
}

// A bundle that is already on the device passes here without being loaded. Only if a download is
// still needed does the check go on to IsBundleReady, which then starts the load. An empty name
// gets no special treatment first, unlike in IsBundleReady: it must have a definition like any
// other.
bool IsBundleFetched(const HubContext& hub, const std::string& bundle) {
  assets::IAssetBundleLibrary& library = *hub.Services->AssetBundleLibrary;
  return library.HasBundleDefinition(bundle) &&
         (!library.WillNeedDownload(bundle) || IsBundleReady(hub, bundle));
}

std::span<const MainHubPopup> MainHubPopups() {
  using enum MainHubTrigger;
  using enum MainHubPopup::Characters;
  // The values follow the order of MainHubPopup's fields: trigger, characters, IsDue, Show,
  // MarkSeen. A row with four values leaves MarkSeen null, as WheelFreeSpinPopup does, so a
  // returning player still gets that popup later. Show<...> wraps a function that returns a task;
  // functions such as ShowPendingOrders take the completion themselves and stand in the table
  // directly. Lookups stop at the first row with a trigger, so a second row for the same one would
  // not be found. The lambdas must stay without captures, or they no longer convert to function
  // pointers.
  static constexpr MainHubPopup popups[] = {
      {AfterSkipTutorialChangePlayerNamePopup, NotNeeded, IsNameMissing, Show<AskForName>},
      {PendingOrders, Needed, IsAnyOrderPending, ShowPendingOrders},
      {InterruptedBagOpening, NeededAfterOnboarding, IsAnyBagInterrupted, Show<ShowInterruptedBags>},
      {IntrusiveOffers, Needed, IsIntrusiveOfferDue, ShowIntrusiveOffer,
       [](const HubContext& hub) { hub.Services->Caches->PlayerShopCache->SeenAllIntrusiveOfferPopups(); }},
      {Offers, Needed, IsAutomaticOfferDue, ShowAutomaticOffer,
       [](const HubContext& hub) { hub.Services->Caches->PlayerShopCache->SeenAllAutomaticOfferPopups(); }},
      {PiggyBank, Needed, IsPiggyBankDue, ShowFullPiggyBank,
       [](const HubContext& hub) { hub.Services->Caches->PiggyBankCache->SeenOfferPopup(); }},
      {DoubleLossOffers, Needed, IsDoubleLossOfferDue, ShowDoubleLossOffer},
      {PendingChests, NeededAfterOnboarding, IsAnyBagPending, Show<ShowPendingBags>},
      {PendingBullseyeChests, Needed, IsBullseyeRewardPending, Show<ShowBullseyeReward>},
      {Rating, NotNeeded, IsRatingRequested, Show<AskForRating>},
      {TournamentEvent, Needed, IsTournamentEventDue, Show<ShowTournamentEvent>, MarkTournamentEventSeen},
      {LeagueChange, NotNeeded, IsLeagueChangeDue, Show<ShowLeagueChange>},
      {LeagueRankUp, Needed, IsLeagueRankUpDue, Show<ShowLeagueRankUp>},
      {TournamentTransition, Needed, IsTournamentTransitionDue, Show<ShowTournamentEnd>,
       MarkTournamentTransitionSeen},
      {BullseyeIntro, Needed, IsBullseyeIntroDue, Show<ShowBullseyeIntro>, MarkBullseyeIntroSeen},
      {SeasonStart, NotNeeded, IsSeasonStartDue, Show<ShowSeasonStart>, MarkSeasonStartSeen},
      {SeasonEnd, Needed, IsSeasonEndDue, Show<ShowSeasonEnd>},
      {PreviousSeasonRewards, Needed, ArePreviousSeasonRewardsDue, Show<ShowPreviousSeasonRewards>},
      {ChampionBadge, Needed, IsChampionBadgeDue, ShowChampionBadge},
      {MaxedCardTradeAvailable, Needed, IsCardTradeDue, Show<ShowCardTrade>},
      {ClubsUnlocked, NotNeeded, AreClubsNew, Show<ShowClubsUnlocked>, MarkClubsSeen},
      {ClubsApplicationApproved, NotNeeded, IsClubApplicationApproved, Show<ShowClubApplicationApproved>,
       [](const HubContext& hub) {
         // Runs only when popups are marked without being shown. After a normal showing, marking
         // is up to ShowClubApplicationApproved, as MainHubPopup::Show demands.
         hub.Services->Caches->ClubCache->SetHasSeenApplicationApprovedPopup(true);
       }},
      {ClubLeagueChange, NotNeeded, IsClubLeagueChangeDue, Show<ShowClubLeagueChange>},
      {BankruptOnLastMatch, Needed, IsPassForBankruptDue, Show<OfferPassToBankrupt>},
      {DailyQuestCompleted, Needed, IsPassForQuestDue, Show<OfferPassForQuest>},
      {ClubSlamCycleChange, NotNeeded, IsClubSlamChangeDue, Show<ShowClubSlamChange>},
      {ClubCompetitionAnnouncement, NotNeeded, IsClubContestNew, Show<AnnounceClubContest>,
       MarkClubContestSeen},
      {ClubSlamTopClubPopup, NotNeeded, IsSlamsTopClubDue, Show<ShowSlamsTopClub>},
      {FreeGameDay, Needed, IsFreeGameDay, Show<ShowFreeGameDay>},
      {ClubEventAnnouncement, NotNeeded, IsClubEventNew, Show<AnnounceClubEvent>, MarkClubEventSeen},
      {TowerOfFortunePendingRewards, Needed, IsTowerRewardPending, Show<ShowTowerRewards>},
      {TowerOfFortuneFinalLevelReached, Needed, IsTowerFinalLevelReached, Show<ShowTowerFinalLevel>},
      {CustomPopup, NotNeeded, IsCustomPopupDue, Show<ShowCustomPopup>},
      {CoinsPiggyBank, Needed, IsCoinsPiggyBankDue, ShowCoinsPiggyBank},
      {TowerOfFortuneUnlockedPopup, Needed, IsTowerNew, Show<ShowTowerUnlocked>, MarkTowerSeen},
      {FeaturedStringPopup, Needed, IsFeaturedStringDue, Show<ShowFeaturedString>, MarkFeaturedStringSeen},
      {GameUpdateAvailable, NotNeeded, IsGameUpdateAvailable, Show<ShowGameUpdate>},
      {PromotionalVideo, NotNeeded, IsPromotionalVideoDue, Show<ShowPromotionalVideo>},
      {BoosterUnlocked, NotNeeded, IsBoosterUnlocked, Show<ShowBoosterUnlocked>, MarkBoosterSeen},
      {GrandTourUnlocked, NotNeeded, IsGrandTourNew, Show<ShowGrandTourUnlocked>, MarkGrandTourSeen},
      {WheelFreeSpinPopup, Needed, IsWheelDue, Show<ShowWheels>},
      {TrophyRoad, Needed, IsTrophyRoadDue, Show<OpenTrophyRoad>, MarkTrophyRoadSeen},
      {GrandTourSeasonEndPopup, Needed, IsGrandTourSeasonOver, Show<ShowGrandTourSeasonEnd>,
       MarkGrandTourSeasonSeen},
      {StringTradeAvailable, Needed, IsStringTradeDue, Show<ShowStringTrade>, MarkStringTradeSeen},
      {RollingOffer, Needed, IsRollingOfferDue, ShowRollingOffer, MarkRollingOfferSeen},
      {TrophiesPerCharacterPopup, Needed, IsTrophiesPerCharacterDue, Show<ShowTrophiesPerCharacter>},
      {CharacterUnlockedOffer, Needed, IsCharacterUnlockedOfferDue, ShowCharacterUnlockedOffer,
       MarkCharacterUnlockedOfferSeen},
      {StarChampionNewCyclePopup, Needed, IsStarChampionNewCycleDue, Show<ShowStarChampionNewCycle>,
       MarkStarChampionNewCycleSeen},
      {ReengagementWelcomeBackCharacterPopup, NotNeeded, IsWelcomeBackDue, Show<ShowWelcomeBack>},
      {SignatureMoveAutoUpgrade, Needed, IsSignatureMoveUpgradeDue, Show<UpgradeSignatureMoves>},
      {BossModePendingReward, Needed, IsBossModeRewardPending, Show<ShowBossModeReward>},
      {WildcardCapNudge, Needed, IsWildcardCapNudgeDue, Show<ShowWildcardCapNudge>},
      {ClubInvitation, Needed, IsClubInvitationDue, Show<ShowClubInvitation>,
       [](const HubContext& hub) { hub.Popups->Requested.ClubInvitationPresented = true; }},
      {BlackFridayPopup, NotNeeded, IsSaleDue, Show<ShowSale>},
  };
  // The span takes its length from the array, so a new row is counted by itself. It owns nothing:
  // the table has to stay static, or callers would keep a span over memory that is gone.
  return popups;
}

}  // namespace ui
