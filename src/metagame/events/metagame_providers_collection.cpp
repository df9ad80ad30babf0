#include "metagame/events/metagame_providers_collection.h"

#include "configuration/runtime_configuration.h"
#include "foundation/tasks/task_barrier.h"

namespace metagame {

using net::MetagameClientResponseException;

static core::Task<json::Value> Ask(std::shared_ptr<net::IMetagameClientQueue> queue, std::string route,
                                   json::Value parameters) {
  try {
    co_return co_await queue->RequestOffQueueAsync(route, parameters);
  } catch (const MetagameClientResponseException& error) {
    throw TowerOfFortuneRequestError(error.Code(), error.Response.Msg, error.Response.Data);
  }
}

decltype(TowerOfFortuneGame::Request) MetagameTowerOfFortuneHandler(
    std::shared_ptr<net::IMetagameClientQueue> queue) {
  return [queue](const std::string& route, const json::Value& parameters) {
    return Ask(queue, route, parameters);
  };
}

MetagameProvidersCollection::MetagameProvidersCollection(
    std::shared_ptr<net::IMetagameClientQueue> queue, Configuration configuration,
    decltype(TowerOfFortuneGame::LuckyCanMachineRetryLimitExceeded) analytics,
    std::function<void()> restartGame)
    : TowerOfFortune(core::Make<TowerOfFortuneProvider>(
          TowerOfFortuneGame{.Request = MetagameTowerOfFortuneHandler(std::move(queue)),
                             .LuckyCanMachineRetryLimitExceeded = std::move(analytics),
                             .RestartGame = std::move(restartGame),
                             .MaximumNumberOfRetries =
                                 [configuration] {
                                   return configuration->RemoteConfiguration()
                                       .TowerOfFortuneConfiguration.MaximumNumberOfRetries;
                                 }})),
      _configuration(std::move(configuration)) {}

core::Task<> MetagameProvidersCollection::Update(std::shared_ptr<foundation::ITaskBarrier> taskBarrier,
                                                 ErrorCallback onError,
                                                 const core::CancelToken& token) const {
  static const std::string name = "load_tower_of_fortune_provider_task";
  if (!_configuration->RemoteConfiguration().TowerOfFortuneConfiguration.Enabled)
    return core::Task<>::Completed();
  taskBarrier->AddTask(name);
  core::CompletionSource<> loaded;
  loaded.CancelWith(token);
  TowerOfFortune->Update(false).Then([=](const core::Task<>& task) {
    if (loaded.GetTask().IsEnded()) return;
    try {
      task.Get();
    } catch (const TowerOfFortuneRequestError& error) {
      onError(name, error.Code, error.Data);
    } catch (const std::exception& error) {
      onError(name, foundation::TarrowCodes::Internal, json::Object({{"msg", error.what()}}));
    }
    taskBarrier->TaskDone(name);
    loaded.Complete();
  });
  return loaded.GetTask();
}

}  // namespace metagame
