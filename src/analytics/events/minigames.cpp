#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::TrainingCampEnter() {
  Log("EnteredTrainingCamp", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTour}, {"PlayerTrophies", player.Trophies}});
  });
}

void RudaraAnalytics::TrainingCampInterruptedOnExit(int64_t elapsedTime, int32_t totalPoints,
                                                    int32_t ballsWithPoints, int32_t ballsWithoutPoints) {
  Log("TrainingCampInterrupted", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTour},
                         {"PlayerTrophies", player.Trophies},
                         {"ElapsedTime", elapsedTime},
                         {"TotalPoints", totalPoints},
                         {"BallsWithPoints", ballsWithPoints},
                         {"BallsWithoutPoints", ballsWithoutPoints},
                         {"Reason", "PressedExit"}});
  });
}

void RudaraAnalytics::TrainingCampInterruptedOnApplicationPause() {
  Log("TrainingCampInterrupted", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTour},
                         {"PlayerTrophies", player.Trophies},
                         {"BallsWithPoints", _intMemory.Get("ballsWithPoints")},
                         {"BallsWithoutPoints", _intMemory.Get("ballsWithoutPoints")},
                         {"TotalPoints", _intMemory.Get("totalPoints")},
                         {"ElapsedTime", _intMemory.Get("elapsedTime")},
                         {"Reason", "ApplicationPause"}});
  });
}

void RudaraAnalytics::TrainingCampEnd(int64_t elapsedTime, int32_t totalPoints, int32_t ballsWithPoints,
                                      int32_t ballsWithoutPoints) {
  Log("TrainingCampEnd", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTour},
                         {"PlayerTrophies", player.Trophies},
                         {"ElapsedTime", elapsedTime},
                         {"TotalPoints", totalPoints},
                         {"BallsWithPoints", ballsWithPoints},
                         {"BallsWithoutPoints", ballsWithoutPoints}});
  });
}

void RudaraAnalytics::TrainingCampHitBall(const TrainingBall&) {}

void RudaraAnalytics::SendBuyFreeKickPassPopupShown(std::string_view instanceId, std::string_view sku) {
  Log("BuyFreeKickPassPopupShown", [&] {
    return json::Object({{"instanceId", instanceId}, {"sku", sku}, {"productName", "FreeKickPass"}});
  });
}

void RudaraAnalytics::SendBuyFreeKickPassPopupClosed(std::string_view instanceId, std::string_view sku) {
  Log("BuyFreeKickPassPopupClosed", [&] {
    return json::Object({{"instanceId", instanceId}, {"sku", sku}, {"productName", "FreeKickPass"}});
  });
}

void RudaraAnalytics::SendFreeKickTutorialFinished(bool, bool, const std::vector<std::string>&) {}

void RudaraAnalytics::PressedEnterPopABarrel() {}

void RudaraAnalytics::PressedStartPopABarrel() {}

void RudaraAnalytics::PopABarrelFinished(const metagame::MinigameFinishedMatch&, int32_t) {}

void RudaraAnalytics::PopABarrelMilestoneClaimed(const Rewards&) {}

void RudaraAnalytics::LuckyCanMachineEntered(const metagame::TowerOfFortuneCurrency&, int32_t) {}

void RudaraAnalytics::LuckyCanMachineLeveledUp() {}

void RudaraAnalytics::LuckyCanMachineCardClicked(const metagame::TowerOfFortuneReward&,
                                                 const std::vector<metagame::TowerOfFortuneReward>&, bool) {}

void RudaraAnalytics::LuckyCanMachineContinued(const metagame::TowerOfFortuneCurrency&, int32_t) {}

void RudaraAnalytics::LuckyCanMachineWon(int32_t, const Amounts&) {}

void RudaraAnalytics::LuckyCanMachineLost(int32_t, const Amounts&) {}

void RudaraAnalytics::LuckyCanMachinePopupSeen() {}

void RudaraAnalytics::LuckyCanMachineRetryLimitExceeded(std::string_view, std::string_view,
                                                        std::string_view) {}

void RudaraAnalytics::LuckyCanMachineEntryWithAds() {}

}  // namespace analytics
