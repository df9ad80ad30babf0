#include "backend/events/bullseye.h"
#include "backend/events/minigames.h"
#include "backend/handlers/handlers.h"
#include "backend/matches/matchmaker.h"
#include "protos/create_match.pb.h"

namespace backend {

static Minigame Asked(Services& services, const Request& request) {
  return Minigame(services, request.Asker(), request.parameters.Text("gameType"));
}

// The bullseye, whose matches run on match servers.
static void AddBullseye(Routes& routes, Services& services, Matchmaker& matchmaker) {
  const auto play = [&](const Request& request, const auto& open) {
    if (request.parameters.Text("gameType") != "super_bullseye")
      throw Refusal(foundation::TarrowCodes::NotFound, "no match server plays that");
    Bullseye bullseye(services, request.Asker());
    // Players who left a running match return to it: they can't begin another one with a new ticket.
    const json::Value running = services.matches.Of(request.Asker().id);
    if (!bullseye.OpenMatchId().empty() && running["matchId"] == json::Value(bullseye.OpenMatchId())) {
      services.push(request.Asker().id, "metagame.eventsHandler.bullseyeMatchFound", running);
    } else {
      const Bullseye::Match match = open(bullseye);
      protos::CreateMiniGameMatchArg arg;
      arg.set_matchid(match.id);
      arg.set_gametype("super_bullseye");
      arg.set_iscontinue(match.IsContinue());
      for (const int32_t round : match.extraRounds) arg.add_extrarounds(round);
      arg.set_score(match.score);
      arg.set_roundstart(match.roundStart);
      arg.set_premiummultiplier(match.premiumMultiplier);
      matchmaker.Play(std::move(arg), request);
    }
    return json::Object({{"bullseyeupdate", bullseye.Update()}});
  };
  routes.Add("metagame.miniGameHandler.playMatch", [play](const Request& request) {
    return play(request, [](Bullseye& bullseye) { return bullseye.Start(); });
  });
  routes.Add("metagame.miniGameHandler.continueMatch", [play](const Request& request) {
    const int32_t extraRounds = request.parameters.Int("extraRounds");
    return play(request, [=](Bullseye& bullseye) { return bullseye.Continue(extraRounds); });
  });
  routes.Add("metagame.miniGameHandler.claimRewards",
             [&](const Request& request) { return Bullseye(services, request.Asker()).Claim(); });
  routes.Add("metagame.bullseyeHandler.getPlayerBullseye",
             [&](const Request& request) { return Bullseye(services, request.Asker()).Describe(); });
}

// The bullseye, and minigames that clients play by themselves and report.
void AddMinigameHandler(Routes& routes, Services& services, Matchmaker& matchmaker) {
  AddBullseye(routes, services, matchmaker);
  const std::string handler = "metagame.miniGameHandler.";
  routes.Add(handler + "getMinigameTemplate",
             [&](const Request& request) { return Asked(services, request).Template(); });
  routes.Add(handler + "startMatch", [&](const Request& request) {
    const json::Value isContinue = request.parameters["isContinue"];
    if (isContinue.IsBool() && isContinue.Bool())
      return Asked(services, request).Continue(request.parameters.Int("extraRounds"));
    return Asked(services, request).Start();
  });
  routes.Add(handler + "trackProgress", [&](const Request& request) {
    Asked(services, request).Track(request.parameters);
    return json::Object();
  });
  routes.Add(handler + "rejoinMatch",
             [&](const Request& request) { return Asked(services, request).Rejoin(); });
  routes.Add(handler + "finishMatch",
             [&](const Request& request) { return Asked(services, request).Finish(request.parameters); });
  routes.Add(handler + "claimMilestoneRewards", [&](const Request& request) {
    const auto points = request.parameters.Int("milestoneXP");
    return json::Object({{"rewards", Asked(services, request).ClaimUpTo(points)}});
  });
  const auto freeKick = [&](const Request& request) {
    return Minigame(services, request.Asker(), "free_kick");
  };
  routes.Add(handler + "getFreeKickPass",
             [freeKick](const Request& request) { return freeKick(request).DescribePass(); });
  routes.Add(handler + "claimFreeKickPassMilestone", [freeKick](const Request& request) {
    const bool isPaid = request.parameters.Text("track") == "paid";
    return json::Object(
        {{"rewards", freeKick(request).ClaimPass(request.parameters.Text("instanceId"), isPaid)}});
  });
}

}  // namespace backend
