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

// Documents that clients never load. The newest version counts for all players.
constexpr std::string_view kShared[] = {"client_versions", "matchmaking",      "new_player",
                                        "population",      "redemption_codes", "seasoned_player"};

// The settings take effect at once, even if they name a tour that waits for the next start of the back end.
// So only Load, which has all the latest documents, checks the settings' references.
constexpr const char* kSettings = "remote_config";

// Documents on which opponents and the match server must agree. They only change when the back end starts.
constexpr std::string_view kMatchDocuments[] = {
    "attributes",  "boosters", "bots",      "characters",      "club_league", "club_slam",
    "coaches",     "events",   "exercises", "grips",           "leagues",     "matches",
    "party_match", "racquets", "shoes",     "signature_moves", "skins",       "strings",
    "titles",      "tokens",   "tours",     "trainers"};

std::string HashOf(std::string_view text) { return foundation::ToHex(foundation::Sha1(text)); }

template <size_t Size>
bool IsAmong(const std::string_view (&names)[Size], std::string_view name) {
  return std::ranges::find(names, name) != std::end(names);
}

json::Value ContentOf(const DocumentFiles& documents, const std::string& name) {
  const auto found = documents.find(name);
  return found == documents.end() ? json::Object() : found->second.content;
}

json::Value ContentsOf(const DocumentFiles& documents) {
  json::Value contents = json::Object();
  for (const auto& [name, document] : documents) contents.Set(name, document.content);
  return contents;
}

}  // namespace

Documents::Documents(std::filesystem::path folder, std::chrono::milliseconds pause,
                     std::filesystem::path kept)
    : _folder(std::move(folder)),
      _pause(pause),
      _kept(std::move(kept)),
      _written(FindFiles()),
      _newest(LoadOrRestore()) {}

std::shared_ptr<const Documents::Set> Documents::LoadOrRestore() try {
  return Load();
} catch (const std::exception&) {
  auto former = ReadKept();
  if (!former) throw;
  _mistake = std::current_exception();
  return former;
}

std::shared_ptr<const Documents::Set> Documents::ReadKept() const try {
  auto files = _kept.Read();
  if (!files) return nullptr;
  // This release may need documents that the kept state doesn't have yet.
  for (const auto& [name, written] : _written)
    if (!files->contains(name)) try {
        (*files)[name] = ReadDocument(_folder / (name + ".json"));
      } catch (const std::exception&) {  // the new document has the mistake: do without it
      }
  return std::make_shared<const Set>(Parse(*std::move(files)));
} catch (const std::exception&) {
  return nullptr;
}

void Documents::Begin(const std::function<void()>& check) {
  if (!_mistake) {
    const auto kept = ReadKept();
    try {
      if (kept && _kept.HaveEndedBackEnd(_newest->documents))
        throw core::InvalidOperation(
            "the back end ended twice while it checked them. Once any document is saved, it tries again");
      check();
      if (kept) CheckNothingIsGone(ContentsOf(kept->documents), ContentsOf(_newest->documents));
      _validSet = _newest;
      return;
    } catch (const std::exception&) {
      if (!kept) throw;
      _mistake = std::current_exception();
      _newest = kept;
    }
  }
  try {
    std::rethrow_exception(_mistake);
  } catch (const std::exception& error) {
    logging::Error(error,
                   "The documents have a mistake. Until it is mended, the last ones without any hold, which "
                   "differ in {documents}",
                   {ListChanges()});
  }
}

void Documents::Keep() {
  if (const auto sound = std::exchange(_validSet, nullptr)) _kept.Write(sound->documents);
}

Documents::Written Documents::FindFiles() const {
  Written files;
  std::error_code missing;
  for (const auto& file : std::filesystem::directory_iterator(_folder, missing))
    if (file.path().extension() == ".json") files[file.path().stem()] = file.last_write_time(missing);
  return files;
}

// Several back ends in one process, as in tests, share the documents that were read last.
std::shared_ptr<const Documents::Set> Documents::Load() const {
  static std::mutex mutex;
  static std::filesystem::path folder;
  static std::shared_ptr<const Set> set;
  const std::scoped_lock lock(mutex);
  const Set* const former = folder == _folder ? set.get() : nullptr;
  if (!former || former->written != _written) {
    Set fresh = ParseAndCheck(ReadFiles(former));
    CheckReferences(kSettings, ContentOf(fresh.documents, kSettings), *fresh.configs,
                    ContentOf(fresh.documents, "titles"));
    fresh.written = _written;
    set = std::make_shared<const Set>(std::move(fresh));
    folder = _folder;
  }
  return set;
}

DocumentFile Documents::ReadDocument(const std::filesystem::path& file) {
  const auto text = core::ReadFile(file);
  if (!text) throw core::OutOfRange("there is no " + file.string());
  return {json::Parse(*text, file.string()), HashOf(*text)};
}

