#pragma once

#include "backend/controls.h"

namespace httplib {
struct Request;
struct Response;
}  // namespace httplib

namespace backend {

// What was said in the chat's rooms, one file each, and who may read it. Thread-safe. LetIn, RevokeAccess and
// Remember never wait for the disk: a thread writes once a second, and a killed back end loses what is new.
class ChatHistory {
 public:
  ChatHistory(std::filesystem::path folder, const Clock& clock);
  ~ChatHistory();  // writes the rest

  void LetIn(const std::string& user, const std::string& topic, const std::string& password);
  void RevokeAccess(const std::string& user);
  void Remember(const std::string& topic, const std::string& payload);

  bool Has(const std::string& topic) const;  // whether anything was said there; never waits for the disk
  json::Value Of(const std::string& topic) const;  // [{"payload", "topic", "timestamp"}], the latest first
  void Get(const httplib::Request& request, httplib::Response& response) const;  // the same, for web requests

 private:
  struct User {
    std::string topic, password;
  };
  using Messages = std::deque<json::Value>;  // of a room, the latest first

  static void Shorten(Messages& messages);
  std::filesystem::path FileOf(const std::string& topic) const;
  json::Value With(Messages fresh, const std::string& topic) const;
  void Run();
  void Write(const std::string& topic);

  const std::filesystem::path _folder;
  const Clock& _clock;
  mutable std::mutex _files;  // lock it before `_lock`; held while writing files
  mutable std::mutex _lock;   // guards the members below
  std::condition_variable _wake;
  std::map<std::string, User> _users;
  std::map<std::string, Messages> _fresh;  // what isn't in the files yet, by topic
  bool _isEnding = false;
  std::thread _writer;
};

}  // namespace backend
