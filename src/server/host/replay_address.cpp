#include "server/host/replay_address.h"

#include <arpa/inet.h>

#include "engine/core/environment.h"
#include "engine/http/url.h"

namespace server {

static constexpr std::string_view kLocalhost = ".localhost", kHttps = "https://";

ReplayFolder::ReplayFolder(const std::string& bucket) : scheme("http://"), path("/courtfall/replay/") {
  const core::Environment::Address storage = core::Environment::At("objectStorage");
  constexpr uint16_t httpsPort = 443;
  if (storage.secure || storage.port == httpsPort) scheme = kHttps;
  in_addr numeric;  // numeric addresses can't have subdomains
  const bool isNumeric = inet_pton(AF_INET, storage.host.c_str(), &numeric) == 1;
  if (!storage.isWithMetagame && !isNumeric) {
    host = bucket + "." + storage.host;
  } else if (scheme == kHttps) {
    host = storage.host;
    path = "/" + bucket + path;
  } else {
    host = bucket + std::string(kLocalhost);  // leads to the metagame's machine, without a DNS entry
  }
  if (storage.port != httpsPort) host += ":" + std::to_string(storage.port);
}

std::string ReachableReplayUrl(const std::string& url) {
  const auto stored = http::Url::Parse(url);
  if (!stored || !stored->Host().ends_with(kLocalhost)) return url;
  const std::string host = stored->Host();
  return ReplayFolder(host.substr(0, host.size() - kLocalhost.size())).Url(url.substr(url.rfind('/') + 1));
}

}  // namespace server
