#pragma once

#include "engine/core/json.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace backend {

// The files content/metagame/<name>.json. Operators may change them at any time. They hold only together: a set with a
// mistake isn't taken over.
class Documents {
  struct Set;

 public:
  // core::Error: the first mistake, with its place. The pause is between two looks at the folder. `kept` is a file for the
  // last state without any mistake: with that one it goes on where there is a newer one that can't be used.
  explicit Documents(std::filesystem::path folder, std::chrono::milliseconds pause = {},
                     std::filesystem::path kept = {});
  void Begin(const std::function<void()>& check);  // before anything else
  void Keep();                                     // what has been found sound since the last time

  // {"code", "msg", "content", "hash"}; without content when the asker's copy is the current one.
  json::Value Get(const std::string& name, std::string_view knownHash) const;
  json::Value Content(const std::string& name) const;  // an empty object when there is none

  // What the documents say that clients and match servers play by.
  const metagame::MetagameConfigCollection& Configs() const { return *Current().configs; }
  // With the switches that clients have, too.
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration() const {
    return Current().configuration;
  }

  // What follows from these documents alone, whoever asks and whenever: made once for each version.
  json::Value Once(const std::string& name, const std::function<json::Value()>& make) const;

  // A game plays by the documents that it has loaded until it starts anew. Who logs in gets those that he names, as long
  // as they are known, else the newest: the name of that version. They are known while anybody has it from here, and an
  // hour longer. Times are steady ones, in seconds.
  std::shared_ptr<const std::string> Lend(const std::string& version, int64_t now);
  void Forget(int64_t now);  // the others; called again and again

  // As long as it lives all of the above is of that version; where it is unknown, of the newest.
  class Reading {
   public:
    Reading(Documents& documents, const std::string& version);
    Reading(Documents& documents, const json::Value& others);  // what is read, but for these; null: all of it
    ~Reading() { _documents._read = std::move(_former); }
    Reading(const Reading&) = delete;
    Reading& operator=(const Reading&) = delete;

   private:
    Documents& _documents;
    std::shared_ptr<const Set> _former;
  };
  const std::string& Version() const { return Current().version; }
  const std::string& NewestVersion() const { return _newest->version; }
  json::Value Newest(const std::string& name) const;  // content, whatever is being read

  // Takes over what has changed, unless the check throws; while a request is served, nothing does. False: nothing new
  // holds now.
  bool Refresh(const std::function<void()>& check);
  // Unless they have passed it: back ends of one process, as tests have them, share them.
  void CheckOnce(const std::function<void()>& check) const;

 private:
  struct Document {
    json::Value content;
    std::string hash;
  };
  using Files = std::map<std::string, Document>;
  using Written = std::map<std::string, std::filesystem::file_time_type>;
  struct Made {
    std::mutex mutex;  // back ends of one process share it
    std::map<std::string, json::Value> values;
  };
  struct Set {
    Written written;
    Files documents;
    std::string version;  // another one once something has changed that players may see
    std::shared_ptr<const metagame::MetagameConfigCollection> configs;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<std::atomic<bool>> isSound = std::make_shared<std::atomic<bool>>(false);
    std::shared_ptr<Made> made = std::make_shared<Made>();
  };

  struct Lent {
    std::shared_ptr<const Set> set;
    std::weak_ptr<const std::string> version;  // while anybody has it
    int64_t lastUse = 0;
  };

  const Set& Current() const { return _read ? *_read : *_newest; }
  const Document* Find(const std::string& name) const;
  Written FindFiles() const;
  std::shared_ptr<const Set> Load() const;
  std::shared_ptr<const Set> LoadOrFormer();
  std::shared_ptr<const Set> ReadKept() const;  // null: there is none that this version can use
  Files ReadFiles(const Set* former) const;     // only what has changed since that; null: everything
  Set Parse(Files files) const;
  std::shared_ptr<const Set> With(const json::Value& others) const;
  static Document ReadDocument(const std::filesystem::path& file);
  static std::vector<std::string> Differences(const Files& some, const Files& others);
  std::string ListChanges() const;  // since all of them were in order

  const std::filesystem::path _folder;
  const std::chrono::milliseconds _pause;
  const std::filesystem::path _kept;
  std::chrono::steady_clock::time_point _nextLook;
  Written _written, _taken;                   // as last seen, and as last in order
  std::exception_ptr _mistake;                // for which the kept state is in use from the start on
  std::shared_ptr<const Set> _sound;          // not kept yet
  std::shared_ptr<const Set> _newest, _read;  // null: the newest is read
  std::map<std::string, Lent> _lent;          // by version
};

}  // namespace backend
