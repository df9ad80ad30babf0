#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/http/url.h"
#include "foundation/security/crypto.h"

namespace backend {

namespace {

namespace fs = std::filesystem;

const char* PictureTypeOf(const fs::path& file) {
  const std::string extension = file.extension();
  return extension == ".png" ? "image/png" : extension == ".gif" ? "image/gif" : nullptr;
}

// What the page names as {{panel}} is panel.png in its folder. `contents` grows by their bytes.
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

// As operators wrote it, in the player's language or in English. Null when nobody knows it.
json::Value FindPopup(const fs::path& popups, const std::string& id, const std::string& language,
                      const std::string& host) {
  const fs::path folder = popups / id;
  if (!core::IsPlainFileName(id) || !core::IsPlainFileName(language)) return {};
  const auto about = core::ReadFile(folder / "popup.json");
  if (!about) return {};
  auto page = core::ReadFile(folder / (language + ".html"));
  if (!page) page = core::ReadFile(folder / "en.html");
  if (!page) throw core::InvalidOperation("it has no page");

  json::Value popup = json::Parse(*about, (folder / "popup.json").string());
  std::string contents = *page;
  popup.Set("id", id);
  popup.Set("html", *page);
  popup.Set("images", PicturesOf(folder, *page,
                                 "http://" + host + "/popups/" + http::PercentEncoded(id) + "/", contents));
  popup.Set("hashHtml", foundation::ToHex(foundation::Md5(contents)));  // another picture counts, too
  if (const json::Value metadata = popup["metadata"]; metadata.IsObject())
    popup.Set("metadata", json::Write(metadata));
  return popup;
}

}  // namespace

// Popups that operators send: a folder each, with popup.json (category, dates, offers, metadata), a page in each
// language, and its pictures.
void AddPopupService(httplib::Server& server, const SharedPlatform& platform) {
  const fs::path popups = platform->content / "popups";
  server.Get("/api/v1/games/[0-9]+/popups", JsonRoute([popups](const httplib::Request& request) {
               json::Value found = json::Array();
               std::string language = request.get_param_value("language");
               if (language.empty()) language = "en";
               const auto [first, last] = request.params.equal_range("ids");
               for (const auto& [key, id] : std::ranges::subrange(first, last)) try {
                   const json::Value popup =
                       FindPopup(popups, id, language, request.get_header_value("Host"));
                   if (!popup.IsNull()) found.Add(popup);
                 } catch (const std::exception& error) {
                   logging::Error("The popup {popup} can't be read: {reason}", {id, error.what()});
                 }
               return json::Object({{"popups", found}});
             }));
  server.Get("/popups/([^/]+)/([^/]+)",
             [popups](const httplib::Request& request, httplib::Response& response) {
               const std::string popup = request.matches[1], file = request.matches[2];
               const char* const type = PictureTypeOf(file);
               const auto picture = type && core::IsPlainFileName(popup) && core::IsPlainFileName(file)
                                        ? core::ReadFile(popups / popup / file)
                                        : std::nullopt;
               if (picture)
                 response.set_content(*picture, type);
               else
                 response.status = 404;
             });
}

}  // namespace backend
