#include "backend/http/http_service.h"
#include "backend/platform/json_route.h"
#include "backend/platform/liveops_files.h"
#include "backend/platform/main_thread_gate.h"
#include "backend/platform/platform_services.h"
#include "backend/services.h"
#include "backend/shop/offers.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/http/url.h"
#include "foundation/security/crypto.h"
#include "platform/api/player_headers.h"

namespace backend {

namespace {

namespace fs = std::filesystem;

// Returns the pictures that a page names: {{panel}} is panel.png in its folder. Appends their bytes to
// `contents`.
json::Value PicturesOf(const fs::path& folder, const std::string& page, const std::string& address,
                       std::string& contents) {
  std::set<fs::path> files;
  for (const auto& entry : fs::directory_iterator(folder))
    if (PictureTypeOf(entry.path()) && page.find("{{" + entry.path().stem().string() + "}}") != page.npos)
      files.insert(entry.path());
  json::Value pictures = json::Array();
  for (const fs::path& file : files) {
    const std::string name = file.filename();
    pictures.Add(json::Object({{"key", "resources/" + name},
                               {"url", address + http::PercentEncoded(name)},
                               {"templateKey", file.stem().string()}}));
    contents += name + core::ReadFile(file).value_or("");
  }
  return pictures;
}

// Returns a popup as operators wrote it, in the player's language or in English. Null if there is none.
// `address` is how the player reaches this service.
json::Value FindPopup(const PopupFiles& popups, const fs::path& content, const std::string& id,
                      const std::string& language, const std::string& address) {
  json::Value popup = popups.Find(id);
  if (popup.IsNull() || !core::IsPlainFileName(language)) return {};
  const fs::path folder = content / "popups" / id;
  auto page = core::ReadFile(folder / (language + ".html"));
  if (!page) page = core::ReadFile(folder / "en.html");
  if (!page) throw core::InvalidOperation("it has no page");

  std::string contents = *page;
  popup.Set("html", core::Replace(*page, "{{endDate}}", json::ToText(popup["endDate"])));
  popup.Set("images",
            PicturesOf(folder, *page, address + "/popups/" + http::PercentEncoded(id) + "/", contents));
  popup.Set("hashHtml", foundation::ToHex(foundation::Md5(contents)));  // changes with the pictures, too
  return popup;
}

// False while a changed store waits for a restart of the back end: players wouldn't get what they pay for.
bool CanDeliver(const json::Value& popup, const json::Value& store) {
  return std::ranges::all_of(popup["offers"].Items(),
                             [&](const json::Value& offer) { return PopupFiles::IsSold(offer, store); });
}

// Returns the popups with the asking player's own offers, without popups whose packs can't be delivered.
// Requests without a known player get all popups unchanged.
json::Value WithSupplies(const SharedPlatform& platform, const httplib::Request& request,
                         const json::Value& popups) {
  const std::string token = request.get_header_value(platform::PlayerTokenHeader);
  if (token.empty() || !platform->game) return popups;
  HttpService::LetNextBegin();
  return platform->game->Enter([&] {
    Player* const player = platform->game->services.players.UseToken(token);
    if (!player) return popups;
    Documents& documents = platform->game->services.documents;
    const Documents::Reading reading(documents, DocumentsVersionOf(*player));
    const json::Value sold = documents.Newest("store");
    json::Value own = json::Array();
    for (json::Value popup : popups.Items()) {
      if (!CanDeliver(popup, sold)) continue;
      popup.Set("offers", PopupFiles::OffersFor(*player, popup, documents.Content("store")));
      own.Add(popup);
    }
    return own;
  });
}

}  // namespace

// Popups that operators send: a folder each, with popup.json (category, dates, offers, metadata), a page in
// each language, and its pictures. AddOfferService sells the offers of the same popups.
void AddPopupService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/api/v1/games/[0-9]+/popups", JsonRoute([platform](const httplib::Request& request) {
               json::Value found = json::Array();
               std::string language = request.get_param_value("language");
               if (language.empty()) language = "en";
               const auto files = platform->liveops->Get();
               const auto [first, last] = request.params.equal_range("ids");
               std::set<std::string_view> answered;
               for (const auto& [key, id] : std::ranges::subrange(first, last)) try {
                   if (!answered.insert(id).second) continue;
                   const json::Value popup = FindPopup(files->popups, platform->content, id, language,
                                                       SchemeFor(request) + request.get_header_value("Host"));
                   if (!popup.IsNull()) found.Add(popup);
                 } catch (const std::exception& error) {
                   logging::Error("The popup {popup} can't be read: {reason}", {id, error.what()});
                 }
               return json::Object({{"popups", WithSupplies(platform, request, found)}});
             }));
  server.Get("/api/v1/games/[0-9]+/popups_tags", JsonRoute([platform](const httplib::Request&) {
               std::map<std::string, json::Value> ids;
               for (const json::Value& popup : platform->liveops->Get()->popups.All())
                 if (const json::Value tags = popup["tags"]; tags.IsArray())
                   for (const json::Value& tag : tags.Items())
                     ids.try_emplace(json::ToText(tag), json::Array()).first->second.Add(popup["id"]);
               json::Value tags = json::Object();
               for (const auto& [tag, list] : ids) tags.Set(tag, json::Object({{"ids", list}}));
               return json::Object({{"tags", tags}});
             }));
  server.Get("/popups/([^/]+)/([^/]+)", [folder = platform->content / "popups"](
                                            const httplib::Request& request, httplib::Response& response) {
    const std::string popup = request.matches[1], file = request.matches[2];
    const char* const type = PictureTypeOf(file);
    const auto picture = type && core::IsPlainFileName(popup) && core::IsPlainFileName(file)
                             ? core::ReadFile(folder / popup / file)
                             : std::nullopt;
    if (picture)
      response.set_content(*picture, type);
    else
      response.status = 404;
  });
}

}  // namespace backend
