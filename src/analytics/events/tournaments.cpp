#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::AccessedTournamentByMainView(EnumName eventType) {
  Log("PlayEventButtonClicked", [&] { return json::Object({{"eventType", eventType}}); });
}

void RudaraAnalytics::AccessedTournamentByEventsView(EnumName eventType) {
  Log("EventBannerClicked", [&] { return json::Object({{"eventType", eventType}}); });
}

void RudaraAnalytics::ClickedTournamentRules(const metagame::Tournament&) {}

void RudaraAnalytics::ClickedTournamentDeck(const metagame::PlayerTournament&) {}

void RudaraAnalytics::ClickedTournamentReward(const metagame::Tournament&, int32_t, std::string_view) {}

void RudaraAnalytics::ClickedTournamentLeague(const metagame::Tournament&, const metagame::TournamentLeague&,
                                              bool) {}

void RudaraAnalytics::ClickedTournamentPrizes(const metagame::PlayerTournament&) {}

void RudaraAnalytics::ClickedTournamentRanking(const metagame::PlayerTournament&) {}

void RudaraAnalytics::ClickedTournamentPlayer(const metagame::PlayerTournament&,
                                              const metagame::TournamentPlayerEntry&) {}

void RudaraAnalytics::ClickedEnterTournament(const metagame::Tournament&, const metagame::TournamentLeague&) {
}

void RudaraAnalytics::CancelEnterTournament(const metagame::Tournament&, const metagame::TournamentLeague&,
                                            std::string_view) {}

void RudaraAnalytics::EnteredTournament(const metagame::Tournament&, const metagame::TournamentLeague&,
                                        int32_t, int32_t) {}

void RudaraAnalytics::TournamentEventPopupSeen(const metagame::Tournament&,
                                               const metagame::TournamentLeague&) {}

void RudaraAnalytics::TournamentEventPopupLetsGo(const metagame::Tournament&,
                                                 const metagame::TournamentLeague&) {}

void RudaraAnalytics::TournamentEventPopupClosed(const metagame::Tournament&,
                                                 const metagame::TournamentLeague&) {}

void RudaraAnalytics::CollectedTournamentRewards(const metagame::PlayerTournament&,
                                                 const metagame::TournamentBracket&,
                                                 const metagame::MetagameBagPrize&) {}

void RudaraAnalytics::SeenTournamentRoundResult(const metagame::PlayerTournament&,
                                                const metagame::TournamentBracket&, bool) {}

void RudaraAnalytics::TutorialTournamentFinalScreen() {
  Log("TutorialTournamentFinalScreen", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId}});
  });
}

void RudaraAnalytics::RefreshedTournament(int32_t matchCount, EnumName round, bool qualifying,
                                          int64_t remainingTime) {
  Log("RefreshedTournament", [&] {
    return json::Object({{"MatchCount", matchCount},
                         {"TournamentRound", round},
                         {"Qualifying", qualifying},
                         {"RemainingTime", remainingTime}});
  });
}

void RudaraAnalytics::PressedEnterTournamentMatch(const metagame::PlayerTournament&, bool) {}

void RudaraAnalytics::EnteredTournamentMatchmaking(const metagame::PlayerTournament&, bool) {}

void RudaraAnalytics::PressedCancelTournamentMatchmaking(const metagame::PlayerTournament&, bool) {}

void RudaraAnalytics::MinimizedTournamentMatchmaking(const metagame::PlayerTournament&, bool) {}

void RudaraAnalytics::FoundMatchOnTournamentMatchmaking(const metagame::PlayerTournament&, std::string_view,
                                                        int32_t, float, bool, bool) {}

void RudaraAnalytics::EnteredMatchFromTournamentMatchmaking(const metagame::PlayerTournament&,
                                                            std::string_view, int32_t, bool, bool) {}

void RudaraAnalytics::TournamentMatchmakingError(const metagame::PlayerTournament&, bool, std::string_view) {}

void RudaraAnalytics::StartTournamentMatchEvent(const metagame::PlayerTournament&, std::string_view,
                                                const match::PlayerGameplayProfile&,
                                                const match::PlayerGameplayProfile&, bool) {}

void RudaraAnalytics::WonTournamentMatch(const metagame::PlayerTournament&, const FinishedMatch&, bool) {}

void RudaraAnalytics::LostTournamentMatch(const metagame::PlayerTournament&, const FinishedMatch&, bool) {}

void RudaraAnalytics::TournamentTryAgainButtonClicked(const metagame::PlayerTournament&) {}

void RudaraAnalytics::TournamentTryAgainAfterMatchPopupSeen(const metagame::PlayerTournament&, int32_t) {}

void RudaraAnalytics::TournamentTryAgainAccepted(const metagame::PlayerTournament&, bool, int32_t) {}

void RudaraAnalytics::TournamentTryAgainRejected(const metagame::PlayerTournament&, int32_t) {}

}  // namespace analytics
