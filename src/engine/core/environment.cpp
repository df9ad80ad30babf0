#include "engine/core/environment.h"

#include <arpa/inet.h>

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"

namespace core {

namespace {

constexpr std::string_view kFile = "environment.json", kMetagame = "metagame";

json::Value Own() {
  const auto text = ReadFile(Folders::Data() / kFile);
  return text ? json::Parse(*text, (Folders::Data() / kFile).string()) : json::Object();
}

bool IsNumber(const json::Value& host) {
  in_addr address;
  return host.IsText() && inet_pton(AF_INET, host.Text().c_str(), &address) == 1;
}

// Returns the service's entry in `own`, or else the shipped one. Without a host in `own`, a service that
// ships with a fixed address stays there, as others could reach it at the metagame's host. All other services
// without a host are at the metagame's.
Environment::Address Find(std::string_view name, const json::Value& own) {
  const json::Value shipped = json::ParseFile(Folders::Content() / kFile);
  json::Value entry = own.Contains(name) ? own[name] : shipped.At(name);
  Environment::Address address;
  try {
    if (entry["host"].IsNull() && IsNumber(shipped[name]["host"])) entry.Set("host", shipped[name]["host"]);
    const int64_t port = entry.At("port").Int();
    if (port < 0 || port > UINT16_MAX) throw OutOfRange(std::to_string(port) + " is no port");
    address.port = static_cast<uint16_t>(port);
    address.isWithMetagame = name != kMetagame && entry["host"].IsNull();
    if (!address.isWithMetagame) address.host = entry.At("host").Text();
    address.secure = entry["secure"] == json::Value(true);
  } catch (const Error& error) {
    throw Format(std::string(kFile) + ", \"" + std::string(name) + "\": " + error.what());
  }
  if (address.isWithMetagame) address.host = Find(kMetagame, own).host;
  return address;
}

}  // namespace

std::string Environment::Address::Url(std::string_view scheme) const {
  return std::string(scheme) + (secure ? "s" : "") + "://" + host + ":" + std::to_string(port);
}

Environment::Address Environment::At(std::string_view name) { return Find(name, Own()); }
Environment::Address Environment::ForGames(std::string_view name) { return Find(name, json::Object()); }

void Environment::CheckNames() {
  const json::Value own = Own(), shipped = json::ParseFile(Folders::Content() / kFile);
  for (const json::Member& service : own.Members())
    if (!shipped.Contains(service.key))
      throw Format((Folders::Data() / kFile).string() + ": there is no service \"" + service.key + "\"");
}

bool Environment::IsHere(std::string_view name) {
  const std::string host = At(name).host;
  return IsThisMachine(host.ends_with(".localhost") ? At(kMetagame).host : host);
}

bool Environment::IsThisMachine(std::string_view host) {
  return host.starts_with("127.") || host == "localhost" || host == "0.0.0.0";
}

void Environment::Set(std::string_view name, const Address& address) {
  json::Value own = Own();
  json::Value place = json::Object({{"host", address.host}, {"port", address.port}});
  if (address.secure) place.Set("secure", true);
  own.Set(name, place);
  std::filesystem::path file = Folders::Data() / kFile;
  if (std::filesystem::is_symlink(file)) file = file.parent_path() / std::filesystem::read_symlink(file);
  ReplaceFile(file, json::Write(own, 2));
}

}  // namespace core
