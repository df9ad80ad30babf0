#pragma once

#include "engine/core/json.h"

namespace metagame {

// The configuration documents of one download, each {"code", "msg", "content", "hash"}.
class IMetagameConfigLoader {
 public:
  virtual ~IMetagameConfigLoader() = default;
  // Throws core::OutOfRange if not loaded.
  virtual const json::Value& GetConfig(const std::string& configType) const = 0;
};

// Keeps each document in the installation's cache, so that only changed ones are downloaded. Use one loader
// for each download.
class MetagameConfigLoader final : public IMetagameConfigLoader {
 public:
  explicit MetagameConfigLoader(const std::vector<std::string>& configTypes);

  // The hash of the cached copy. Empty if there is no usable one.
  const std::string& GetHash(const std::string& configType) const;
  const json::Value& GetConfig(const std::string& configType) const override;

  void LoadConfig(const std::string& configType, const json::Value& configData);  // and caches it
  void LoadLocalConfig(const std::string& configType);                            // the cached copy
  void LoadOfflineConfig(const std::string& configType);  // the document that came with the program, if any

  // Makes the next download fetch all documents again, even those with intact copies.
  static void ForgetHashes();

  // Installations with equal hashes play by the same cards. Replays store the hash.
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
  // Merges the contents of these documents into one. If a key repeats, the last one counts.
  static json::Value MergeConfigs(const std::vector<std::string>& configTypes,
                                  const IMetagameConfigLoader& configLoader);
};

}  // namespace metagame
