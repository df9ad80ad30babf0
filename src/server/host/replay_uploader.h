#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"
#include "foundation/security/request_signer.h"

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

// In a bucket of the object storage, for everybody to read. While the storage is away or takes none, replays wait for it: each
// has a file in the folder until it is stored, so that a server that ends leaves the rest to the next one.
class ReplayUploader final : public IReplayUploader {
 public:
  ReplayUploader(const std::string& bucket, std::string accessKey, std::string secretKey,
                 std::filesystem::path folder);
  std::string BuildReplayUrl(const std::string& fileName) const override;
  void Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) override;
  bool IsIdle() const override { return _bucket->pending == 0; }

 private:
  struct Bucket {
    foundation::RequestSigner signer;
    const std::filesystem::path folder;
    std::string scheme, host;  // the host with its port
    std::atomic<int32_t> pending = 0;
  };
  static core::Task<> Store(std::shared_ptr<Bucket> bucket, std::string fileName, std::string content);

  const std::shared_ptr<Bucket> _bucket;  // what is on its way holds on to it
  core::Workers _workers;
};

// In a folder of this machine.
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