DocumentFiles Documents::ReadFiles(const Set* former) const {
  DocumentFiles files;
  for (const auto& [name, written] : _written) {
    const bool isKnown = former && former->written.contains(name) && former->written.at(name) == written;
    files[name] = isKnown ? former->documents.at(name) : ReadDocument(_folder / (name + ".json"));
  }
  return files;
}

Documents::Set Documents::ParseAndCheck(DocumentFiles files) const {
  const json::UnknownMembers unknown;
  Set set = Parse(std::move(files));
  CheckMembers(unknown.places);
  const json::Value titles = ContentOf(set.documents, "titles");
  for (const auto& [name, document] : set.documents) {
    CheckAmounts(name, document.content);  // first, as a price that is written as text isn't a wrong id
    if (name != kSettings) CheckReferences(name, document.content, *set.configs, titles);  // see kSettings
    CheckShown(name, document.content, *set.configs, titles);
    CheckLevels(name, document.content);
  }
  return set;
}

Documents::Set Documents::Parse(DocumentFiles files) const {
  Set set{.documents = std::move(files)};
  Loaded loaded;
  std::string contents;  // without formatting: reformatting a document doesn't change the version
  for (const auto& [name, document] : set.documents) {
    loaded.documents[name] = json::Object({{"hash", document.hash}, {"content", document.content}});
    if (!IsAmong(kShared, name)) contents += json::Write(document.content);
  }
  set.version = HashOf(contents);
  const metagame::DownloadableConfigs names = metagame::DownloadableConfigs::Load();
  for (const std::string& name : names.GetAllConfigs())
    if (!set.documents.contains(name))
      throw core::OutOfRange("there is no " + (_folder / (name + ".json")).string());
  const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  configuration->UpdateRemoteConfiguration(
      configuration::RemoteConfiguration::FromJson(ContentOf(set.documents, kSettings)));
  const auto configs = std::make_shared<MetagameConfigCollection>();
  configs->UpdateConfigs(loaded, names, configuration);
  set.configs = configs;
  set.configuration = configuration;
  return set;
}

const configuration::RemoteConfiguration& Documents::Settings() const {
  return Current().configuration->RemoteConfiguration();
}

std::shared_ptr<const std::string> Documents::RetainVersion(const std::string& version, int64_t now) {
  constexpr int64_t day = 86'400;
  const auto named = _retained.find(version);
  const bool isLent =
      named != _retained.end() && (!named->second.replaced || now - *named->second.replaced < day);
  const std::string& known = isLent ? version : _newest->version;
  RetainedVersion& retained = _retained.try_emplace(known, RetainedVersion{_newest}).first->second;
  auto name = retained.version.lock();
  if (!name) retained.version = name = std::make_shared<const std::string>(known);
  retained.lastUse = now;
  return name;
}

void Documents::Forget(int64_t now) {
  constexpr int64_t patience = 3600;  // seconds; phones disconnect whenever another app is on screen
  for (auto& [version, retained] : _retained) {
    if (!retained.version.expired()) retained.lastUse = now;
    if (version == _newest->version)
      retained.replaced.reset();
    else if (!retained.replaced)
      retained.replaced = now;
  }
  std::erase_if(_retained, [&](const auto& entry) { return now - entry.second.lastUse > patience; });
}

Documents::Reading::Reading(Documents& documents, const std::string& version)
    : _documents(documents), _former(documents._read) {
  const auto retained = documents._retained.find(version);
  const bool isFormer = retained != documents._retained.end() && version != documents._newest->version;
  documents._read = isFormer ? retained->second.set : nullptr;
}

Documents::Reading::Reading(Documents& documents, const json::Value& others)
    : _documents(documents), _former(documents._read) {
  if (!others.IsNull()) documents._read = documents.With(others);
}

std::shared_ptr<const Documents::Set> Documents::With(const json::Value& others) const {
  Set set = Current();
  const auto configs = std::make_shared<MetagameConfigCollection>(*set.configs);
  for (const auto& [name, content] : others.Members()) set.documents[name].content = content;
  const auto read = [&](auto& config, const char* name, const auto&... given) {
    if (!others.Contains(name)) return;
    config = std::make_shared<typename std::decay_t<decltype(config)>::element_type>(given...);
    config->UpdateConfig(json::Object({{"content", others[name]}}));
  };
  read(configs->PiggyBankConfig, "piggy_bank");
  read(configs->CoinsPiggyBankConfig, "coins_piggy_bank");
  read(configs->ChampionBadgeConfig, "champion_badge", set.configuration);
  set.configs = configs;
  set.made = std::make_shared<Made>();
  return std::make_shared<const Set>(std::move(set));
}

json::Value Documents::Once(const std::string& name, const std::function<json::Value()>& make) const {
  Made& made = *Current().made;
  {
    const std::scoped_lock lock(made.mutex);
    if (const auto known = made.values.find(name); known != made.values.end()) return known->second;
  }
  json::Value value = make();
  const std::scoped_lock lock(made.mutex);
  return made.values.try_emplace(name, std::move(value)).first->second;
}

