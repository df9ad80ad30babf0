#include "backend/bags.h"
#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/shop/store.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "metagame/model/player/tutorials.h"

namespace backend {

using metagame::TutorialExtensions;
using metagame::Tutorials;

namespace {

std::optional<int32_t> FirstBag(const BagPlaces& places) {
  for (int32_t i = 0; i < std::ssize(places); ++i)
    if (!places.At(i).IsEmpty) return i;
  return std::nullopt;
}

json::Value OpenFirstBag(Player& player, Services& services, bool isForced) {
  const auto index = FirstBag(BagPlaces(player, services.clock));
  return index ? OpenMatchBag(player, services, *index, isForced) : json::Object();
}

// Gives the first bag's contents to players who don't stay to see it opened.
void EmptyFirstBag(Player& player, Services& services) {
  BagPlaces places(player, services.clock);
  const auto index = FirstBag(places);
  if (!index) return;
  const metagame::MetagameMatchBag bag = places.At(*index);
  places.Put(*index, nullptr);
  places.Save();
  Wallet(player).Grant(services, OpenBag(player, services, bag)["rewardContent"]);
  BagList openings(player, "openingChestQueue");
  openings.pop_back();
  openings.Save();
}

// Puts a bag into its place, unless there is one already.
void PutBag(Player& player, const json::Value& bag, const Services& services) {
  BagPlaces places(player, services.clock);
  const auto position = json::Read<int32_t>(bag.At("position"));
  if (!places.At(position).IsEmpty) return;
  places.PutWonBag(position, bag.At("subType").Text(), Wallet(player).HighestTour(services).TourId);
  places.Save();
}

int64_t StepOf(const Player& player, std::string_view tutorial) {
  const json::Value known = player.data.At("tutorials")[tutorial]["step"];
  return known.IsNumber() ? known.Int() : 0;
}

void SetStep(Player& player, const std::string& tutorial, int64_t step) {
  json::Value tutorials = player.data.At("tutorials");
  tutorials.Set(tutorial, json::Object({{"step", step}}));
  player.data.Set("tutorials", std::move(tutorials));
}

// The player's first upgrade, made with the step that asks for it. Costs nothing if it is done already.
void UpgradeRacket(Player& player, Services& services) {
  const std::string racket = TutorialExtensions::TUTORIAL_RACKET;
  const Inventory inventory(player, services);
  const auto owned = inventory.items.find(racket);
  if (owned != inventory.items.end() && owned->second.Level == 0)
    UpgradeCard(services, player, racket, /*useGems=*/false);
}

// Gives the reward of a step, once. Most steps have none.
json::Value Reward(Player& player, Services& services, const std::string& tutorial, int64_t step) {
  const std::string name = std::to_string(step), claim = "tutorial/" + tutorial + "/" + name;
  const json::Value reward = services.documents.Content("tutorials")[tutorial][name];
  Wallet wallet(player);
  if (!reward.IsObject() || wallet.HasClaimed(claim)) return {};
  wallet.Claim(claim);
  for (const auto& [key, value] : reward.Members())
    if (key == "chest")
      PutBag(player, value, services);
    else
      wallet.Add(key, value.Int());
  return reward;
}

const std::string& UpgradeTutorial() {
  static const std::string id = TutorialExtensions::GetTutorialId(Tutorials::V2MetagameUpgradeTutorial);
  return id;
}

// Finishes all steps of the first lessons that are still open. `prepare` is called before each of them.
void FinishLessons(Player& player, Services& services,
                   const std::function<void(const std::string& tutorial, int64_t step)>& prepare) {
  for (const auto& [tutorial, last] : {std::pair{Tutorials::V2GameplayStartupTutorial, 3},
                                       {Tutorials::V2MetagameUpgradeTutorial, 2},
                                       {Tutorials::V2GameplayMatchTutorial, 1},
                                       {Tutorials::V2MetagameWrapupTutorial, 2}}) {
    const std::string id = TutorialExtensions::GetTutorialId(tutorial);
    for (int64_t step = StepOf(player, id) + 1; step <= last; ++step) {
      prepare(id, step);
      Reward(player, services, id, step);
      SetStep(player, id, step);
    }
  }
}

}  // namespace

// Leaves the bags alone: one that was won since may stand in the first bag's place.
void CompleteLessons(Player& player, Services& services) {
  const std::string first = TutorialExtensions::GetTutorialId(Tutorials::V2GameplayStartupTutorial);
  const bool hasPlayed =
      player.data.At("numberOfWins").Int() > 0 || player.data.At("numberOfLosses").Int() > 0;
  if (hasPlayed && StepOf(player, first) > 0) FinishLessons(player, services, [](const auto&...) {});
}

// How far players are in the tutorials.
void AddTutorialHandler(Routes& routes, Services& services) {
  routes.Add("metagame.playerHandler.finishTutorialStep", [&](const Request& request) {
    Player& player = request.Asker();
    const json::Value &idValue = request.parameters["id"], &stepValue = request.parameters["step"];
    const json::Value tutorials = player.data.At("tutorials");
    constexpr size_t longestId = 100, mostTutorials = 200;
    constexpr int64_t mostSteps = 1000;
    if (!idValue.IsText() || idValue.Text().size() > longestId || stepValue.GetKind() != json::Kind::Int ||
        stepValue.Int() < 0 || stepValue.Int() > mostSteps ||
        (tutorials.Size() >= mostTutorials && !tutorials.Contains(idValue.Text())))
      throw Refusal(foundation::TarrowCodes::BadRequest, "there is no such step of a tutorial");
    const std::string id = idValue.Text();
    const int64_t step = stepValue.Int(), known = StepOf(player, id);
    SetStep(player, id, std::max(known, step));

    if (id == UpgradeTutorial() && step == 1 && known < 1)
      return OpenFirstBag(player, services, request.parameters["useGem"] == json::Value(true));
    if (id == UpgradeTutorial() && step == 2 && known < 2) UpgradeRacket(player, services);
    json::Value answer = json::Object();
    if (json::Value reward = Reward(player, services, id, step); !reward.IsNull())
      answer.Set("reward", std::move(reward));
    return answer;
  });

  // Gives players who skip the tutorials what others get by finishing them.
  routes.Add("metagame.playerHandler.skipOnboarding", [&](const Request& request) {
    Player& player = request.Asker();
    player.data.Set("hasSkippedOnboarding", true);
    FinishLessons(player, services, [&](const std::string& tutorial, int64_t step) {
      if (tutorial != UpgradeTutorial()) return;
      step == 1 ? EmptyFirstBag(player, services) : UpgradeRacket(player, services);
    });
    return json::Object();
  });
}

}  // namespace backend
