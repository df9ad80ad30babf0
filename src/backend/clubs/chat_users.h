#pragma once

#include <future>

#include "engine/core/json.h"

namespace backend {

class Chat;
class Clock;

// The users of the platform's chat, and which rooms are open to each of them until when. Only the broker
// knows their passwords. For the main thread.
//
// The returned futures are ready once the broker has made the change. If one breaks, ask again.
class ChatUsers {
 public:
  // `logins` are those that the broker knows from before.
  ChatUsers(Chat& chat, std::filesystem::path file, const json::Value& logins, const Clock& clock);

  bool IsKnown(const std::string& name) const { return _known.contains(name); }
  std::future<void> Register(const std::string& name, const std::string& password);
  std::future<void> Authorize(const std::string& name, const std::vector<std::string>& rooms, int64_t until);
  std::future<void> Unauthorize(const std::string& name, const std::vector<std::string>& rooms);
  void CloseExpired();

  bool MayEnter(const std::string& name, const std::string& room) const;

  // For the broker's start: which of its `logins` belong to these users, and what each of them may do. IsOwn
  // tells whether a login or role is one of theirs.
  static json::Value OwnLogins(const json::Value& logins);
  json::Value Roles() const;
  static bool IsOwn(const std::string& loginOrRole);

 private:
  using Rooms = std::map<std::string, int64_t>;  // until when, in Unix seconds

  static json::Value RoleOf(const std::string& name, const Rooms& rooms);
  Rooms RoomsOf(const std::string& name) const;
  std::future<void> Change(const std::string& name, Rooms rooms);
  std::future<void> Tell(const json::Value& commands, std::function<void()> then = nullptr);

  Chat& _chat;
  const std::filesystem::path _file;
  const Clock& _clock;
  std::set<std::string> _known;
  std::map<std::string, Rooms> _rooms;  // also of users who haven't registered yet
};

}  // namespace backend
