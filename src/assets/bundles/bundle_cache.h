#pragma once

#include "assets/bundles/asset_bundle_info.h"
#include "engine/core/task.h"
#include "engine/core/workers.h"

namespace assets {

// Downloaded bundles, stored in a folder as <cache name>/<hash>. If they take too much space, the least
// recently used ones are deleted. The index is in memory, because every load needs it.
class BundleCache : public core::Object {
 public:
  explicit BundleCache(std::filesystem::path folder);

  bool Holds(const CachedAssetBundle& bundle) { return Find(bundle) != nullptr; }
  std::optional<std::string> Read(const CachedAssetBundle& bundle);  // nullopt if the file is gone
  // If the bundle can't be written, such as to a full disk, it counts as stored while `user` is alive.
  core::Task<> Store(CachedAssetBundle bundle, std::string content, std::weak_ptr<const void> user = {});
  // Doesn't delete the bundle to save space while `user` is alive.
  void KeepFor(const CachedAssetBundle& bundle, std::weak_ptr<const void> user);

  std::vector<std::string> CacheNames() const;
  void Delete(std::string_view cacheName);
  void Delete(const CachedAssetBundle& bundle);
  void DeleteOtherVersions(const CachedAssetBundle& bundle);
  void SetMaximumSize(uint64_t bytes);

 private:
  struct File {
    uint64_t size = 0;  // 0: it couldn't be written
    std::filesystem::file_time_type usedAt;
    std::weak_ptr<const void> user;
  };
  using Versions = std::map<std::string, File, std::less<>>;  // by hash

  File* Find(const CachedAssetBundle& bundle);
  std::filesystem::path PathOf(std::string_view cacheName, std::string_view hash) const;
  void MakeRoom();

  const std::filesystem::path _folder;
  std::map<std::string, Versions, std::less<>> _index;
  uint64_t _maximumSize = UINT64_MAX;
  core::Workers _workers;
};

}  // namespace assets
