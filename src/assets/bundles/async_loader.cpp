#include "assets/bundles/async_loader.h"

namespace assets {

core::Task<> AsyncLoader::LoadAssetBundlesAsync(std::string asyncTaskName,
                                                std::vector<AsyncOperationData> operations) {
  const auto group = std::make_shared<Group>(Group{operations.size()});
  if (!_loadingGroups.emplace(asyncTaskName, group).second)
    throw core::DuplicateKey(asyncTaskName + " is loading already");
  std::vector<core::Task<>> tasks;
  for (AsyncOperationData& operation : operations) tasks.push_back(Run(std::move(operation), group));
  co_await core::WhenAll(std::move(tasks)).Ended();
  _loadingGroups.erase(asyncTaskName);
}

core::Task<> AsyncLoader::Run(AsyncOperationData operation, std::shared_ptr<Group> group) {
  core::CompletionSource<json::Value> content;
  const core::Task<json::Value> task = content.GetTask();
  auto read = [read = std::move(operation.Read), content = std::move(content)] {
    try {
      content.Complete(read());
    } catch (...) {
      content.Fail(std::current_exception());
    }
  };
  _workers.Run(std::move(read));
  co_await task.Ended();
  ++group->ended;
  operation.OnCompleted(task);
}

float AsyncLoader::AsyncGroupLoadProgress(std::string_view asyncTaskName) const {
  const auto found = _loadingGroups.find(asyncTaskName);
  if (found == _loadingGroups.end()) return 1;
  const Group& group = *found->second;
  return static_cast<float>(group.ended) / static_cast<float>(group.operations);
}

}  // namespace assets
