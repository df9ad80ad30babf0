#include "backend/handlers/handlers.h"
#include "foundation/time/date_extensions.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/player_bags.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::MetagameBagState;
using metagame::MetagameMatchBag;

namespace {

// The places for bags, as the player's file has them.
class Places {
 public:
  Places(Player& player, const Clock& clock) : _player(player), _clock(clock) {
    const json::Value places = player.data.At("chests").At("matchChests");
    for (const json::Value& place : places.Items()) _places.push_back(place);
  }

  int32_t Requested(const Request& request) const {
    const json::Value position = request.parameters["position"];
    if (position.GetKind() != json::Kind::Int || position.Int() < 0 || position.Int() >= std::ssize(_places))
      throw Refusal(TarrowCodes::BadRequest, "there is no such place");
    return static_cast<int32_t>(position.Int());
  }
  MetagameMatchBag At(int32_t index) const { return MetagameMatchBag::Read(index, _places[index]); }
  std::optional<MetagameMatchBag> Find(MetagameBagState state) const {
    for (int32_t i = 0; i < std::ssize(_places); ++i)
      if (MetagameMatchBag bag = At(i); bag.GetBagState(_clock) == state) return bag;
    return {};
  }
  MetagameMatchBag LockedAt(int32_t index) const {
    MetagameMatchBag bag = At(index);
    if (bag.GetBagState(_clock) != MetagameBagState::BAG_READY_TO_OPEN)
      throw Refusal(TarrowCodes::Forbidden, "there is no locked bag");
    return bag;
  }

  json::Value& operator[](int32_t index) { return _places[index]; }
  std::vector<json::Value>& All() { return _places; }
  void Save() {
    json::Value chests = _player.data.At("chests"), places = json::Array();
    for (const json::Value& place : _places) places.Add(place);
    chests.Set("matchChests", places);
    _player.data.Set("chests", chests);
  }

 private:
  Player& _player;
  const Clock& _clock;
  std::vector<json::Value> _places;
};

}  // namespace

// Bags that players have won and wait for.
void AddBagHandler(Routes& routes, Services& services) {
  const auto secondsToOpen = [&](const MetagameMatchBag& bag) {
    return services.documents.Configs().BagsConfig->GetTotalSecondsToOpen(bag.Type);
  };

  routes.Add("metagame.chestHandler.getPlayerChests", [&](const Request& request) {
    Player& player = request.Asker();
    Places places(player, services.clock);
    for (json::Value& place : places.All()) {
      const json::Value refresh = place["speedUpRefreshTime"];
      if (refresh.IsText() && foundation::SecondsSinceStringDate(refresh.Text()) > services.clock.Now())
        continue;
      place.Set("todaySpeedUpCount", 0);
      place.Set("speedUpRefreshTime", Clock::ToText(services.clock.Now() + 86400));
    }
    places.Save();
    return json::Object({{"chests", player.data["chests"]}});
  });

  routes.Add("metagame.chestHandler.matchChestSeen", [&](const Request& request) {
    Places places(request.Asker(), services.clock);
    const int32_t index = places.Requested(request);
    if (!places.At(index).IsEmpty) places[index].Set("isNew", false);
    places.Save();
    return json::Object();
  });

  routes.Add("metagame.chestHandler.startUnlockingMatchChest",
             [&services, secondsToOpen](const Request& request) {
               Places places(request.Asker(), services.clock);
               const int32_t index = places.Requested(request);
               const MetagameMatchBag bag = places.LockedAt(index);
               if (places.Find(MetagameBagState::BAG_OPENING))
                 throw Refusal(TarrowCodes::Forbidden, "another bag is being unlocked");
               const std::string lockedUntil = Clock::ToText(services.clock.Now() + secondsToOpen(bag));
               places[index].Set("lockedUntil", lockedUntil);
               places.Save();
               return json::Object({{"lockedUntil", lockedUntil}});
             });

  // One bag can wait for the one that is being unlocked.
  routes.Add("metagame.chestHandler.addChestToQueue", [&services, secondsToOpen](const Request& request) {
    Places places(request.Asker(), services.clock);
    const int32_t index = places.Requested(request);
    const MetagameMatchBag bag = places.LockedAt(index);
    const auto opening = places.Find(MetagameBagState::BAG_OPENING);
    if (!opening) throw Refusal(TarrowCodes::Forbidden, "no bag is being unlocked");
    if (const auto waiting = places.Find(MetagameBagState::BAG_QUEUED)) {
      places[waiting->BagIndex].Set("lockedUntil", Clock::ToText(MetagameMatchBag::kLocked));
      places[waiting->BagIndex].Remove("queue");
    }
    const std::string start = Clock::ToText(opening->UnlockAt),
                      end = Clock::ToText(opening->UnlockAt + secondsToOpen(bag));
    places[index].Set("lockedUntil", end);
    places[index].Set("queue", json::Object({{"addedToQueue", true}, {"startUnlockingAt", start}}));
    places.Save();
    return json::Object({{"startUnlockingAt", start}, {"lockedUntil", end}});
  });
}

}  // namespace backend
