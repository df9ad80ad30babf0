#include "metagame/model/metagame_config_loader.h"

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "foundation/network/tarrow_codes.h"
#include "foundation/security/crypto.h"

namespace metagame {

namespace {

std::filesystem::path FileOf(const std::string& configType, const char* ending) {
  return core::Folders::Data() / "cache" / (configType + ending);
}

const json::Value& Find(const std::map<std::string, json::Value>& documents, const std::string& configType) {
  const auto found = documents.find(configType);
  if (found == documents.end()) throw core::OutOfRange("the configuration " + configType + " isn't loaded");
  return found->second;
}

// Returns the document that came with the program, in the form in which the back end would send it.
std::optional<json::Value> ShippedDocument(const std::string& configType) {
  const auto file = core::Folders::Content() / "metagame" / (configType + ".json");
  if (!std::filesystem::exists(file)) return std::nullopt;
  return json::Object(
      {{"code", foundation::TarrowCodes::OK}, {"msg", ""}, {"content", json::ParseFile(file)}, {"hash", ""}});
}

// Returns the copy of the last download. Null if there is none, or if it is damaged.
std::optional<json::Value> CachedDocument(const std::string& configType) {
  const auto data = core::ReadFile(FileOf(configType, "-data"));
  if (!data) return std::nullopt;
  try {
    json::Value document = json::Parse(*data, configType);
    if (document.IsObject()) return document;
    logging::Warning("The cached configuration {name} is damaged", {configType});
  } catch (const core::Error& error) {
    logging::Warning("The cached configuration {name} is damaged: {reason}", {configType, error.what()});
  }
  return std::nullopt;
}

// Leaves out prices of upgrades, as they don't change a match.
std::string RemoveNonGameplayFieldsFromConfig(json::Value document) {
  if (!document.IsObject()) return json::Write(document);
  document.Remove("hash");
  if (json::Value content = document["content"]; content.IsObject()) {
    const json::Value original = content;
    for (const auto& [id, item] : original.Members()) {
      if (!item["metagame"].Contains("upgrades")) continue;
      json::Value changed = item, info = item["metagame"];
      info.Remove("upgrades");
      changed.Set("metagame", info);
      content.Set(id, changed);
    }
    document.Set("content", content);
  }
  return json::Write(document);
}

std::string GenerateHash(const std::string& text) {
  std::string ascii;
  for (const char c : text)
    if (const auto byte = static_cast<uint8_t>(c); byte < 0x80)
      ascii += c;
    else if (byte >= 0xC0)  // the first byte of a UTF-8 character
      ascii += '?';
  return foundation::ToHex(foundation::Md5(ascii));
}

}  // namespace

MetagameConfigLoader::MetagameConfigLoader(const std::vector<std::string>& configTypes) {
  for (const std::string& configType : configTypes) {
    Cached& cached = _cached[configType] = {};
    const auto hash = core::ReadFile(FileOf(configType, "-hash"));
    // A damaged copy must not have a hash, or the back end would never send another one.
    if (auto document = hash ? CachedDocument(configType) : std::nullopt)
      cached = {*hash, *std::move(document)};
  }
}

const std::string& MetagameConfigLoader::GetHash(const std::string& configType) const {
  const auto found = _cached.find(configType);
  if (found == _cached.end()) throw core::OutOfRange("the configuration " + configType + " isn't expected");
  return found->second.hash;
}

const json::Value& MetagameConfigLoader::GetConfig(const std::string& configType) const {
  return Find(_configDatas, configType);
}

void MetagameConfigLoader::LoadConfig(const std::string& configType, const json::Value& configData) {
  const std::string hash = configData["hash"].Text();
  _configDatas[configType] = configData;
  // The hash's file exists only while the copy's file belongs to it. If the disk is full there is no hash,
  // and the next start downloads the document again.
  try {
    std::filesystem::create_directories(FileOf("", "").parent_path());
    std::filesystem::remove(FileOf(configType, "-hash"));
    core::ReplaceFile(FileOf(configType, "-data"), json::Write(configData));
    core::ReplaceFile(FileOf(configType, "-hash"), hash);
  } catch (const std::exception& error) {
    logging::Warning("The configuration {name} can't be cached: {reason}", {configType, error.what()});
  }
}

void MetagameConfigLoader::LoadLocalConfig(const std::string& configType) {
  const auto cached = _cached.find(configType);
  if (cached == _cached.end() || !cached->second.document.IsObject())
    throw core::InvalidOperation("there is no cached configuration " + configType);
  _configDatas[configType] = cached->second.document;
}

void MetagameConfigLoader::LoadOfflineConfig(const std::string& configType) {
  if (auto document = ShippedDocument(configType)) _configDatas[configType] = *std::move(document);
}

void MetagameConfigLoader::ForgetHashes() {
  std::error_code none;  // the folder doesn't exist if there are no copies
  for (const auto& file : std::filesystem::directory_iterator(FileOf("", "").parent_path(), none))
    if (file.path().filename().string().ends_with("-hash")) std::filesystem::remove(file, none);
}

std::string MetagameConfigLoader::GetGameplayConfigHash() {
  std::string text;
  for (const char* name :
       {"characters", "racquets", "coaches", "exercises", "grips", "shoes", "trainers", "strings"}) {
    auto document = CachedDocument(name);
    if (!document) document = ShippedDocument(name);
    if (document) text += RemoveNonGameplayFieldsFromConfig(*std::move(document));
  }
  return GenerateHash(text);
}

json::Value MetagameConfigHelper::MergeConfigs(const std::vector<std::string>& configTypes,
                                               const IMetagameConfigLoader& configLoader) {
  json::Value result = json::Object(), merged = json::Object();
  for (const std::string& configType : configTypes) {
    const json::Value& document = configLoader.GetConfig(configType);
    if (const json::Value* content = document.Find("content"))
      for (const auto& [key, value] : content->Members())
        merged.Set(key, value.IsObject() ? value : json::Value());
    else
      logging::Error("Bad config for type {configType}, content is expected", {configType});
    for (const char* key : {"code", "msg", "hash"})
      if (const json::Value* value = document.Find(key)) result.Set(key, *value);
  }
  result.Set("content", merged);
  return result;
}

}  // namespace metagame
