#include "backend/platform/page_keys.h"

#include <unicode/regex.h>

#include "backend/platform/popup_files.h"
#include "engine/core/files.h"
#include "engine/core/guard.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "foundation/security/uuid_validator.h"

namespace backend {

namespace {

namespace fs = std::filesystem;
using PageKeys = std::set<std::string>;

std::vector<fs::path> FilesIn(const fs::path& folder, std::string_view extension) {
  std::vector<fs::path> files;
  std::error_code missing;
  for (const auto& entry : fs::directory_iterator(folder, missing))
    if (entry.path().extension() == extension) files.push_back(entry.path());
  return files;
}

void Check(const fs::path& file, const std::function<bool(const std::string& key)>& isKnown) {
  const std::string text = core::ReadFile(file).value_or("");
  for (size_t open = text.find("{{"); open != text.npos; open = text.find("{{", open + 2)) {
    const std::string key = text.substr(open + 2, text.find("}}", open) - open - 2);
    if (!isKnown(key))
      logging::Warning("{file}: nothing is called {key}", {file.string(), "{{" + key + "}}"});
  }
}

// Something that web pages have, but the game can't show.
struct Unshown {
  const char *pattern, *instead;
};

constexpr Unshown kNotInMails[] = {
    {R"(\bbackground\s*:)", "background-color: or background-image:"},
    {R"(\bborder-radius\b)", "corner-radius"},
    {R"(\blist-style\s*:)", "list-style-type:"},
    {R"(<section\b)", "<div>"},
    {R"([0-9]rem\b)", "a size in px"},
    {R"((?<!line-)\b(width|height|font-size|margin|padding)(-[a-z]+)?\s*:([^;:}"']{0,40}\s)?\s*[0-9.]*[1-9][0-9.]*(?=[\s;}"']))",
     "a size with its unit, as 20px"},
    {R"(\brgba\([^)]{0,40},\s*(0?\.[0-9]+|1(\.0*)?)\s*\))", "the last number from 0 to 255"}};

constexpr Unshown kNotInPopups[] = {
    {R"(<(b|strong|i|em|br|li)(?=[\s/>]))", "an element of its own for each text in one look"},
    {R"(<(iframe|video)\b)", R"(<source type="video/mp4" src="https://…"> with a place and size)"}};

void WarnOfUnshown(const fs::path& file, std::span<const Unshown> unshown) {
  const auto text = icu::UnicodeString::fromUTF8(core::ReadFile(file).value_or(""));
  for (const Unshown& thing : unshown) {
    UErrorCode error = U_ZERO_ERROR;
    icu::RegexMatcher matcher(icu::UnicodeString::fromUTF8(thing.pattern), text, UREGEX_CASE_INSENSITIVE,
                              error);
    if (!matcher.find(error)) continue;
    std::string found;
    logging::Warning("{file}: the game can't show \"{found}\", write {instead}",
                     {file.string(), matcher.group(error).toUTF8String(found), thing.instead});
  }
}

void CheckPopup(const fs::path& folder) {
  PageKeys keys{"endDate"};
  for (const auto& entry : fs::directory_iterator(folder))
    if (PictureTypeOf(entry.path())) keys.insert(entry.path().stem());
  const json::Value popup = json::ParseFile(folder / "popup.json");
  if (popup["offers"].IsArray())
    for (size_t i = 1; i <= popup["offers"].Size(); ++i) keys.insert("offer-price-" + std::to_string(i));
  for (const fs::path& page : FilesIn(folder, ".html")) {
    Check(page, [&](const std::string& key) { return keys.contains(key); });
    WarnOfUnshown(page, kNotInPopups);
  }
}

// Warns about unknown placeholders in mails. Known ones name a text or a card, in articles also a counter.
void CheckMails(const fs::path& content) {
  PageKeys texts, counters;
  for (const fs::path& file : FilesIn(content / "texts" / "en", ".json"))
    for (const json::Value all = json::ParseFile(file); const json::Member& text : all.Members())
      texts.insert(text.key);
  const json::Value settings = json::ParseFile(content / "metagame" / "remote_config.json");
  if (const json::Value& all = settings["CommunityEventsConfiguration"]["Counters"]; all.IsObject())
    for (const json::Member& counter : all.Members()) counters.insert("count_" + counter.key);

  const auto isCard = [&](const std::string& key) {
    return foundation::UUIDValidator::IsValidUUID(key) &&
           std::ranges::any_of(FilesIn(content / "metagame", ".json"), [&](const fs::path& file) {
             return core::ReadFile(file).value_or("").find('"' + key + '"') != std::string::npos;
           });
  };
  const auto isText = [&](const std::string& key) { return texts.contains(key) || isCard(key); };
  for (const auto& folder : fs::directory_iterator(content / "mail")) {
    Check(folder.path() / "mail.json", isText);
    for (const fs::path& article : FilesIn(folder.path(), ".html"))
      Check(article, [&](const std::string& key) { return counters.contains(key) || isText(key); });
  }
  for (const auto& file : fs::recursive_directory_iterator(content / "mail"))
    if (const auto type = file.path().extension(); type == ".html" || type == ".css")
      WarnOfUnshown(file.path(), kNotInMails);
}

}  // namespace

void CheckPageKeys(const fs::path& content) {
  std::error_code missing;
  for (const auto& folder : fs::directory_iterator(content / "popups", missing))
    if (fs::exists(folder.path() / "popup.json"))
      core::Guarded("Looking for a popup's unknown keys", [&] { CheckPopup(folder.path()); });
  if (fs::exists(content / "mail"))
    core::Guarded("Looking for the mails' unknown keys", [&] { CheckMails(content); });
}

}  // namespace backend
