#include "engine/core/environment.h"

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"

namespace core {

namespace {

constexpr std::string_view kFile = "environment.json";

json::Value Own() {
  const auto text = ReadFile(Folders::Data() / kFile);
  return text ? json::Parse(*text, (Folders::Data() / kFile).string()) : json::Object();
}

}  // namespace

std::string Environment::Address::Url(std::string_view scheme) const {
  return std::string(scheme) + "://" + host + ":" + std::to_string(port);
}

Environment::Address Environment::At(std::string_view name) {
  const json::Value own = Own();
  const json::Value* found = own.Find(name);
  const json::Value shipped = found ? json::Value() : json::ParseFile(Folders::Content() / kFile);
  if (!found) found = &shipped.At(name);
  const int64_t port = found->At("port").Int();
  if (port < 0 || port > UINT16_MAX)
    throw OutOfRange(std::string(kFile) + "/" + std::string(name) + ": " + std::to_string(port) +
                     " is no port");
  return {found->At("host").Text(), static_cast<uint16_t>(port)};
}

void Environment::Set(std::string_view name, const Address& address) {
  json::Value own = Own();
  own.Set(name, json::Object({{"host", address.host}, {"port", address.port}}));
  ReplaceFile(Folders::Data() / kFile, json::Write(own, 2));
}

}  // namespace core
