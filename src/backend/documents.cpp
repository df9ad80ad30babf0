#include "backend/documents.h"

#include "backend/references.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/unknown_members.h"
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

Documents::Documents(std::filesystem::path folder, std::chrono::milliseconds pause)
    : _folder(std::move(folder)), _pause(pause), _written(FindFiles()), _taken(_written), _set(Load()) {}

Documents::Written Documents::FindFiles() const {
  Written files;
  std::error_code missing;
  for (const auto& file : std::filesystem::directory_iterator(_folder, missing))
    if (file.path().extension() == ".json") files[file.path().stem()] = file.last_write_time(missing);
  return files;
}

// Back ends of one process, as tests have them, share what was read last.
std::shared_ptr<const Documents::Set> Documents::Load() const {
  static std::mutex mutex;
  static std::filesystem::path folder;
  static std::shared_ptr<const Set> set;
  const std::scoped_lock lock(mutex);
  const Set* const former = folder == _folder ? set.get() : nullptr;
  if (!former || former->written != _written) {
    set = std::make_shared<const Set>(Read(former));
    folder = _folder;
  }
  return set;
}

Documents::Document Documents::ReadDocument(const std::filesystem::path& file) {
  const auto text = core::ReadFile(file);
  if (!text) throw core::OutOfRange("there is no " + file.string());
  return {json::Parse(*text, file.string()), foundation::ToHex(foundation::Sha1(*text))};
}

Documents::Set Documents::Read(const Set* former) const {
  Set set{.written = _written};
  Loaded loaded;
  for (const auto& [name, written] : _written) {
    const bool isKnown = former && former->written.contains(name) && former->written.at(name) == written;
    const Document& document = set.documents[name] =
        isKnown ? former->documents.at(name) : ReadDocument(_folder / (name + ".json"));
    loaded.documents[name] = json::Object({{"hash", document.hash}, {"content", document.content}});
  }
  const metagame::DownloadableConfigs names = metagame::DownloadableConfigs::Load();
  for (const std::string& name : names.GetAllConfigs())
    if (!_written.contains(name))
      throw core::OutOfRange("there is no " + (_folder / (name + ".json")).string());
  const json::UnknownMembers unknown;
  const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  const auto settings = set.documents.find("remote_config");
  configuration->UpdateRemoteConfiguration(configuration::RemoteConfiguration::FromJson(
      settings == set.documents.end() ? json::Object() : settings->second.content));
  const auto configs = std::make_shared<MetagameConfigCollection>();
  configs->UpdateConfigs(loaded, names, configuration);
  CheckMembers(unknown.places);
  for (const auto& [name, document] : set.documents) CheckReferences(name, document.content, *configs);
  set.configs = configs;
  set.configuration = configuration;
  return set;
}

std::string Documents::VersionForClients() const {
  constexpr std::string_view hidden[] = {"client_versions", "matchmaking",      "new_player",
                                         "population",      "redemption_codes", "seasoned_player"};
  std::string version;
  for (const auto& [name, document] : _set->documents)
    if (std::ranges::find(hidden, name) == std::end(hidden)) version += document.hash;
  return version;
}

void Documents::Refresh(const std::function<void()>& check) {
  const auto now = std::chrono::steady_clock::now();
  if (now < _nextLook) return;
  _nextLook = now + _pause;
  Written written = FindFiles();
  if (written == _written) return;
  _written = std::move(written);
  const auto former = _set;
  try {
    _set = Load();
    check();
    _taken = _written;
  } catch (const std::exception& error) {
    _set = former;
    logging::Error(error, "The changes of {documents} aren't taken over", {ListChanges()});
  }
}

void Documents::CheckOnce(const std::function<void()>& check) const {
  if (*_set->isSound) return;
  check();
  *_set->isSound = true;
}

std::string Documents::ListChanges() const {
  std::vector<std::string> names;
  for (const auto& [name, written] : _written)
    if (const auto taken = _taken.find(name); taken == _taken.end() || taken->second != written)
      names.push_back(name);
  for (const auto& [name, written] : _taken)
    if (!_written.contains(name)) names.push_back(name);
  return core::Join(names, ", ");
}

json::Value Documents::Get(const std::string& name, std::string_view knownHash) const {
  const auto found = _set->documents.find(name);
  if (found == _set->documents.end())
    return json::Object({{"code", TarrowCodes::NotFound},
                         {"msg", "no document " + name},
                         {"content", json::Object()},
                         {"hash", ""}});
  const Document& document = found->second;
  const bool isKnown = document.hash == knownHash;
  return json::Object({{"code", isKnown ? TarrowCodes::NotModified : TarrowCodes::OK},
                       {"msg", ""},
                       {"content", isKnown ? json::Object() : document.content},
                       {"hash", document.hash}});
}

json::Value Documents::Content(const std::string& name) const {
  const auto found = _set->documents.find(name);
  return found == _set->documents.end() ? json::Object() : found->second.content;
}

}  // namespace backend
