#include "backend/events/daily_quests.h"
#include "backend/events/season_track.h"
#include "backend/handlers/handlers.h"
#include "backend/shop/ad_videos.h"
#include "backend/wallet.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

// The season's reward tracks, and the quests whose points lead along them.
void AddSeasonHandler(Routes& routes, Services& services) {
  routes.Add("metagame.seasonHandler.getSeasons", [&](const Request& request) {
    Player& player = request.Asker();
    return json::Object({{"currentSeason", SeasonTrack(player, services).Answer()},
                         {"previousSeason", SeasonTrack(player, services, -1).Answer()}});
  });
  routes.Add("metagame.seasonHandler.claimNextMilestone", [&](const Request& request) {
    Player& player = request.Asker();
    auto season = SeasonTrack::Find(player, services, request.parameters.Text("instanceId"));
    const metagame::PackReward reward = season.ClaimNext(request.parameters.Text("track"));
    const json::Value granted = Wallet(player).Grant(services, reward, "proPass");
    return json::Object({{"reward", granted}, {"boostersReward", BoostersReward(services, granted)}});
  });
  routes.Add("metagame.seasonHandler.skipPendingMilestones", [&](const Request& request) {
    SeasonTrack::Find(request.Asker(), services, request.parameters.Text("instanceId")).SkipPending();
    return json::Object();
  });

  routes.Add("metagame.questsHandler.getQuests", [&](const Request& request) {
    Player& player = request.Asker();
    json::Value answer = DailyQuests(player, services).Answer();
    // Games ask for the quests each day, and then learn that videos for other rewards are back, too.
    answer.Set("remainingAdVideosByPlacement", AdVideos(player, services).Remaining());
    return answer;
  });
  const auto reroll = [&](bool isForVideo) {
    return [&services, isForVideo](const Request& request) {
      if (isForVideo)
        AdVideos(request.Asker(), services).CountOnce(request.parameters.Text("adsImpressionId"));
      DailyQuests quests(request.Asker(), services);
      quests.Reroll(request.parameters.Text("questId"), isForVideo);
      return quests.Answer();
    };
  };
  routes.Add("metagame.questsHandler.rerollQuest", reroll(false));
  routes.Add("metagame.questsHandler.rerollQuestWithAd", reroll(true));

  for (const char* route : {"claimQuest", "claimQuestFromAnotherSeason"})
    routes.Add(std::string("metagame.questsHandler.") + route, [&services](const Request& request) {
      Player& player = request.Asker();
      const metagame::Quest quest = DailyQuests(player, services).Claim(request.parameters.Text("questId"));
      const json::Value granted = Wallet(player).Grant(services, quest.Rewards.Reward, "quest");
      if (SeasonTrack season(player, services); !quest.IsFromPreviousSeason(season.Id()))
        season.AddPoints(quest.Rewards.RewardTrackPoints);
      return json::Object({{"reward", granted},
                           {"boostersReward", BoostersReward(services, granted)},
                           {"pendingChests", player.data["chests"]["pendingChests"]}});
    });
}

}  // namespace backend