bool Documents::Refresh(const std::function<void()>& check) {
  const auto now = std::chrono::steady_clock::now();
  if (now < _nextCheck) return false;
  _nextCheck = now + _pause;
  Written written = FindFiles();
  if (written == _written) return false;
  const bool hadMistake = _mistake != nullptr;
  _written = std::move(written);
  const auto former = _newest;
  try {
    _newest = Load();
    check();
    CheckNothingIsGone(ContentsOf(former->documents), ContentsOf(_newest->documents));
    _mistake = nullptr;
    _validSet = _newest;
  } catch (const std::exception& error) {
    _mistake = std::current_exception();
    _newest = former;
    logging::Error(error, "The changes of {documents} aren't taken over", {ListChanges()});
    return false;
  }
  const std::shared_ptr<const Set> edited = _newest;
  std::vector<std::string> waiting, others;
  std::ranges::partition_copy(Differences(former->documents, edited->documents), std::back_inserter(waiting),
                              std::back_inserter(others),
                              [](auto& name) { return IsAmong(kMatchDocuments, name); });
  if (waiting.empty()) {
    if (hadMistake) logging::Warning("The documents have no mistake any more: all changes hold now");
    return true;
  }
  _newest = former;
  // Puts these edited documents into use, unless they don't work without those that wait.
  const auto use = [&](std::span<const std::string> names) {
    const auto before = _newest;
    DocumentFiles files = before->documents;
    for (const std::string& name : names) {
      files.erase(name);
      if (const auto file = edited->documents.find(name); file != edited->documents.end())
        files.insert(*file);
    }
    try {
      _newest = std::make_shared<const Set>(ParseAndCheck(std::move(files)));
      check();
      return true;
    } catch (const std::exception&) {
      _newest = before;
      return false;
    }
  };
  constexpr size_t mostAlone = 10;  // all players wait while the documents are tried one by one
  if (others.empty() || use(others))
    others.clear();
  else if (others.size() <= mostAlone)
    while (std::erase_if(others, [&](const std::string& name) { return use({&name, 1}); }) > 0) continue;
  std::ranges::copy(others, std::back_inserter(waiting));
  std::ranges::sort(waiting);
  logging::Warning("The changes of {documents} wait for the next start of the back end",
                   {core::Join(waiting, ", ")});
  return _newest != former;
}

void Documents::Reload(const std::function<void()>& check) {
  const Written formerFiles = std::exchange(_written, FindFiles());
  const auto former = _newest;
  try {
    _newest = Load();
    check();
  } catch (...) {
    _written = formerFiles;
    _newest = former;
    throw;
  }
  _mistake = nullptr;
  _validSet = _newest;
  _retained.clear();
}

std::vector<std::string> Documents::Differences(const DocumentFiles& some, const DocumentFiles& others) {
  std::vector<std::string> names;
  for (const auto& [name, document] : some)
    if (const auto other = others.find(name);
        other == others.end() || other->second.content != document.content)
      names.push_back(name);
  for (const auto& [name, document] : others)
    if (!some.contains(name)) names.push_back(name);
  return names;
}

void Documents::CheckOnce(const std::function<void()>& check) const {
  if (*_newest->isValid) return;
  _kept.Check(_newest->documents, check);
  *_newest->isValid = true;
}

std::string Documents::ListChanges() const {
  std::vector<std::string> names;
  for (const auto& [name, written] : _written) {
    const auto used = _newest->documents.find(name);
    const auto text = core::ReadFile(_folder / (name + ".json"));
    if (used == _newest->documents.end() || !text || HashOf(*text) != used->second.hash)
      names.push_back(name);
  }
  for (const auto& [name, document] : _newest->documents)
    if (!_written.contains(name)) names.push_back(name);
  return core::Join(names, ", ");
}

json::Value Documents::Get(const std::string& name, std::string_view knownHash) const {
  const DocumentFile* const found = Find(name);
  if (!found)
    return json::Object({{"code", TarrowCodes::NotFound},
                         {"msg", "no document " + name},
                         {"content", json::Object()},
                         {"hash", ""}});
  const bool isKnown = found->hash == knownHash;
  return json::Object({{"code", isKnown ? TarrowCodes::NotModified : TarrowCodes::OK},
                       {"msg", ""},
                       {"content", isKnown ? json::Object() : found->content},
                       {"hash", found->hash}});
}

const DocumentFile* Documents::Find(const std::string& name) const {
  const DocumentFiles& files = IsAmong(kShared, name) ? _newest->documents : Current().documents;
  const auto found = files.find(name);
  return found == files.end() ? nullptr : &found->second;
}

json::Value Documents::Content(const std::string& name) const {
  const DocumentFile* const found = Find(name);
  return found ? found->content : json::Object();
}

json::Value Documents::Newest(const std::string& name) const { return ContentOf(_newest->documents, name); }

}  // namespace backend
