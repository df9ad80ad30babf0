#include "backend/platform/game_door.h"

#include <future>

#include "backend/platform/json_route.h"
#include "backend/services.h"
#include "engine/core/dispatch_queue.h"

namespace backend {

json::Value GameDoor::Enter(const std::function<json::Value()>& work) {
  struct Visit {
    std::atomic<bool> hasBegun = false;  // or never will
    std::promise<json::Value> result;
  };
  const auto visit = std::make_shared<Visit>();
  std::future<json::Value> result = visit->result.get_future();
  core::DispatchQueue::Post([this, visit, &work] {
    if (visit->hasBegun.exchange(true)) return;  // nobody waits any more
    const auto leave = [this, visit](const std::function<void(std::promise<json::Value>&)>& answer) {
      answer(visit->result);
      const std::lock_guard lock(_mutex);
      _wake.notify_all();
    };
    try {
      const json::Value result = services.ChangeWithOthers(work);
      services.WhenSaved(
          [=] { leave([&](auto& promise) { promise.set_value(result); }); },
          [=] {
            leave([](auto& promise) {
              promise.set_exception(std::make_exception_ptr(HttpRefusal(503, "nothing could be saved")));
            });
          });
    } catch (...) {
      leave([](auto& promise) { promise.set_exception(std::current_exception()); });
    }
  });
  std::unique_lock lock(_mutex);
  _wake.wait_for(lock, std::chrono::seconds(10), [&] {
    return _isClosed || result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  });
  lock.unlock();
  if (!visit->hasBegun.exchange(true)) throw HttpRefusal(503, "the back end is busy");
  return result.get();
}

std::optional<bool> GameDoor::IsPlayersToken(const std::string& playerId, const std::string& token) {
  const json::Value answer = Enter([&]() -> json::Value {
    if (const Player* player = services.players.Find(playerId))
      return services.players.FindByToken(token) == player;
    return {};
  });
  return answer.IsNull() ? std::nullopt : std::optional(answer == json::Value(true));
}

std::string GameDoor::OfferToken(const std::string& playerId) {
  const json::Value token = Enter([&]() -> json::Value {
    Player* const player = services.players.Find(playerId);
    return player ? services.players.OfferToken(*player) : "";
  });
  return token.Text();
}

void GameDoor::Close() {
  const std::lock_guard lock(_mutex);
  _isClosed = true;
  _wake.notify_all();
}

}  // namespace backend
