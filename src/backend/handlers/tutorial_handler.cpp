#include "backend/bags.h"
#include "backend/handlers/handlers.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"

namespace backend {

static json::Value OpenFirstBag(Player& player, Services& services, bool isForced) {
  const BagPlaces places(player, services.clock);
  for (int32_t i = 0; i < std::ssize(places); ++i)
    if (!places.At(i).IsEmpty) return OpenMatchBag(player, services, i, isForced);
  return json::Object();
}

// What is there already stays.
static void PutBag(Player& player, const json::Value& bag, const Services& services) {
  BagPlaces places(player, services.clock);
  const auto position = json::Read<int32_t>(bag.At("position"));
  if (!places.At(position).IsEmpty) return;
  places.PutWon(position, bag.At("subType").Text(), Wallet(player).HighestTour(services).TourId);
  places.Save();
}

// How far players are in the tutorials; some steps earn them something, once.
void AddTutorialHandler(Routes& routes, Services& services) {
  routes.Add("metagame.playerHandler.finishTutorialStep", [&](const Request& request) {
    Player& player = request.Asker();
    const json::Value &id = request.parameters["id"], &step = request.parameters["step"];
    json::Value tutorials = player.data.At("tutorials");
    constexpr size_t longestId = 100, mostTutorials = 200;
    constexpr int64_t mostSteps = 1000;
    if (!id.IsText() || id.Text().size() > longestId || step.GetKind() != json::Kind::Int || step.Int() < 0 ||
        step.Int() > mostSteps || (tutorials.Size() >= mostTutorials && !tutorials.Contains(id.Text())))
      throw Refusal(foundation::TarrowCodes::BadRequest, "there is no such step of a tutorial");
    const json::Value known = tutorials[id.Text()]["step"];
    const int64_t highest = known.IsNumber() ? std::max(known.Int(), step.Int()) : step.Int();
    tutorials.Set(id.Text(), json::Object({{"step", highest}}));
    player.data.Set("tutorials", tutorials);

    // One of them has players open their first bag.
    const bool opensBag = id.Text() == "v2_metagame_upgrade_tutorial" && step.Int() == 1 &&
                          !(known.IsNumber() && known.Int() >= 1);
    json::Value answer =
        opensBag ? OpenFirstBag(player, services, request.parameters["useGem"] == json::Value(true))
                 : json::Object();
    const std::string stepName = std::to_string(step.Int()), claim = "tutorial/" + id.Text() + "/" + stepName;
    const json::Value reward = services.documents.Content("tutorials")[id.Text()][stepName];
    if (Wallet wallet(player); !opensBag && reward.IsObject() && !wallet.HasClaimed(claim)) {
      wallet.Claim(claim);
      for (const auto& [key, value] : reward.Members())
        if (key == "chest")
          PutBag(player, value, services);
        else
          wallet.Add(key, value.Int());
      answer.Set("reward", reward);
    }
    return answer;
  });

  routes.Add("metagame.playerHandler.skipOnboarding", [](const Request& request) {
    Player& player = request.Asker();
    player.data.Set("hasSkippedOnboarding", true);
    json::Value tutorials = player.data.At("tutorials");
    for (const auto& [id, last] : {std::pair{"v2_gameplay_startup_tutorial", 3},
                                   {"v2_metagame_upgrade_tutorial", 2},
                                   {"v2_gameplay_match_tutorial", 1},
                                   {"v2_metagame_wrapup_tutorial", 2}})
      tutorials.Set(id, json::Object({{"step", last}}));
    player.data.Set("tutorials", std::move(tutorials));
    return json::Object();
  });
}

}  // namespace backend
