#include "backend/platform/accounts.h"
#include "backend/platform/json_route.h"
#include "backend/platform/link_files.h"
#include "backend/platform/platform_services.h"
#include "backend/routes.h"
#include "engine/core/utf8.h"

namespace backend {

namespace {

constexpr size_t kMaxInstalls = 100;  // per device, as an answer lists them all
constexpr size_t kMaxNoted = 100;     // games for which a device's file has the last link

json::Value DeviceOf(const httplib::Request& request) {
  json::Value device = json::Object();
  for (const char* key : {"aid", "gaid"}) device.Set(key, request.get_param_value(key));
  return device;
}

std::string PortOf(const std::string& host) {
  const size_t colon = host.rfind(':');
  return colon == host.npos ? "" : host.substr(colon);
}

bool IsHostName(const std::string& text) {
  return !text.empty() &&
         std::ranges::all_of(text, [](uint8_t c) { return std::isalnum(c) || c == '-' || c == '.'; });
}

}  // namespace

static void AddDeepLinks(httplib::Server& server, const SharedPlatform& platform,
                         const std::shared_ptr<LinkFiles>& files) {
  server.Post(
      "/deeplink", DispensableRoute(platform->controls, [platform, files](const httplib::Request& request) {
        const json::Value wish = CheckKeepable(BodyOf(request));
        const std::string creator = wish.At("player_account_id").Text(), domain = wish.At("domain").Text();
        platform->accounts->Require(request, creator);  // whoever opens the link is told who created it
        if (!IsHostName(domain)) throw HttpRefusal(400, "the domain is no host's name");
        const std::lock_guard lock(files->Mutex);
        const std::string id = files->NewId("link");
        const json::Value link = json::Object(
            {{"short_id", id},
             {"action_id", wish.At("action_id").Text()},
             {"creator_account_id", creator},
             {"platform_project_id", wish["platform_project_id"]},
             {"platform_environment", wish["platform_environment"]},
             {"domain", domain},
             {"payload", wish.At("payload").Text()},
             {"short_link",
              SchemeFor(request) + domain + PortOf(request.get_header_value("Host")) + "/go/" + id},
             {"expiration_timestamp",
              platform->clock.Now() + LifetimeSeconds(wish["seconds_to_expire"], 30 * LinkFiles::Day)}});
        files->Save("link", id, link);
        return json::Object({{"deep_link", link}});
      }));
  server.Get("/deeplink/([^/]+)", JsonRoute([platform, files](const httplib::Request& request) {
               const std::string id = request.matches[1];
               const json::Value link = files->At("link", id);
               if (link.At("expiration_timestamp").Int() < platform->clock.Now()) {
                 files->Delete("link", id);
                 throw HttpRefusal(404, "the link has expired");
               }
               return json::Object({{"deep_link", link}});
             }));
}

static void AddClickLinks(httplib::Server& server, const SharedPlatform& platform,
                          const std::shared_ptr<LinkFiles>& files) {
  server.Post("/cross-promo/campaign",
              DispensableRoute(platform->controls, [platform, files](const httplib::Request& request) {
                const json::Value wish = CheckKeepable(BodyOf(request));
                const std::string id = files->NewId("campaign");
                const json::Value campaign =
                    json::Object({{"id", id},
                                  {"target_tenant_id", wish.At("target_tenant_id").Text()},
                                  {"source_tenant_id", wish.At("source_tenant_id").Text()},
                                  {"mmp_click_url_template", wish["mmp_click_url"]},
                                  {"mmp_view_url_template", wish["mmp_view_url"]},
                                  {"timestamp", platform->clock.Now()},
                                  {"metadata", wish["metadata"]}});
                files->Save("campaign", id, campaign);
                return json::Object({{"campaign", campaign}});
              }));
  server.Post("/cross-promo/click-link",
              DispensableRoute(platform->controls, [platform, files](const httplib::Request& request) {
                const json::Value wish = CheckKeepable(BodyOf(request));
                const json::Value link = CreateClickLink(*files, platform->clock, request,
                                                         {.id = files->NewId("click"),
                                                          .campaignId = wish.At("campaign_id").Text(),
                                                          .metadata = wish["metadata"],
                                                          .device = wish["source_device"],
                                                          .expiresInSeconds = wish["expires_in_seconds"]});
                return json::Object({{"click_link", link}});
              }));
  server.Get("/cross-promo/click-link/([^/]+)", JsonRoute([files](const httplib::Request& request) {
               return json::Object({{"click_link", files->At("click", request.matches[1])}});
             }));

  // Stores which link a device saw or opened last, for each game. Limited, as anybody may make these up.
  const auto note = [platform, files](const char* what) {
    return JsonRoute([platform, files, what](const httplib::Request& request) {
      const std::string id = request.matches[1];
      if (!files->Find("link", id).IsNull()) return json::Object();  // the game itself opens deep links
      const json::Value link = files->At("click", id);
      const std::string device = DeviceIdOf(link["source_device"]), game = link.At("target_tenant_id").Text();
      constexpr size_t longestName = 200;
      if (device.empty() || game.size() > longestName) return json::Object();
      RequireRoomOnDisk(platform->controls);
      const std::lock_guard lock(files->Mutex);
      json::Value all = files->Find("device", device), noted = all[what];
      if (!all.IsObject()) all = json::Object();
      if (!noted.IsObject()) noted = json::Object();
      noted.Remove(game);  // the latest game comes last
      noted.Set(game, id);
      while (noted.Size() > kMaxNoted) noted.Remove(std::string(noted.Members()[0].key));
      all.Set(what, noted);
      files->Save("device", device, all);
      return json::Object();
    });
  };
  server.Get("/go/([^/]+)", note("opened"));
  server.Get("/view/([^/]+)", note("seen"));
}

static void AddInstalls(httplib::Server& server, const SharedPlatform& platform,
                        const std::shared_ptr<LinkFiles>& files) {
  server.Post(
      "/install", DispensableRoute(platform->controls, [platform, files](const httplib::Request& request) {
        const json::Value wish = CheckKeepable(BodyOf(request)), info = wish["client_install_info"];
        const std::string tenant = wish.At("tenant_id").Text(), device = DeviceIdOf(wish["device"]);
        const std::string id = HashedId(tenant + " " + core::utf8::ToLower(info.At("install_id").Text()));
        const std::lock_guard lock(files->Mutex);
        if (const json::Value known = files->Find("install", id); !known.IsNull())
          return json::Object({{"install", known}});  // the first answer was lost
        json::Value onDevice = files->Find("device", device), link;
        if (!onDevice.IsObject()) onDevice = json::Object();
        if (onDevice["installs"].Size() >= kMaxInstalls)
          throw HttpRefusal(403, "the device has too many games");
        if (const json::Value clicked = onDevice["opened"][tenant]; clicked.IsText())
          link = files->Find("click", clicked.Text());
        if (!link.IsNull() && link.At("expires_at").Int() < platform->clock.Now()) link = {};
        const json::Value install = json::Object({{"Id", id},
                                                  {"device", wish["device"]},
                                                  {"client_install_info", info},
                                                  {"tenant_id", tenant},
                                                  {"account_id", wish["account_id"]},
                                                  {"timestamp", platform->clock.Now()},
                                                  {"attribution", nullptr},
                                                  {"cross_promo_click_link", link}});
        files->Save("install", id, install);
        if (!device.empty()) {
          json::Value installs = onDevice["installs"].IsArray() ? onDevice["installs"] : json::Array();
          installs.Add(id);
          onDevice.Set("installs", installs);
          files->Save("device", device, onDevice);
        }
        return json::Object({{"install", install}});
      }));
  server.Post(
      "/install/attribution", DispensableRoute(platform->controls, [files](const httplib::Request& request) {
        const json::Value wish = CheckKeepable(BodyOf(request));
        const std::string id = HashedId(wish.At("tenant_id").Text() + " " + wish.At("fiu").Text());
        const std::lock_guard lock(files->Mutex);
        json::Value install = files->At("install", id);
        install.Set("attribution", json::Object({{"network", wish["network"]},
                                                 {"tracker_campaign_id", wish["tracker_campaign_id"]},
                                                 {"tracker_campaign_name", wish["tracker_campaign_name"]}}));
        files->Save("install", id, install);
        return json::Object();
      }));
  server.Get("/installs", JsonRoute([files](const httplib::Request& request) {
               json::Value installs = json::Array();
               const json::Value known = files->Find("device", DeviceIdOf(DeviceOf(request)))["installs"];
               if (known.IsArray())
                 for (const json::Value& id : known.Items())
                   if (json::Value install = files->Find("install", id.Text()); !install.IsNull())
                     installs.Add(std::move(install));
               return json::Object({{"installs", installs}});
             }));
  server.Delete("/installs", JsonRoute([files](const httplib::Request& request) {
                  const std::lock_guard lock(files->Mutex);
                  const std::string device = DeviceIdOf(DeviceOf(request));
                  json::Value all = files->Find("device", device);
                  const json::Value known = all["installs"];
                  if (!known.IsArray()) return json::Object();
                  for (const json::Value& id : known.Items()) files->Delete("install", id.Text());
                  all.Remove("installs");
                  files->Save("device", device, all);
                  return json::Object();
                }));
}

// Links that carry data into games, and those that lead players from one game to another.
void AddLinkService(httplib::Server& server, const SharedPlatform& platform) {
  const auto files = std::make_shared<LinkFiles>(platform->data / "links");
  AddDeepLinks(server, platform, files);
  AddClickLinks(server, platform, files);
  AddInstalls(server, platform, files);
}

}  // namespace backend
