#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "engine/core/workers.h"

namespace assets {

// Reads groups of files on other threads. Loading bars ask for a group's progress by its name.
class AsyncLoader : public core::Object {
 public:
  struct AsyncOperationData {
    std::function<json::Value()> Read;  // on another thread
    std::function<void(const core::Task<json::Value>&)> OnCompleted;
  };

  // A name is free again once its group has ended.
  core::Task<> LoadAssetBundlesAsync(std::string asyncTaskName, std::vector<AsyncOperationData> operations);
  float AsyncGroupLoadProgress(std::string_view asyncTaskName) const;  // 1: no such group is loading

 private:
  struct Group {
    size_t operations = 0, ended = 0;
  };
  core::Task<> Run(AsyncOperationData operation, std::shared_ptr<Group> group);

  std::map<std::string, std::shared_ptr<Group>, std::less<>> _loadingGroups;
  core::Workers _workers;
};

}  // namespace assets
