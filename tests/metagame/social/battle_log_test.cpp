#include "metagame/social/battle_log.h"

#include "backend/matches/match_results.h"
#include "configuration/runtime_configuration.h"
#include "metagame/chat/chat_world.h"
#include "metagame/model/clock_at.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "protos/match_ended.pb.h"

namespace metagame {

class BattleLogTest : public OnlineTest {};

TEST_F(BattleLogTest, BothPlayersFindTheirMatchAsTheyHaveSeenIt) {
  StartBackend();
  OnlinePlayer ann(*backend), bob(*backend);
  protos::MatchEndedArg match;
  match.set_matchid("match1");
  match.set_winnerpoints(7);
  match.set_loserpoints(3);
  match.add_forfeiterpublicids(bob.id);
  const auto describe = [](protos::MatchEndedTeamPlayer& player, const std::string& id) {
    player.set_publicid(id);
    player.set_name(id);
    player.set_tourid("Tour1");
  };
  describe(*match.add_winnerteam(), ann.id);
  describe(*match.add_loserteam(), bob.id);
  match.mutable_winnerteam(0)->mutable_club()->set_name("Net Rushers");
  backend::RecordMatch(backend->GetServices(), match);
  backend::RecordMatch(backend->GetServices(), match);  // servers repeat reports whose answer was lost

  const auto configs = MetagameConfigCollection::Offline();
  const auto clock = std::make_shared<ClockAt>(1000);
  const auto logOf = [&](const OnlinePlayer& player) {
    const auto me = std::make_shared<FakePlayer>();
    me->id = player.id;
    return std::make_shared<MetagameBattleLogCache>(MetagameBattleLogCache::Services{
        .Clock = clock,
        .PlayerCache = me,
        .TourConfig = configs.TourConfig,
        .Configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>()});
  };
  MetagameBattleLogClient anns(ann.queue, logOf(ann)), bobs(bob.queue, logOf(bob));
  const auto won = Wait(anns.GetBattleLogs()), lost = Wait(bobs.GetBattleLogs());
  ASSERT_EQ(won.size(), 1);
  ASSERT_EQ(lost.size(), 1);
  EXPECT_TRUE(won[0].Victory && won[0].IsForfeit && won[0].Player.Club && !won[0].Opponent.Club);
  EXPECT_FALSE(lost[0].Victory);
  EXPECT_EQ(lost[0].PlayerTeamScore, 3);
  EXPECT_EQ(lost[0].TourNumber, 1);
  EXPECT_EQ(lost[0].Opponent.Id, ann.id);
  EXPECT_EQ(won[0].Player.TrophiesReward, 12);

  // The client asks for the log again after a while.
  match.set_matchid("match2");
  match.mutable_winnerteam(0)->set_tourid("GrandTour");
  backend::RecordMatch(backend->GetServices(), match);
  EXPECT_EQ(ann.account->data["matchHistory"][0]["winnerTeam"][0]["isGrandTourMatch"], true);
  match.set_matchid("match3");
  backend::RecordMatch(backend->GetServices(), match, backend::EndedMatchKind::Tournament);
  clock->now += 30;
  EXPECT_EQ(Wait(anns.GetBattleLogs()).size(), 1);
  clock->now += 1;
  const auto all = Wait(anns.GetBattleLogs());
  ASSERT_EQ(all.size(), 3);
  EXPECT_TRUE(all[0].IsTournament() && !all[1].IsTournament());
}

}  // namespace metagame
