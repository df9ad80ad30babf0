#include "assets/bundles/bundle_cache.h"

#include "engine/core/files.h"
#include "engine/core/log.h"

namespace assets {

namespace fs = std::filesystem;

BundleCache::BundleCache(fs::path folder) : _folder(std::move(folder)) {
  fs::create_directories(_folder);
  for (const auto& bundle : fs::directory_iterator(_folder)) {
    if (!bundle.is_directory()) continue;
    for (const auto& version : fs::directory_iterator(bundle)) {
      const std::string hash = version.path().filename();
      if (!version.is_regular_file()) continue;
      if (hash.find('.') == hash.npos)
        _index[bundle.path().filename()][hash] = {version.file_size(), version.last_write_time(), {}};
      else
        fs::remove(version);  // incomplete: the program ended while writing it
    }
  }
}

fs::path BundleCache::PathOf(std::string_view cacheName, std::string_view hash) const {
  return _folder / cacheName / hash;
}

BundleCache::File* BundleCache::Find(const CachedAssetBundle& bundle) {
  const auto versions = _index.find(bundle.CacheName);
  if (versions == _index.end()) return nullptr;
  const auto file = versions->second.find(bundle.Hash);
  if (file == versions->second.end()) return nullptr;
  if (file->second.size > 0 || !file->second.user.expired()) return &file->second;
  versions->second.erase(file);
  return nullptr;
}

std::optional<std::string> BundleCache::Read(const CachedAssetBundle& bundle) {
  File* const file = Find(bundle);
  if (!file) return std::nullopt;
  const fs::path path = PathOf(bundle.CacheName, bundle.Hash);
  auto content = core::ReadFile(path);
  if (!content) {  // the player may have deleted the file
    Delete(bundle);
    return std::nullopt;
  }
  file->usedAt = fs::file_time_type::clock::now();
  std::error_code readOnly;
  fs::last_write_time(path, file->usedAt, readOnly);
  return content;
}

core::Task<> BundleCache::Store(CachedAssetBundle bundle, std::string content,
                                std::weak_ptr<const void> user) {
  const std::string name(bundle.CacheName), hash(bundle.Hash);
  const uint64_t size = content.size();
  core::CompletionSource<> written;
  const auto task = written.GetTask();
  auto write = [path = PathOf(name, hash), content = std::move(content), written = std::move(written)] {
    try {
      fs::create_directories(path.parent_path());
      core::ReplaceFile(path, content);
      written.Complete();
    } catch (...) {
      written.Fail(std::current_exception());
    }
  };
  _workers.Run(std::move(write));  // a slow disk must not hold up frames
  co_await task.Ended();
  if (!task.HasSucceeded())
    logging::Warning("{bundle} can't be stored, and comes anew after the next start", {name});
  _index[name][hash] = {task.HasSucceeded() ? size : 0, fs::file_time_type::clock::now(), std::move(user)};
  MakeRoom();
}

void BundleCache::KeepFor(const CachedAssetBundle& bundle, std::weak_ptr<const void> user) {
  if (File* const file = Find(bundle)) file->user = std::move(user);
}

std::vector<std::string> BundleCache::CacheNames() const {
  std::vector<std::string> names;
  for (const auto& [name, versions] : _index) names.push_back(name);
  return names;
}

void BundleCache::Delete(std::string_view cacheName) {
  const auto found = _index.find(cacheName);
  if (found == _index.end()) return;
  std::error_code gone;
  fs::remove_all(_folder / cacheName, gone);
  _index.erase(found);
}

void BundleCache::Delete(const CachedAssetBundle& bundle) {
  const auto versions = _index.find(bundle.CacheName);
  if (versions == _index.end()) return;
  const auto file = versions->second.find(bundle.Hash);
  if (file == versions->second.end()) return;
  std::error_code gone;
  fs::remove(PathOf(versions->first, file->first), gone);
  versions->second.erase(file);
  if (versions->second.empty()) _index.erase(versions);
}

void BundleCache::DeleteOtherVersions(const CachedAssetBundle& bundle) {
  const auto versions = _index.find(bundle.CacheName);
  if (versions == _index.end()) return;
  std::vector<std::string> others;
  for (const auto& [hash, file] : versions->second)
    if (hash != bundle.Hash) others.push_back(hash);
  for (const std::string& hash : others) Delete(CachedAssetBundle{bundle.CacheName, hash});
}

void BundleCache::SetMaximumSize(uint64_t bytes) {
  _maximumSize = bytes;
  MakeRoom();
}

void BundleCache::MakeRoom() {
  uint64_t size = 0;
  std::vector<std::tuple<fs::file_time_type, std::string, std::string, uint64_t>> unused;
  for (const auto& [name, versions] : _index)
    for (const auto& [hash, file] : versions) {
      size += file.size;
      if (file.user.expired()) unused.emplace_back(file.usedAt, name, hash, file.size);
    }
  if (size <= _maximumSize) return;
  std::ranges::sort(unused);
  for (const auto& [usedAt, name, hash, bytes] : unused) {
    if (size <= _maximumSize) return;
    Delete(CachedAssetBundle{name, hash});
    size -= bytes;
  }
}

}  // namespace assets
