#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::ClubSlamPopupSeen() {}

void RudaraAnalytics::ClubSlamPopupLetsGo() {}

void RudaraAnalytics::ClubSlamPopupClosed() {}

void RudaraAnalytics::ClubSlamOnboarding(std::string_view) {}

void RudaraAnalytics::EnteredClubSlamTab() {}

void RudaraAnalytics::RefreshedClubSlam() {}

void RudaraAnalytics::ClubSlamRewardClick() {}

void RudaraAnalytics::CollectedClubSlamRewards(std::string_view, std::string_view,
                                               const metagame::MetagameBagPrize&) {}

void RudaraAnalytics::ClubSlamStatsTabSelected(std::string_view) {}

void RudaraAnalytics::CreatedClubSlamDeck(std::string_view) {}

void RudaraAnalytics::SelectedClubSlamCharacter(int32_t) {}

void RudaraAnalytics::EnteredClubSlamMatchmakingQueue(metagame::ClubSlamCourt, bool) {}

void RudaraAnalytics::MinimizedClubSlamMatchmaking() {}

void RudaraAnalytics::StartClubSlamMatch(metagame::ClubSlamCourt, std::string_view,
                                         const match::PlayerGameplayProfile&,
                                         const match::PlayerGameplayProfile&) {}

void RudaraAnalytics::FoundMatchOnClubSlamMatchmaking(std::string_view, int32_t, float, bool,
                                                      metagame::ClubSlamCourt) {}

void RudaraAnalytics::EnteredClubSlamMatch(std::string_view, int32_t, bool, metagame::ClubSlamCourt, bool) {}

void RudaraAnalytics::ClubSlamMatchmakingError(std::string_view, std::string_view) {}

void RudaraAnalytics::PressedCancelClubSlamMatchmaking(std::string_view) {}

void RudaraAnalytics::ClubSlamWonMatch(metagame::ClubSlamCourt, const FinishedMatch&) {}

void RudaraAnalytics::ClubSlamLostMatch(metagame::ClubSlamCourt, const FinishedMatch&) {}

}  // namespace analytics
