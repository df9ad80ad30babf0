#pragma once

#include "engine/core/completion.h"
#include "engine/core/enumeration.h"
#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// The popups that may greet a player who comes home. Operators' lists and reports use these names.
ENUM(MainHubTrigger, int32_t, AfterSkipTutorialChangePlayerNamePopup, PendingOrders, InterruptedBagOpening,
     IntrusiveOffers, Offers, PiggyBank, DoubleLossOffers, PendingChests, PendingBullseyeChests, Rating,
     TournamentEvent, LeagueChange, LeagueRankUp, TournamentTransition, BullseyeIntro, SeasonStart, SeasonEnd,
     PreviousSeasonRewards, ChampionBadge, MaxedCardTradeAvailable, ClubsUnlocked, ClubsApplicationApproved,
     ClubLeagueChange, BankruptOnLastMatch, DailyQuestCompleted, ClubSlamCycleChange,
     ClubCompetitionAnnouncement, ClubSlamTopClubPopup, FreeGameDay, ClubEventAnnouncement,
     TowerOfFortunePendingRewards, TowerOfFortuneFinalLevelReached, CustomPopup, CoinsPiggyBank,
     TowerOfFortuneUnlockedPopup, FeaturedStringPopup, GameUpdateAvailable, PromotionalVideo, BoosterUnlocked,
     GrandTourUnlocked, WheelFreeSpinPopup, TrophyRoad, GrandTourSeasonEndPopup, StringTradeAvailable,
     RollingOffer, TrophiesPerCharacterPopup, CharacterUnlockedOffer, StarChampionNewCyclePopup,
     ReengagementWelcomeBackCharacterPopup, SignatureMoveAutoUpgrade, BossModePendingReward, WildcardCapNudge,
     ClubInvitation, BlackFridayPopup)

// The rules of one popup.
struct MainHubPopup {
  MainHubTrigger Trigger;
  // Popups that show characters must wait until all of them are downloaded. NeededAfterOnboarding: only once
  // the player has finished a first match.
  enum class Characters : uint8_t { NotNeeded, Needed, NeededAfterOnboarding } NeedsCharacters;
  bool (*IsDue)(const HubContext& hub) = nullptr;  // null: never shown
  // Marks as seen what mustn't come again, presents the popup over the hub, and finishes `finished` when that
  // has closed. The next popup waits for this. If nothing is shown, `finished` is simply dropped.
  void (*Show)(const HubContext& hub, core::Completion finished) = nullptr;
  // Marks the popup as seen without showing it: players who return after a long time aren't told all that
  // they have missed. If null, they see the popup later.
  void (*MarkSeen)(const HubContext& hub) = nullptr;
};

std::span<const MainHubPopup> MainHubPopups();

// True if a popup's assets are loaded. If not, they are requested, and the popup comes the next time.
bool IsBundleReady(const HubContext& hub, const std::string& bundle);
// Like IsBundleReady, for popups that load the bundle themselves: it need only have been downloaded.
bool IsBundleFetched(const HubContext& hub, const std::string& bundle);

// For popups that are tasks: they count as closed once the task has ended, even if it has failed.
template <core::Task<> (*Popup)(const HubContext& hub)>
void Show(const HubContext& hub, core::Completion finished) {
  const core::Task<> shown = Popup(hub);
  shown.Forget();
  shown.Then([finished = std::move(finished)] { finished.Finish(); });
}

}  // namespace ui
