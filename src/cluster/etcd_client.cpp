#include "cluster/etcd_client.h"

#include <curl/curl.h>

#include "engine/core/json.h"
#include "foundation/security/crypto.h"

namespace cluster {

namespace {

size_t Append(char* bytes, size_t, size_t count, void* target) {
  static_cast<std::string*>(target)->append(bytes, count);
  return count;
}

// Returns the first key after all keys with the prefix.
std::string EndOf(std::string prefix) {
  while (!prefix.empty() && static_cast<uint8_t>(prefix.back()) == 0xFF) prefix.pop_back();
  if (prefix.empty()) return std::string(1, '\0');
  ++prefix.back();
  return prefix;
}

// The gateway writes 64-bit numbers as texts and leaves out zeros.
int64_t Number(const json::Value& value) { return value.IsText() ? std::atoll(value.Text().c_str()) : 0; }

json::Value Range(std::string_view prefix) {
  return json::Object({{"key", foundation::ToBase64(prefix)},
                       {"range_end", foundation::ToBase64(EndOf(std::string(prefix)))}});
}

}  // namespace

struct EtcdClient::Connection {
  std::vector<std::string> endpoints;
  size_t endpoint = 0;  // the one that answered last
  CURL* calls = curl_easy_init();
  CURLM* multi = curl_multi_init();
  CURL* watch = nullptr;
  std::string watchBody, received;
  OnChange onChange;
  curl_slist* headers = curl_slist_append(nullptr, "Content-Type: application/json");

  ~Connection() {
    EndWatch();
    curl_multi_cleanup(multi);
    curl_easy_cleanup(calls);
    curl_slist_free_all(headers);
  }

  void EndWatch() {
    if (!watch) return;
    curl_multi_remove_handle(multi, watch);
    curl_easy_cleanup(std::exchange(watch, nullptr));
  }

  json::Value Post(const char* path, const json::Value& body) {
    const std::string text = json::Write(body);
    std::string reason;
    bool isAway = false;
    for (size_t tries = 0; tries < endpoints.size(); ++tries, endpoint = (endpoint + 1) % endpoints.size()) {
      std::string answer;
      const std::string url = endpoints[endpoint] + path;
      curl_easy_setopt(calls, CURLOPT_URL, url.c_str());
      curl_easy_setopt(calls, CURLOPT_HTTPHEADER, headers);
      curl_easy_setopt(calls, CURLOPT_POSTFIELDS, text.c_str());
      curl_easy_setopt(calls, CURLOPT_NOSIGNAL, 1L);
      curl_easy_setopt(calls, CURLOPT_PROXY, "");  // not even if the environment names one
      curl_easy_setopt(calls, CURLOPT_TIMEOUT_MS, 5000L);
      curl_easy_setopt(calls, CURLOPT_WRITEFUNCTION, Append);
      curl_easy_setopt(calls, CURLOPT_WRITEDATA, &answer);
      const CURLcode code = curl_easy_perform(calls);
      long status = 0;
      curl_easy_getinfo(calls, CURLINFO_RESPONSE_CODE, &status);
      if (code == CURLE_OK && status == 200) return json::Parse(answer, "etcd" + std::string(path));
      constexpr long kTimeout = 408, kUnavailable = 503;  // etcd is just starting, or ending
      isAway |= code == CURLE_OK ? status == kTimeout || status == kUnavailable
                                 : code != CURLE_URL_MALFORMAT && code != CURLE_UNSUPPORTED_PROTOCOL;
      reason =
          code == CURLE_OK ? "status " + std::to_string(status) + ": " + answer : curl_easy_strerror(code);
    }
    throw EtcdError("etcd" + std::string(path) + " failed: " + reason, isAway);
  }

  // The response to a watch never ends: it is a stream with one JSON text per line.
  static size_t Receive(char* bytes, size_t, size_t count, void* target) {
    auto& self = *static_cast<Connection*>(target);
    self.received.append(bytes, count);
    return count;
  }

  // An unreadable line ends the watch. The next watch begins with a fresh list.
  void Deliver() {
    try {
      DeliverLines();
    } catch (const core::Error&) {
      EndWatch();
    }
  }

