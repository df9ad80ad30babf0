#include "server/remote/match_ended_report.h"

#include <google/protobuf/util/json_util.h>
#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "match/assembly/client/reported_match_results.h"
#include "metagame/model/metagame_config_collection.h"
#include "protos/match_ended.pb.h"

namespace server {
namespace {

using match::Team;

match::MatchResult PlayedMatch() {
  match::MatchResult result;
  result.MatchId = "m1";
  result.WinnerPoints = 5;
  result.LoserPoints = 3;
  result.RematchCount = 2;
  result.ForfeiterIds = {"bob"};
  result.IsDisconnection = true;
  result.Goals = {{{2, 20}, {1, 10}}};
  result.Winner = {.Id = 1, .PlayerId = "ann", .Team = Team::A, .Name = "Ann", .Trophies = 40};
  result.Winner.Club = {"Club", "badge", ""};
  result.Winner.EquippedItems = {{"53172691-7421-4652-81ea-b91be4bd8fe5", 1, match::ItemType::CHARACTER}};
  result.Winner.Boosters = {{"drink", 3, 1}};
  result.Winner.PlayerPrivateId = "private";
  result.Winner.TourId = "Tour2";
  result.Winner.PaymentMethod = "SoftCurrency";
  result.Winner.AbGroups = {"default"};
  result.Winner.ConsumablePackId = "pack";
  result.Loser = {.Id = 2, .PlayerId = "bob", .Team = Team::B, .EquippedSkin = "skin", .BotSkill = "easy"};
  result.End.Players.resize(1);
  result.End.Players[0].Id = 1;
  result.End.Players[0].Stats = {1, 2,  3,  4,  5,  6,    7,  0.5f, 0.25f, 8,
                                 9, 10, 11, 12, 13, 1.5f, 14, 15,   16,    17};
  result.End.Report.ScoreHistory = {Team::A, Team::B, Team::A};
  result.End.Report.ServeHistory = {Team::B, Team::A, Team::B};
  result.End.Report.RallyLengths = {4, 2, 9};
  return result;
}

// A player's device reports a local match exactly as a server would, except for a few measurements and
// anything that players might invent.
TEST(MatchEndedReport, IsTheSameFromServersAndDevices) {
  const match::MatchResult result = PlayedMatch();
  const auto configs =
      std::make_shared<metagame::MetagameConfigCollection>(metagame::MetagameConfigCollection::Offline());
  protos::MatchEndedArg local;
  match::ReportedMatchResults(
      [&](const std::string&, const json::Value& report, const auto&) {
        const auto read = google::protobuf::util::JsonStringToMessage(json::Write(report), &local);
        EXPECT_TRUE(read.ok()) << read.ToString();
      },
      configs)({}, result, nullptr);
  protos::MatchEndedArg online = MakeMatchEndedReport({}, result, "", *configs);
  for (protos::MatchEndedArg* report : {&local, &online}) {
    report->clear_gameplayversion();
    for (auto* team : {report->mutable_winnerteam(), report->mutable_loserteam()})
      team->Mutable(0)->clear_signaturemove();
  }
  EXPECT_EQ(local.DebugString(), online.DebugString());
}

}  // namespace
}  // namespace server
