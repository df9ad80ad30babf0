#pragma once

#include "engine/core/json.h"

namespace metagame {

// The configuration documents of one download, each {"code", "msg", "content", "hash"}.
class IMetagameConfigLoader {
 public:
  virtual ~IMetagameConfigLoader() = default;
  virtual const json::Value& GetConfig(
      const std::string& configType) const = 0;  // core::OutOfRange: not loaded
};

// Keeps each document in the installation's cache, so that only what has changed is downloaded. One loader
// serves one download.
class MetagameConfigLoader final : public IMetagameConfigLoader {
 public:
  explicit MetagameConfigLoader(const std::vector<std::string>& configTypes);

  // Of the cached copy; empty when there is none that could be used.
  const std::string& GetHash(const std::string& configType) const;
  const json::Value& GetConfig(const std::string& configType) const override;

  void LoadConfig(const std::string& configType, const json::Value& configData);  // a new copy
  void LoadLocalConfig(const std::string& configType);                            // the cached copy
  void LoadOfflineConfig(const std::string& configType);  // what came with the program, if anything

  // The next download brings all documents anew, also those whose copies look sound.
  static void ForgetHashes();

  // Two installations with the same one play by the same cards. Replays hold it.
  static std::string GetGameplayConfigHash();

 private:
  struct Cached {
    std::string hash;
    json::Value document;
  };
  std::map<std::string, Cached> _cached;
  std::map<std::string, json::Value> _configDatas;
};

struct MetagameConfigHelper {
  // One document with the contents of all of these; of equal keys the last one holds.
  static json::Value MergeConfigs(const std::vector<std::string>& configTypes,
                                  const IMetagameConfigLoader& configLoader);
};

}  // namespace metagame
