#pragma once

#include "backend/kept_documents.h"

namespace configuration {
class IRuntimeConfiguration;
struct RemoteConfiguration;
}  // namespace configuration
namespace metagame {
struct MetagameConfigCollection;
}

namespace backend {

// The files content/metagame/<name>.json, which operators may change at any time. Changes take effect together,
// and not while any of the files has a mistake. Those on which matches depend wait for the next start of the back
// end, and so do others that don't work without them.
class Documents {
  struct Set;

 public:
  // Throws a core::Error for the first mistake, with its place. `pause` is the time between two looks at the
  // folder. `kept` is a file for the last state without mistakes. If the newest has any, the kept state holds,
  // even if this release finds mistakes in it that an earlier one didn't.
  explicit Documents(std::filesystem::path folder, std::chrono::milliseconds pause = {},
                     std::filesystem::path kept = {});
  // Runs `check`. Falls back to the kept documents if it throws, if the back end ended during the last two
  // checks of these documents, or if they lack what players may have. Call this before anything else.
  void Begin(const std::function<void()>& check);
  void Keep();  // writes the latest state without mistakes to `kept`

  // Returns {"code", "msg", "content", "hash"}. The content is empty if `knownHash` is still right.
  json::Value Get(const std::string& name, std::string_view knownHash) const;
  json::Value Content(const std::string& name) const;  // an empty object when there is none

  // The documents by which clients and match servers play, parsed.
  const metagame::MetagameConfigCollection& Configs() const { return *Current().configs; }
  // The configuration that clients have, with the switches in remote_config.json.
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration() const {
    return Current().configuration;
  }
  // The settings in remote_config.json, as games have them: what operators leave out has its default.
  const configuration::RemoteConfiguration& Settings() const;

  // Returns a value that depends on the documents alone. `make` is called once for each version of them.
  json::Value Once(const std::string& name, const std::function<json::Value()>& make) const;

  // A game plays by the documents that it has loaded until it restarts. When a player logs in, their game
  // names its version: returns that one as long as it is known, else the newest. A version is known while
  // anybody holds the returned pointer, and an hour longer. A day after it was replaced, it is returned to nobody
  // any more, so that mistakes in prices end. `now` is a steady time in seconds.
  std::shared_ptr<const std::string> RetainVersion(const std::string& version, int64_t now);
  void Forget(int64_t now);  // notices replaced versions and drops unused ones; call it regularly

  // While a Reading lives, everything above uses its version of the documents, or the newest if that version
  // is unknown.
  class Reading {
   public:
    Reading(Documents& documents, const std::string& version);
    // Uses the current version, but with `others` ({name: content}) in place of its documents of those names.
    // Null changes nothing.
    Reading(Documents& documents, const json::Value& others);
    ~Reading() { _documents._read = std::move(_former); }
    Reading(const Reading&) = delete;
    Reading& operator=(const Reading&) = delete;

   private:
    Documents& _documents;
    std::shared_ptr<const Set> _former;
  };
  const std::string& Version() const { return Current().version; }
  const std::string& NewestVersion() const { return _newest->version; }
  json::Value Newest(const std::string& name) const;  // regardless of any Reading

  // Puts edited documents into use, unless `check` throws or they lack what players may have. Called between
  // requests, so that none sees a change. Returns false if there is nothing new to use.
  bool Refresh(const std::function<void()>& check);
  // Puts all edited documents into use for everybody, as a restart does. Throws for a mistake and changes
  // nothing then.
  void Reload(const std::function<void()>& check);
  // Runs `check` unless the newest documents have passed it already, in this or another back end of this
  // process (tests run several).
  void CheckOnce(const std::function<void()>& check) const;

 private:
  using Written = std::map<std::string, std::filesystem::file_time_type>;
  struct Made {
    std::mutex mutex;  // back ends of one process share it
    std::map<std::string, json::Value> values;
  };
  struct Set {
    Written written;
    DocumentFiles documents;
    std::string version;  // changes with everything that players may see
    std::shared_ptr<const metagame::MetagameConfigCollection> configs;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<std::atomic<bool>> isValid = std::make_shared<std::atomic<bool>>(false);
    std::shared_ptr<Made> made = std::make_shared<Made>();
  };

  struct RetainedVersion {
    std::shared_ptr<const Set> set;
    std::weak_ptr<const std::string> version;  // expires when nobody uses it any more
    int64_t lastUse = 0;
    std::optional<int64_t> replaced;  // since when this version isn't the newest any more
  };

  const Set& Current() const { return _read ? *_read : *_newest; }
  const DocumentFile* Find(const std::string& name) const;
  Written FindFiles() const;
  std::shared_ptr<const Set> Load() const;
  std::shared_ptr<const Set> LoadOrRestore();
  std::shared_ptr<const Set> ReadKept() const;       // null: there is none that this build can read
  DocumentFiles ReadFiles(const Set* former) const;  // rereads only what changed since `former`; null: all
  Set ParseAndCheck(DocumentFiles files) const;
  Set Parse(DocumentFiles files) const;
  std::shared_ptr<const Set> With(const json::Value& others) const;
  static DocumentFile ReadDocument(const std::filesystem::path& file);
  static std::vector<std::string> Differences(const DocumentFiles& some, const DocumentFiles& others);
  std::string ListChanges() const;  // names of the files that differ from the documents in use

  const std::filesystem::path _folder;
  const std::chrono::milliseconds _pause;
  const KeptDocuments _kept;
  std::chrono::steady_clock::time_point _nextCheck;
  Written _written;                                  // the files' times as last seen
  std::exception_ptr _mistake;                       // why the files as last seen aren't in use
  std::shared_ptr<const Set> _validSet;              // still to be written by Keep
  std::shared_ptr<const Set> _newest, _read;         // `_read` is null while the newest are read
  std::map<std::string, RetainedVersion> _retained;  // by version
};

}  // namespace backend
