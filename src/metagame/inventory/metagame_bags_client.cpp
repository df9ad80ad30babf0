#include "metagame/inventory/metagame_bags_client.h"

#include "foundation/time/date_extensions.h"

namespace metagame {
namespace {

json::Value At(int32_t index) { return json::Object({{"position", index}}); }

int64_t TimeOf(const json::Value& answer, std::string_view key) {
  return foundation::SecondsSinceStringDate(answer.At(key).Text());
}

}  // namespace

core::Task<> MetagameBagsClient::UnlockBag(int32_t index) {
  const auto bags = _bags;  // this client may be gone when the answer comes
  bags->StartUnlockingBag(index);
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.chestHandler.startUnlockingMatchChest", At(index));
  bags->UnlockedBag(index, TimeOf(answer, "lockedUntil"));
}

core::Task<> MetagameBagsClient::AddBagToQueue(int32_t index) {
  const auto bags = _bags;
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.chestHandler.addChestToQueue", At(index));
  bags->EnqueueBag(index, TimeOf(answer, "startUnlockingAt"), TimeOf(answer, "lockedUntil"));
}

core::Task<> MetagameBagsClient::MarkBagNotNew(int32_t index) {
  _bags->MarkBagNotNew(index);
  return _queue->RequestAsync("metagame.chestHandler.matchChestSeen", At(index)).WithoutValue();
}

core::Task<> MetagameBagsClient::TryRefreshBags() {
  const auto bags = _bags;
  const auto waiting = _waitingForRefresh;
  *waiting = true;
  const auto request = _queue->RequestAsync(
      "metagame.chestHandler.getPlayerChests", json::Object(),
      {.MaxRetries = 3, .ErrorHandlingStrategy = net::MetagameErrorHandlingStrategy::None});
  co_await request.Ended();
  *waiting = false;  // also after a failure: the next one may succeed
  bags->UpdateCache(request.Get().At("chests"));
}

}  // namespace metagame
