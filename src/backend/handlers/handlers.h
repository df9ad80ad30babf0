#pragma once

#include "backend/routes.h"
#include "backend/services.h"

namespace backend {

class Matchmaker;

void DeleteAccount(Services& services, Player& player);  // call it within Services::Change

// Each adds the routes of one subject, and has a file of its own.
void AddAcademyHandler(Routes& routes, Services& services);
void AddAccountHandler(Routes& routes, Services& services);
void AddAdsHandler(Routes& routes, Services& services);
void AddBagHandler(Routes& routes, Services& services);
void AddBossModeHandler(Routes& routes, Services& services);
void AddCheerHandler(Routes& routes, Services& services);
void AddClubContestHandler(Routes& routes, Services& services);
void AddClubHandler(Routes& routes, Services& services);
void AddClubSlamHandler(Routes& routes, Services& services);
void AddConnectorHandler(Routes& routes, Services& services);
void AddEventHandler(Routes& routes, Services& services);
void AddFriendHandler(Routes& routes, Services& services, Matchmaker& matchmaker);
void AddFriendMatchHandler(Routes& routes, Services& services, Matchmaker& matchmaker);
void AddGiftHandler(Routes& routes, Services& services);
void AddItemHandler(Routes& routes, Services& services);
void AddLocalMatchesHandler(Routes& routes, Services& services);
void AddMatchmakingHandler(Routes& routes, Services& services, Matchmaker& matchmaker);
void AddMetagameHandler(Routes& routes, Services& services);
void AddMinigameHandler(Routes& routes, Services& services, Matchmaker& matchmaker);
void AddPlayerHandler(Routes& routes, Services& services);
void AddRankingHandler(Routes& routes, Services& services, Matchmaker& matchmaker);
void AddSeasonHandler(Routes& routes, Services& services);
void AddSignatureMoveHandler(Routes& routes, Services& services);
void AddStoreHandler(Routes& routes, Services& services);
void AddTitleHandler(Routes& routes, Services& services);
void AddTradeHandler(Routes& routes, Services& services);
void AddTournamentHandler(Routes& routes, Services& services);
void AddTowerHandler(Routes& routes, Services& services);
void AddTrophyRoadHandler(Routes& routes, Services& services);
void AddTutorialHandler(Routes& routes, Services& services);
void AddWheelHandler(Routes& routes, Services& services);

// If the player has played matches before the end of their first lessons, finishes the other lessons and
// gives their rewards, as the game doesn't go on with them. Call this at each login.
void CompleteLessons(Player& player, Services& services);

inline void AddHandlers(Routes& routes, Services& services, Matchmaker& matchmaker) {
  AddAcademyHandler(routes, services);
  AddAccountHandler(routes, services);
  AddAdsHandler(routes, services);
  AddBagHandler(routes, services);
  AddBossModeHandler(routes, services);
  AddCheerHandler(routes, services);
  AddClubContestHandler(routes, services);
  AddClubHandler(routes, services);
  AddClubSlamHandler(routes, services);
  AddConnectorHandler(routes, services);
  AddEventHandler(routes, services);
  AddFriendHandler(routes, services, matchmaker);
  AddFriendMatchHandler(routes, services, matchmaker);
  AddGiftHandler(routes, services);
  AddItemHandler(routes, services);
  AddLocalMatchesHandler(routes, services);
  AddMatchmakingHandler(routes, services, matchmaker);
  AddMetagameHandler(routes, services);
  AddMinigameHandler(routes, services, matchmaker);
  AddPlayerHandler(routes, services);
  AddRankingHandler(routes, services, matchmaker);
  AddSeasonHandler(routes, services);
  AddSignatureMoveHandler(routes, services);
  AddStoreHandler(routes, services);
  AddTitleHandler(routes, services);
  AddTradeHandler(routes, services);
  AddTournamentHandler(routes, services);
  AddTowerHandler(routes, services);
  AddTrophyRoadHandler(routes, services);
  AddTutorialHandler(routes, services);
  AddWheelHandler(routes, services);
}

}  // namespace backend
