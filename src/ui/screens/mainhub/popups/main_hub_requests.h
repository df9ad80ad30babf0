#pragma once

#include "configuration/remote_configuration.h"
#include "metagame/model/items/metagame_item_info.h"
#include "metagame/model/leagues/league_info.h"
#include "metagame/player/metagame_sync_provider.h"

namespace ui {

enum class MainHubTab : int32_t;

// A tab, and perhaps one of its events.
struct HubPlace {
  MainHubTab Tab;
  configuration::MetagameEventType Event = configuration::MetagameEventType::Undefined;
};

// What matches and screens ask the home screen to show. The popups' rules read these requests, and reset
// those that have been shown. Requests last as long as the session, because a match may come before the hub.
struct MainHubRequests {
  struct LeagueRankUp {
    metagame::LeagueRanking Ranking;
    int32_t PreviousPosition = 0, NextPosition = 0;
  };
  bool Rating = false, DoubleLossOffer = false, BankruptOnLastMatch = false,
       BankruptOnLastMatchDisplayed = false, PremiumSubscriptionOnQuestCompletion = false;
  bool ClubInvitationPresented = false, RollingOfferPresented = false;  // one is enough for a session
  int64_t TicketsDay = 0;  // days since 1970 when the hub last asked for the day's new tickets; 0: not yet
  bool MissedNewsMarked = false;  // what a returning player missed counts as seen; later news doesn't
  std::set<metagame::ItemRarity> DeferredWildcardNudges;  // rarities whose postponed hint is already reported
  std::optional<MainHubRequests::LeagueRankUp> LeagueRankUp;  // shown on the next return home only
  std::optional<HubPlace> NextPlace;                          // where a match or replay leads back to
  // Saved games of the device's accounts, by login provider. The player will be asked which one to play.
  std::map<metagame::MetagameSyncProviderType, std::vector<metagame::PlayerRecoveryInfo>> AccountConflicts;
};

}  // namespace ui
