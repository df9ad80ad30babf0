#include "backend/clubs/chat_users.h"

#include "backend/clubs/chat.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/guard.h"
#include "engine/core/saved_file.h"
#include "platform/api/chat.h"

namespace backend {

static constexpr std::string_view kOwn = "courtfall:";

bool ChatUsers::IsOwn(const std::string& loginOrRole) { return loginOrRole.starts_with(kOwn); }

json::Value ChatUsers::OwnLogins(const json::Value& logins) {
  json::Value own = json::Array();
  const json::Value clients = logins["clients"];
  if (clients.IsArray())
    for (const json::Value& client : clients.Items())
      if (IsOwn(client.At("username").Text())) own.Add(client);
  return own;
}

ChatUsers::ChatUsers(Chat& chat, std::filesystem::path file, const json::Value& logins, const Clock& clock)
    : _chat(chat), _file(std::move(file)), _clock(clock) {
  const json::Value own = OwnLogins(logins);
  for (const json::Value& client : own.Items())
    _known.insert(client.At("username").Text().substr(kOwn.size()));
  core::ReadSavedFile(_file,
                      [this](const json::Value& kept) { _rooms = json::Read<decltype(_rooms)>(kept); });
}

json::Value ChatUsers::RoleOf(const std::string& name, const Rooms& rooms) {
  json::Value rules = json::Array();
  for (const auto& [room, until] : rooms)
    for (const char* what : {"publishClientSend", "publishClientReceive", "subscribeLiteral"})
      rules.Add(json::Object({{"acltype", what},
                              {"topic", platform::ChatUtils::GetTopicFromRoomId("courtfall", room)},
                              {"allow", true}}));
  return json::Object({{"rolename", std::string(kOwn) + name}, {"acls", rules}});
}

ChatUsers::Rooms ChatUsers::RoomsOf(const std::string& name) const {
  const auto rooms = _rooms.find(name);
  return rooms == _rooms.end() ? Rooms() : rooms->second;
}

json::Value ChatUsers::Roles() const {
  std::set<std::string> names = _known;
  for (const auto& [name, rooms] : _rooms) names.insert(name);
  json::Value roles = json::Array();
  for (const std::string& name : names) roles.Add(RoleOf(name, RoomsOf(name)));
  return roles;
}

std::future<void> ChatUsers::Tell(const json::Value& commands, std::function<void()> then) {
  const auto told = std::make_shared<std::promise<void>>();
  _chat.Order(commands, [told, then = std::move(then)] {
    if (then) then();
    told->set_value();
  });
  return told->get_future();
}

std::future<void> ChatUsers::Register(const std::string& name, const std::string& password) {
  json::Value role = RoleOf(name, RoomsOf(name));
  role.Set("command", "createRole");  // refused if Authorize has created it already
  const std::string user = std::string(kOwn) + name;
  const json::Value client = json::Object({{"command", "createClient"},
                                           {"username", user},
                                           {"clientid", name},  // or this user could disconnect others
                                           {"password", password},
                                           {"roles", json::Array({json::Object({{"rolename", user}})})}});
  return Tell(json::Array({role, client}), [this, name] { _known.insert(name); });
}

std::future<void> ChatUsers::Authorize(const std::string& name, const std::vector<std::string>& rooms,
                                       int64_t until) {
  Rooms all = RoomsOf(name);
  for (const std::string& room : rooms) {
    if (room.empty() || room.find_first_of("+#") != room.npos)  // wildcards would open other rooms, too
      throw core::Argument("no room is called '" + room + "'");
    all[room] = until;
  }
  return Change(name, std::move(all));
}

std::future<void> ChatUsers::Unauthorize(const std::string& name, const std::vector<std::string>& rooms) {
  Rooms all = RoomsOf(name);
  for (const std::string& room : rooms) all.erase(room);
  return Change(name, std::move(all));
}

void ChatUsers::CloseExpired() {
  const int64_t now = _clock.Now();
  std::vector<std::pair<std::string, Rooms>> changed;
  for (const auto& [name, rooms] : _rooms) {
    Rooms open = rooms;
    if (std::erase_if(open, [&](const auto& room) { return room.second <= now; }))
      changed.emplace_back(name, std::move(open));
  }
  for (auto& [name, rooms] : changed)
    core::Guarded("Closing chat rooms", [&] { Change(name, std::move(rooms)); });
}

std::future<void> ChatUsers::Change(const std::string& name, Rooms rooms) {
  json::Value create = RoleOf(name, rooms), modify = create;
  create.Set("command", "createRole");
  modify.Set("command", "modifyRole");
  std::future<void> told = Tell(json::Array({create, modify}));  // throws if these are too many rooms
  if (rooms.empty())
    _rooms.erase(name);
  else
    _rooms[name] = std::move(rooms);
  json::Value all = json::Object();
  for (const auto& [user, open] : _rooms) {
    json::Value times = json::Object();
    for (const auto& [room, until] : open) times.Set(room, until);
    all.Set(user, times);
  }
  core::ReplaceFile(_file, json::Write(all, 2));
  return told;
}

bool ChatUsers::MayEnter(const std::string& name, const std::string& room) const {
  const auto rooms = _rooms.find(name);
  if (rooms == _rooms.end()) return false;
  const auto found = rooms->second.find(room);
  return found != rooms->second.end() && found->second > _clock.Now();
}

}  // namespace backend
