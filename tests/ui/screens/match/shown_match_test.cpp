#include "ui/screens/match/shown_match.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "presentation/assembly/match_presentation.h"
#include "ui/kit/club_badge_view.h"
#include "ui/screens/endmatch/end_match.h"
#include "ui/screens/sample_services.h"
#include "ui/screens/tournament/sample_tournaments.h"

namespace ui {
namespace {

struct ShownMatchTest : core::EngineTest {};

// Replays of a team cup may be shown from the opponent's side, if the opponent has shared them.
TEST_F(ShownMatchTest, PlayersKeepTheirTeamsFromWhicheverSideAMatchIsShown) {
  const std::shared_ptr<ClientServices> services = SampleServices();
  const char* const cup = "TournamentHardTeamCup";
  EnterTournament(services, {.TourId = cup})->Metadata.Values = json::Object({{"teamId", 1}});
  const std::string& viewer = services->Caches->PlayerCache->PublicId();
  for (const auto& [shown, team] : {std::pair(viewer, 1), {"opponent", 0}}) {
    match::ClientMatch::Settings replay{.PublicId = shown};
    replay.Match.TourId = cup;
    replay.Match.P1.PlayerId = "opponent";
    replay.Match.P2.PlayerId = viewer;
    EXPECT_EQ(Present(replay, services)->LocalPlayerTeam, team);
  }
}

TEST_F(ShownMatchTest, ClubsVanishWhileOperatorsHaveThemOff) {
  const std::shared_ptr<ClientServices> services = SampleServices();
  for (const bool isEnabled : {true, false}) {
    services->Configs->ClubsConfig->Enabled = isEnabled;
    match::ClientMatch::Settings shown{.PublicId = "ann"};
    shown.Match.TourId = "Tour1";
    shown.Match.P1.Club = shown.Match.P2.Club = match::ClubNameAndBadge{"Net Nudgers", "badge-lion-red"};
    Present(shown, services);
    EXPECT_EQ(!shown.Match.P1.Club->Name.empty(), isEnabled);

    EndedMatch ended{.TourId = "Tour1"};
    ended.Player.Club = ended.Opponent.Club = match::ClubNameAndBadge{"Net Nudgers", "badge-lion-red"};
    const auto result = core::Make<EndMatchViewController>(services, ended);
    EXPECT_EQ(
        result->TView().GetObject().GetInChildren<ClubBadgeAndNameView>(core::Including::Inactive) != nullptr,
        isEnabled);
    result->Destroy();
  }
}

}  // namespace
}  // namespace ui
