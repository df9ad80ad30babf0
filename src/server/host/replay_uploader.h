#pragma once

namespace server {

// Where replays are kept.
class IReplayUploader {
 public:
  virtual ~IReplayUploader() = default;
  virtual std::string BuildReplayUrl(const std::string& fileName) const = 0;
  // Doesn't wait: `write` makes the file on another thread.
  virtual void Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) = 0;
};

}  // namespace server
