#include "backend/platform/link_files.h"

#include "engine/core/utf8.h"
#include "foundation/security/crypto.h"

namespace backend {

std::string LinkFiles::NewId(const char* kind) const {
  constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789";
  std::array<uint8_t, 10> random;
  std::string id;
  do {
    foundation::FillRandom(random);
    id.clear();
    for (const uint8_t byte : random) id += letters[byte % letters.size()];
  } while (std::filesystem::exists(FileOf(kind, id)));
  return id;
}

std::string HashedId(const std::string& text) {
  return foundation::ToHex(foundation::Sha256(text)).substr(0, 32);
}

std::string DeviceIdOf(const json::Value& device) {
  for (const char* kind : {"aid", "gaid"})
    if (const std::string id = json::ToText(device[kind]); id.find_first_not_of("0- ") != id.npos)
      return HashedId(kind + (" " + core::utf8::ToLower(id)));
  return {};
}

int64_t LifetimeSeconds(const json::Value& wish, int64_t otherwise) {
  constexpr int64_t longest = 365 * LinkFiles::Day;
  const int64_t seconds = wish.IsNumber() ? int64_t(std::clamp<double>(wish.Real(), 0, longest)) : 0;
  return seconds > 0 ? seconds : otherwise;
}

// Returns the domain that follows a platform service's name in this host. Empty if there is no such name.
static std::string DomainOf(const std::string& host) {
  for (const std::string_view service : {"deep-link.", "player-journey."})
    if (host.starts_with(service)) return host.substr(service.size());
  return {};
}

// If there is no file for the campaign, its id is taken for the name of the game to which the link leads.
json::Value CreateClickLink(const LinkFiles& files, const Clock& clock, const httplib::Request& request,
                            const ClickLinkRequest& wish) {
  const std::string source = request.get_header_value("Orvane-Platform-Tenant-Id");
  const json::Value campaign = files.Find("campaign", wish.campaignId);
  const std::string host = request.get_header_value("Host"), domain = DomainOf(host);
  const std::string links = domain.empty() ? host : "links." + domain,
                    service = domain.empty() ? host : "deep-link." + domain;
  const std::string scheme = SchemeFor(request), address = scheme + links + "/go/" + wish.id;
  const json::Value link = json::Object(
      {{"id", wish.id},
       {"campaign_id", wish.campaignId},
       {"target_tenant_id", campaign.IsNull()
                                ? json::Value(wish.campaignId + ":" + source.substr(source.find(':') + 1))
                                : campaign["target_tenant_id"]},
       {"source_tenant_id", source},
       {"metadata", wish.metadata.IsObject() ? wish.metadata : json::Object()},
       {"source_device", wish.device},
       {"mmp_click_url", address},
       {"mmp_view_url", scheme + service + "/view/" + wish.id},
       {"expires_at", clock.Now() + LifetimeSeconds(wish.expiresInSeconds, 7 * LinkFiles::Day)},
       {"short_url", address}});
  files.Save("click", wish.id, link);
  return link;
}

}  // namespace backend
