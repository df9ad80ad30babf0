#include "ui/screens/match/shown_match.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "presentation/assembly/match_presentation.h"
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

}  // namespace
}  // namespace ui
