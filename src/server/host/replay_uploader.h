#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"
#include "foundation/security/storage_key.h"
#include "server/host/replay_address.h"

namespace server {

// Where replays are kept.
class IReplayUploader {
 public:
  virtual ~IReplayUploader() = default;
  virtual std::string BuildReplayUrl(const std::string& fileName) const = 0;
  // Doesn't wait: `write` makes the file on another thread. A failure is only logged.
  virtual void Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) = 0;
  virtual bool IsIdle() const = 0;  // nothing is on its way
};

// Stores replays in a bucket of the object storage, for everybody to read. Each replay has a
// file in `folder` until it is stored. While the storage can't be reached or denies access, the upload is
// repeated. If this server ends first, the next one that uses the folder continues.
//
// Without a `key`, the uploader signs with the one that a back end of this installation has made. It is read
// for each attempt, because that back end may start later.
class ReplayUploader final : public IReplayUploader {
 public:
  ReplayUploader(const std::string& bucket, std::optional<foundation::StorageKey> key,
                 std::filesystem::path folder);
  std::string BuildReplayUrl(const std::string& fileName) const override;
  void Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) override;
  bool IsIdle() const override { return _bucket->pending == 0; }

 private:
  struct Bucket {
    const std::optional<foundation::StorageKey> key;
    const std::filesystem::path folder;
    const ReplayFolder storage;
    std::atomic<int32_t> pending = 0;
  };
  static core::Task<> Store(std::shared_ptr<Bucket> bucket, std::string fileName, std::string content);

  const std::shared_ptr<Bucket> _bucket;  // running uploads keep it alive
  core::Workers _workers;
};

// Stores replays in a folder of this machine.
class LocalReplayUploader final : public IReplayUploader {
 public:
  explicit LocalReplayUploader(std::filesystem::path folder) : _folder(std::move(folder)) {}
  std::string BuildReplayUrl(const std::string& fileName) const override { return _folder / fileName; }
  void Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) override;
  bool IsIdle() const override { return _pending == 0; }

 private:
  const std::filesystem::path _folder;
  std::atomic<int32_t> _pending = 0;
  core::Workers _workers;
};

}  // namespace server
