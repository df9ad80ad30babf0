#pragma once

#include "engine/core/completion.h"
#include "engine/core/enumeration.h"
#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// What may pop up when the player comes home. Operators order them by these names, and reports name them so.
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

// One of them.
struct MainHubPopup {
  MainHubTrigger Trigger;
  // It shows characters, so it isn't tried before the downloaded ones are there; the second kind is while the player
  // has yet to finish his first match.
  enum class Characters : uint8_t { NotNeeded, Needed, NeededAfterOnboarding } NeedsCharacters;
  bool (*IsDue)(const HubContext& hub) = nullptr;  // null: there is no such screen yet
  // Marks as seen whatever mustn't come again, presents the popup over the hub, and finishes when that has closed.
  // The next one waits for it, but not for one that dropped its completion.
  void (*Show)(const HubContext& hub, core::Completion finished) = nullptr;
  // As if he had seen it: who comes back after a long time isn't told all that he has missed. Null: it waits.
  void (*MarkSeen)(const HubContext& hub) = nullptr;
};

std::span<const MainHubPopup> MainHubPopups();

// Whether what a popup looks like is there. If not, it is asked for, and the popup comes the next time.
bool IsBundleReady(const HubContext& hub, const std::string& bundle);
// The same for popups that load it themselves: it is enough that an earlier start has fetched it.
bool IsBundleFetched(const HubContext& hub, const std::string& bundle);

// For popups that are tasks: they have closed once the task has ended, however it did.
template <core::Task<> (*Popup)(const HubContext& hub)>
void Show(const HubContext& hub, core::Completion finished) {
  const core::Task<> shown = Popup(hub);
  shown.Forget();
  shown.Then([finished = std::move(finished)] { finished.Finish(); });
}

}  // namespace ui
