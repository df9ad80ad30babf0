#include "backend/platform/main_thread_gate.h"

#include <future>

#include "backend/http/http_service.h"
#include "backend/platform/json_route.h"
#include "backend/services.h"
#include "platform/api/player_headers.h"

namespace backend {

json::Value MainThreadGate::Enter(const std::function<json::Value()>& work) {
  const httplib::Request* const request = HttpService::Served();
  return Enter(request ? request->get_header_value(platform::PlayerTokenHeader) : "", work);
}

json::Value MainThreadGate::Enter(const std::string& token, const std::function<json::Value()>& work) {
  struct Visit {
    std::atomic<bool> hasBegun = false;  // or the caller has given up
    std::promise<json::Value> result;
  };
  const auto visit = std::make_shared<Visit>();
  std::future<json::Value> result = visit->result.get_future();
  std::unique_lock lock(_mutex);
  const auto known = _playersByToken.find(token);
  const bool isNew = !token.empty() && known == _playersByToken.end();
  const std::string player = isNew ? "" : token.empty() ? "web" : known->second;
  lock.unlock();
  const httplib::Request* const request = HttpService::Served();
  _turns->Wait(request ? AddressOf(*request) : 0, player, [this, visit, isNew, token, &work] {
    if (visit->hasBegun.exchange(true)) return;  // nobody waits any more
    const auto leave = [this, visit](const std::function<void(std::promise<json::Value>&)>& answer) {
      answer(visit->result);
      const std::lock_guard lock(_mutex);
      _wake.notify_all();
    };
    try {
      const json::Value result = services.ChangeInBatch([&] {
        if (const Player* const asker = isNew ? services.players.UseToken(token) : nullptr)
          Remember(token, asker->id);
        return work();
      });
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
  lock.lock();
  _wake.wait_for(lock, std::chrono::seconds(10), [&] {
    return _isClosed || result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  });
  lock.unlock();
  if (!visit->hasBegun.exchange(true)) throw HttpRefusal(503, "the back end is busy");
  return result.get();
}

void MainThreadGate::Remember(const std::string& token, const std::string& playerId) {
  constexpr size_t most = 100'000;
  const std::lock_guard lock(_mutex);
  if (_playersByToken.size() >= most) _playersByToken.clear();
  _playersByToken[token] = playerId;
}

std::optional<bool> MainThreadGate::IsPlayersToken(const std::string& playerId, const std::string& token) {
  const json::Value answer = Enter(token, [&]() -> json::Value {
    if (const Player* player = services.players.Find(playerId))
      return services.players.UseToken(token) == player;
    return {};
  });
  return answer.IsNull() ? std::nullopt : std::optional(answer == json::Value(true));
}

std::string MainThreadGate::OfferToken(const std::string& playerId) {
  const json::Value token = Enter([&]() -> json::Value {
    Player* const player = services.players.Find(playerId);
    return player ? services.players.OfferToken(*player) : "";
  });
  return token.Text();
}

void MainThreadGate::Close() {
  const std::lock_guard lock(_mutex);
  _isClosed = true;
  _wake.notify_all();
}

}  // namespace backend
