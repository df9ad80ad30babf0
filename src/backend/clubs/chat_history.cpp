#include "backend/clubs/chat_history.h"

#include <ranges>

#include "backend/http/httplib_server.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/saved_file.h"
#include "foundation/security/crypto.h"
#include "metagame/model/clubs/chat_message.h"

namespace backend {

constexpr size_t kRemembered = 200, kRememberedBytes = 1 << 20;  // per room: messages, bytes

ChatHistory::ChatHistory(std::filesystem::path folder, const Clock& clock)
    : _folder(std::move(folder)), _clock(clock) {
  std::filesystem::create_directories(_folder);
  _writer = std::thread([this] { Run(); });
}

ChatHistory::~ChatHistory() {
  {
    std::lock_guard lock(_lock);
    _isEnding = true;
  }
  _wake.notify_one();
  _writer.join();
}

void ChatHistory::LetIn(const std::string& user, const std::string& topic, const std::string& password) {
  std::lock_guard lock(_lock);
  _users[user] = {topic, password};
}

void ChatHistory::RevokeAccess(const std::string& user) {
  std::lock_guard lock(_lock);
  _users.erase(user);
}

void ChatHistory::Remember(const std::string& topic, const std::string& payload) {
  if (topic.starts_with("chat/rudara/") && payload.size() > metagame::ChatMessage::MaxBytes) return;
  std::lock_guard lock(_lock);
  Messages& fresh = _fresh[topic];
  fresh.push_front(
      json::Object({{"payload", payload}, {"topic", topic}, {"timestamp", std::to_string(_clock.Now())}}));
  Shorten(fresh);
  _wake.notify_one();
}

// Drops the oldest messages beyond what a room may have.
void ChatHistory::Shorten(Messages& messages) {
  size_t count = 0, bytes = 0;
  for (const json::Value& message : messages) {
    bytes += message["payload"].Text().size();
    if (count == kRemembered || (count > 0 && bytes > kRememberedBytes)) break;
    ++count;
  }
  messages.resize(count);
}

// Topics come from outside, so files are named after their hashes.
std::filesystem::path ChatHistory::FileOf(const std::string& topic) const {
  return _folder / (foundation::ToHex(foundation::Sha1(topic)) + ".json");
}

// Returns the fresh messages, followed by those in the file. The caller must hold `_files`.
json::Value ChatHistory::With(Messages fresh, const std::string& topic) const {
  core::ReadSavedFile(FileOf(topic), [&](const json::Value& kept) {
    for (const json::Value& entry : kept.Items()) entry["payload"].Text();
    fresh.insert(fresh.end(), kept.Items().begin(), kept.Items().end());
  });
  Shorten(fresh);
  json::Value all = json::Array();
  for (json::Value& message : fresh) all.Add(std::move(message));
  return all;
}

bool ChatHistory::Has(const std::string& topic) const {
  std::lock_guard lock(_lock);
  return _fresh.contains(topic) || std::filesystem::exists(FileOf(topic));
}

json::Value ChatHistory::Of(const std::string& topic) const {
  std::lock_guard files(_files);
  std::unique_lock lock(_lock);
  const auto found = _fresh.find(topic);
  const Messages fresh = found == _fresh.end() ? Messages() : found->second;
  lock.unlock();
  return With(fresh, topic);
}

void ChatHistory::Get(const httplib::Request& request, httplib::Response& response) const {
  const std::string topic = request.matches[1], user = request.get_param_value("userid");
  {
    std::lock_guard lock(_lock);
    const auto known = _users.find(user);
    if (known == _users.end() || known->second.topic != topic ||
        request.get_header_value("Authorization") !=
            "Basic " + foundation::ToBase64(user + ":" + known->second.password)) {
      response.status = 401;
      return;
    }
  }
  const json::Value all = Of(topic);
  const size_t limit = std::max(0, std::atoi(request.get_param_value("limit").c_str()));
  json::Value latest = json::Array();
  for (const json::Value& entry : all.Items().first(std::min(all.Size(), limit))) latest.Add(entry);
  response.set_content(json::Write(latest), "application/json");
}

void ChatHistory::Run() {
  std::unique_lock lock(_lock);
  for (bool isLast = false; !isLast;) {
    _wake.wait(lock, [&] { return !_fresh.empty() || _isEnding; });
    _wake.wait_for(lock, std::chrono::seconds(1), [&] { return _isEnding; });
    isLast = _isEnding;
    const auto keys = _fresh | std::views::keys;
    const std::vector<std::string> topics(keys.begin(), keys.end());
    lock.unlock();
    std::string failure;
    for (const std::string& topic : topics) {
      try {
        Write(topic);
      } catch (const std::exception& error) {
        failure = error.what();
      }
    }
    if (!failure.empty()) logging::Error("The chat's history can't be saved now: {reason}", {failure});
    lock.lock();
  }
}

void ChatHistory::Write(const std::string& topic) {
  std::lock_guard files(_files);
  std::unique_lock lock(_lock);
  // The topic keeps its entry, though empty, until the messages are in the file.
  const Messages fresh = std::exchange(_fresh.at(topic), {});
  lock.unlock();
  try {
    core::ReplaceFile(FileOf(topic), json::Write(With(fresh, topic)));
  } catch (...) {  // the messages wait for the next time
    lock.lock();
    Messages& waiting = _fresh[topic];
    waiting.insert(waiting.end(), fresh.begin(), fresh.end());
    Shorten(waiting);
    throw;
  }
  lock.lock();
  if (_fresh.at(topic).empty()) _fresh.erase(topic);
}

}  // namespace backend
