#include "backend/documents.h"

#include "backend/references.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "foundation/network/tarrow_codes.h"
#include "foundation/security/crypto.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::MetagameConfigCollection;

namespace {

struct Loaded final : metagame::IMetagameConfigLoader {
  const json::Value& GetConfig(const std::string& name) const override { return documents.at(name); }
  std::map<std::string, json::Value> documents;
};

}  // namespace

Documents::Documents(std::filesystem::path folder)
    : _folder(std::move(folder)),
      _configNames(metagame::DownloadableConfigs::Load().GetAllConfigs()),
      _configsWritten(ConfigsWritten()) {
  Load();
}

Documents::Document Documents::Read(const std::filesystem::path& path) {
  std::error_code missing;
  const auto written = std::filesystem::last_write_time(path, missing);
  const auto text = core::ReadFile(path);
  if (missing || !text) throw core::OutOfRange("there is no " + path.string());
  return {written, json::Parse(*text, path.string()), foundation::ToHex(foundation::Sha1(*text))};
}

void Documents::Load() {
  std::map<std::string, Document> documents;
  Loaded loaded;
  for (const std::string& name : _configNames) {
    const Document& document = documents[name] = Read(FileOf(name));
    loaded.documents[name] = json::Object({{"hash", document.hash}, {"content", document.content}});
  }
  const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  configuration->UpdateRemoteConfiguration(
      configuration::RemoteConfiguration::FromJson(Content("remote_config")));
  const auto configs = std::make_shared<MetagameConfigCollection>();
  configs->UpdateConfigs(loaded, metagame::DownloadableConfigs::Load(), configuration);
  for (const auto& [name, document] : documents) CheckReferences(name, document.content, *configs);
  _configDocuments = std::move(documents);
  _configs = configs;
  _configuration = configuration;
}

std::vector<std::filesystem::file_time_type> Documents::ConfigsWritten() const {
  std::vector<std::filesystem::file_time_type> written;
  std::error_code missing;
  for (const std::string& name : _configNames)
    written.push_back(std::filesystem::last_write_time(FileOf(name), missing));
  written.push_back(
      std::filesystem::last_write_time(FileOf("remote_config"), missing));  // has their switches
  return written;
}

void Documents::Refresh() {
  auto written = ConfigsWritten();
  if (written == std::exchange(_configsWritten, written)) return;
  try {
    Load();
  } catch (const core::Error& error) {
    logging::Error(error, "The documents' changes aren't taken over");
  }
}

const Documents::Document* Documents::Find(const std::string& name) const {
  const auto config = _configDocuments.find(name);
  if (config != _configDocuments.end()) return &config->second;
  // Names come from outside and become part of a path.
  const auto isPlain = [](char c) { return std::isalnum(static_cast<uint8_t>(c)) || c == '_' || c == '-'; };
  if (name.empty() || !std::ranges::all_of(name, isPlain)) return nullptr;
  std::error_code missing;
  const auto written = std::filesystem::last_write_time(FileOf(name), missing);
  if (missing) return nullptr;
  Document& document = _others[name];
  if (document.written != written) document = Read(FileOf(name));
  return &document;
}

json::Value Documents::Get(const std::string& name, std::string_view knownHash) const {
  const Document* document = Find(name);
  if (!document)
    return json::Object({{"code", TarrowCodes::NotFound},
                         {"msg", "no document " + name},
                         {"content", json::Object()},
                         {"hash", ""}});
  const bool isKnown = document->hash == knownHash;
  return json::Object({{"code", isKnown ? TarrowCodes::NotModified : TarrowCodes::OK},
                       {"msg", ""},
                       {"content", isKnown ? json::Object() : document->content},
                       {"hash", document->hash}});
}

json::Value Documents::Content(const std::string& name) const {
  const Document* document = Find(name);
  return document ? document->content : json::Object();
}

}  // namespace backend
