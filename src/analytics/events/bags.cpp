#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::OpenFreeBag(const OpenedBag&) {}

void RudaraAnalytics::OpenVictoryBag(const OpenedBag&) {}

void RudaraAnalytics::OpenBag(const OpenedBag&, std::string_view, int64_t, int64_t, bool) {}

void RudaraAnalytics::IncrementVictoryBag(int32_t tour, int32_t remainingVictories) {
  Log("IncrementVictoryBag", [&](const PlayerFacts& player) {
    return json::Object({{"MatchId", Remembered("matchId")},
                         {"MatchCount", player.TotalMatches},
                         {"Tour", tour},
                         {"RemainingNecessaryVictories", remainingVictories},
                         {"HighestUnlockedTour", player.HighestTour}});
  });
}

void RudaraAnalytics::BuyOpenBagNow(const BagToOpenNow&) {}

void RudaraAnalytics::CancelBuyOpenBagNow(const BagToOpenNow&, std::string_view) {}

void RudaraAnalytics::NewBag(std::string_view bagType, std::string_view tour) {
  Log("NewBag", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType},
                         {"Tour", tour},
                         {"HighestUnlockedTour", player.HighestTour},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId}});
  });
}

void RudaraAnalytics::StartOpeningBag(std::string_view bagType, std::string_view tour) {
  Log("StartOpeningBag", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType},
                         {"Tour", tour},
                         {"HighestUnlockedTour", player.HighestTour},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId}});
  });
}

void RudaraAnalytics::AddBagToQueue(std::string_view bagType, std::string_view tour) {
  Log("AddBagToQueue", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType}, {"Tour", tour}, {"HighestUnlockedTour", player.HighestTour}});
  });
}

void RudaraAnalytics::BagSpeedUp(std::string_view bagType, std::string_view tour, int64_t secondsRemaining,
                                 int32_t speedUpMinutes, int32_t chestVideosRemaining,
                                 int32_t dailyVideosRemaining) {
  Log("BagSpeedUp", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType},
                         {"Tour", tour},
                         {"SecondsRemainingBeforeSpeedUp", secondsRemaining},
                         {"SpeedUpMinutes", speedUpMinutes},
                         {"ChestVideosRemaning", chestVideosRemaining},
                         {"DailyVideosRemaining", dailyVideosRemaining},
                         {"PlayerId", player.PublicId},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId}});
  });
}

void RudaraAnalytics::BagSpeedUpNoVideo(std::string_view bagType, std::string_view tour,
                                        int64_t secondsRemaining) {
  Log("BagSpeedUpNoVideo", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType},
                         {"Tour", tour},
                         {"SecondsRemaining", secondsRemaining},
                         {"PlayerId", player.PublicId},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId}});
  });
}

void RudaraAnalytics::ShowSpeedUpButton(std::string_view placement) {
  Log("ShowSpeedUpButton", [&](const PlayerFacts& player) {
    return json::Object({{"Placement", placement}, {"PlayerId", player.PublicId}});
  });
}

void RudaraAnalytics::BagSlotsAreFull() { Log("BagSlotsFull"); }

void RudaraAnalytics::IncrementOpenedMatchBagCount(bool) {}

void RudaraAnalytics::OpenPendingBag(const metagame::MetagameBagPrize&, std::string_view) {}

void RudaraAnalytics::OpenPendingBag(const std::vector<std::shared_ptr<metagame::Reward>>&,
                                     std::string_view) {}

void RudaraAnalytics::UpgradeCard(std::string_view, int32_t, int32_t) {}

void RudaraAnalytics::CancelUpgradeCard(std::string_view, int32_t, int32_t, std::string_view) {}

void RudaraAnalytics::SendCardVar(std::string_view, int32_t, std::string_view) {}

void RudaraAnalytics::ConsumedItem(std::string_view, std::string_view) {}

void RudaraAnalytics::ConsumeBooster(std::string_view, std::string_view) {}

void RudaraAnalytics::ReceivedRewards(const metagame::PackReward&, std::string_view) {}

void RudaraAnalytics::UnlockedItemEvent(std::string_view) {}

void RudaraAnalytics::AllPlayerCards() {}

void RudaraAnalytics::UserInventory() {}

}  // namespace analytics