  void DeliverLines() {
    size_t end;
    while (watch && (end = received.find('\n')) != std::string::npos) {
      const json::Value line = json::Parse(std::string_view(received).substr(0, end), "etcd/v3/watch");
      received.erase(0, end + 1);
      const json::Value& result = line["result"];
      if (!result.IsObject() || result.Contains("canceled")) return EndWatch();
      for (const json::Value& event :
           result["events"].IsArray() ? result["events"].Items() : std::span<const json::Value>()) {
        const json::Value& entry = event["kv"];
        const bool removed = event["type"].IsText() && event["type"].Text() == "DELETE";
        const json::Value& value = entry["value"];
        onChange(foundation::FromBase64(entry.At("key").Text()),
                 removed ? std::nullopt
                         : std::optional(value.IsText() ? foundation::FromBase64(value.Text()) : ""));
      }
    }
  }
};

EtcdClient::EtcdClient(std::string_view endpoints) : _connection(std::make_unique<Connection>()) {
  std::istringstream list{std::string(endpoints)};
  for (std::string endpoint; std::getline(list, endpoint, ',');) {
    while (endpoint.ends_with('/')) endpoint.pop_back();
    if (!endpoint.empty()) _connection->endpoints.push_back(endpoint);
  }
  if (_connection->endpoints.empty()) throw EtcdError("no address of etcd is given");
}

EtcdClient::~EtcdClient() = default;

int64_t EtcdClient::GrantLease(int32_t seconds) {
  return Number(_connection->Post("/v3/lease/grant", json::Object({{"TTL", seconds}})).At("ID"));
}

bool EtcdClient::KeepAlive(int64_t lease) {
  const json::Value answer =
      _connection->Post("/v3/lease/keepalive", json::Object({{"ID", std::to_string(lease)}}));
  return Number(answer["result"]["TTL"]) > 0;
}

void EtcdClient::Revoke(int64_t lease) {
  _connection->Post("/v3/lease/revoke", json::Object({{"ID", std::to_string(lease)}}));
}

void EtcdClient::Put(std::string_view key, std::string_view value, int64_t lease) {
  _connection->Post("/v3/kv/put", json::Object({{"key", foundation::ToBase64(key)},
                                                {"value", foundation::ToBase64(value)},
                                                {"lease", std::to_string(lease)}}));
}

EtcdClient::Listing EtcdClient::List(std::string_view prefix) {
  const json::Value answer = _connection->Post("/v3/kv/range", Range(prefix));
  Listing listing;
  listing.revision = Number(answer["header"]["revision"]);
  if (const json::Value* entries = answer.Find("kvs"))
    for (const json::Value& entry : entries->Items())
      listing.values[foundation::FromBase64(entry.At("key").Text())] =
          entry["value"].IsText() ? foundation::FromBase64(entry["value"].Text()) : "";
  return listing;
}

void EtcdClient::Watch(std::string_view prefix, int64_t afterRevision, OnChange onChange) {
  Connection& c = *_connection;
  c.EndWatch();
  c.received.clear();
  c.onChange = std::move(onChange);
  json::Value request = Range(prefix);
  request.Set("start_revision", std::to_string(afterRevision + 1));
  c.watchBody = json::Write(json::Object({{"create_request", request}}));
  c.watch = curl_easy_init();
  const std::string url = c.endpoints[c.endpoint] + "/v3/watch";
  curl_easy_setopt(c.watch, CURLOPT_URL, url.c_str());
  curl_easy_setopt(c.watch, CURLOPT_HTTPHEADER, c.headers);
  curl_easy_setopt(c.watch, CURLOPT_POSTFIELDS, c.watchBody.c_str());
  curl_easy_setopt(c.watch, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(c.watch, CURLOPT_PROXY, "");
  curl_easy_setopt(c.watch, CURLOPT_CONNECTTIMEOUT_MS, 2000L);
  curl_easy_setopt(c.watch, CURLOPT_WRITEFUNCTION, Connection::Receive);
  curl_easy_setopt(c.watch, CURLOPT_WRITEDATA, &c);
  curl_multi_add_handle(c.multi, c.watch);
}

bool EtcdClient::IsWatching() const { return _connection->watch != nullptr; }

void EtcdClient::Wait(std::chrono::milliseconds timeout) {
  Connection& c = *_connection;
  int running = 0;
  curl_multi_perform(c.multi, &running);
  c.Deliver();
  if (timeout.count() > 0) curl_multi_poll(c.multi, nullptr, 0, static_cast<int>(timeout.count()), nullptr);
  curl_multi_perform(c.multi, &running);
  c.Deliver();
  if (running == 0) c.EndWatch();
}

void EtcdClient::Wake() { curl_multi_wakeup(_connection->multi); }

}  // namespace cluster
