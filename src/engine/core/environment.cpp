#include "engine/core/environment.h"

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

// Returns the service's entry in `own`, or else the shipped one.
Environment::Address Find(std::string_view name, const json::Value& own) {
  const json::Value* found = own.Find(name);
  const json::Value shipped = found ? json::Value() : json::ParseFile(Folders::Content() / kFile);
  if (!found) found = &shipped.At(name);
  Environment::Address address;
  try {
    const int64_t port = found->At("port").Int();
    if (port < 0 || port > UINT16_MAX) throw OutOfRange(std::to_string(port) + " is no port");
    address.port = static_cast<uint16_t>(port);
    address.isWithMetagame = name != kMetagame && (*found)["host"].IsNull();
    if (!address.isWithMetagame) address.host = found->At("host").Text();
    address.secure = (*found)["secure"] == json::Value(true);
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
  std::string host = At(name).host;
  if (host.ends_with(".localhost")) host = At(kMetagame).host;
  return host.starts_with("127.") || host == "localhost" || host == "0.0.0.0";
}

void Environment::Set(std::string_view name, const Address& address) {
  json::Value own = Own();
  json::Value place = json::Object({{"host", address.host}, {"port", address.port}});
  if (address.secure) place.Set("secure", true);
  own.Set(name, place);
  ReplaceFile(Folders::Data() / kFile, json::Write(own, 2));
}

}  // namespace core
