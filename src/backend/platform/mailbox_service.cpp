#include "backend/http/http_service.h"
#include "backend/platform/main_thread_gate.h"
#include "backend/platform/player_route.h"
#include "backend/wallet.h"
#include "engine/core/date_time.h"
#include "engine/core/files.h"
#include "engine/core/json_limit.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace backend {

static bool IsGift(std::string_view kind) { return kind.starts_with("claim:"); }

namespace {

struct Mail {
  std::string id;  // its folder's name
  json::Value content;

  bool IsGift() const { return backend::IsGift(content["kind"].Text()); }
};

}  // namespace

// Returns the inbox's template for a kind of mail. Unknown kinds count as news.
static std::string_view TemplateOf(std::string_view kind) {
  if (IsGift(kind)) return "main_template_claims";
  return kind == "Community" ? "main_template_community" : "main_template_news";
}

// Returns a date in Unix seconds, or 0 if there is none.
static int64_t TimeOf(const json::Value& date) {
  const auto time = date.IsText() ? core::DateTime::Parse(date.Text()) : std::nullopt;
  return time ? time->UnixSeconds() : 0;
}

// Returns all mails, the latest first.
static std::vector<Mail> ReadMails(const std::filesystem::path& folder) {
  std::vector<Mail> mails;
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(folder, missing)) {
    if (!entry.is_directory()) continue;
    try {
      json::Value content = json::ParseFile(entry.path() / "mail.json");
      content.At("kind").Text();
      mails.push_back({entry.path().filename(), std::move(content)});
    } catch (const core::Error& error) {  // the other mails stay
      logging::Error(error, "The mail in {folder} is left out", {entry.path().string()});
    }
  }
  std::ranges::sort(mails, {}, [](const Mail& mail) {
    return std::pair<int64_t, std::string_view>(-TimeOf(mail.content["released"]), mail.id);
  });
  return mails;
}

// Returns when the player got a mail: at its release. For presents, and for mails without a date, it is the
// account's creation if that was later.
static int64_t ReceivedAt(const json::Value& mail, const Player& player) {
  const int64_t released = TimeOf(mail["released"]);
  const bool isNews = mail["kind"].IsText() && !IsGift(mail["kind"].Text());
  return isNews && released ? released : std::max(TimeOf(player.data["createdAt"]), released);
}

// Returns the text in the reader's language, or else in English.
static std::string In(const std::string& language, const json::Value& texts) {
  const json::Value& text = texts[texts.Contains(language) ? language : "en"];
  return text.IsText() ? text.Text() : "";
}

static bool HasClaimed(Player& player, const std::string& id) {
  return Wallet(player).HasClaimed("compensation/" + id);
}

// Returns the gifts in a player's document, {"<claim>": reward}. The mail with the same id describes a gift.
static json::Value ClaimsOf(Player& player, const std::filesystem::path& folder) {
  const std::vector<Mail> mails = ReadMails(folder);
  json::Value claims = json::Array();
  const json::Value waiting = player.data["compensations"];
  if (!waiting.IsObject()) return claims;
  for (const auto& [id, reward] : waiting.Members()) {
    const auto mail = std::ranges::find(mails, id, &Mail::id);
    const json::Value content = mail == mails.end() ? json::Value() : mail->content;
    claims.Add(json::Object({{"id", id},
                             {"type", content.IsNull() ? json::Value("claim:resource") : content["kind"]},
                             {"releaseEpoch", ReceivedAt(content, player)},
                             {"message", In("en", content["line"])},
                             {"resources", reward},
                             {"claimed", HasClaimed(player, id)}}));
  }
  return claims;
}

// Gifts are only for players whose documents have them.
static bool IsFor(const Player& player, const Mail& mail) {
  return !mail.IsGift() || player.data["compensations"][mail.id].IsObject();
}

static bool ReadsFromRight(std::string_view language) { return language.starts_with("ar"); }

// The attributes of an element whose text reads from left to right, on a page that reads from right to left.
static constexpr std::string_view kFromLeft = R"( dir="ltr" align="left")";

static std::string Card(const Mail& mail, const std::string& language, bool isClaimed) {
  const auto& [id, content] = mail;
  std::string card = R"(<div class="card"><table><tr>)";
  if (const json::Value& picture = content["picture"]; picture.IsText())
    card += R"(<td width="180"><img src="/mail/)" + id + "/" + picture.Text() + R"(" width="150"></td>)";
  card += "<td";
  if (ReadsFromRight(language) && !content["title"].Contains(language)) card += kFromLeft;
  card += "><h2>" + In(language, content["title"]) + "</h2><p>" + In(language, content["line"]) + "</p></td>";
  card += R"(<td width="274">)";
  if (isClaimed)
    card += R"(<p class="done">{{mail_claimed}}</p>)";
  else if (mail.IsGift())
    card += R"(<a href="rudara-claim://)" + id + R"(">{{mail_claim}}</a>)";
  else
    card += R"(<a class="more" href="rudara-new://)" + id + R"(">{{mail_read}}</a>)";
  return card + "</td></tr></table></div>";
}

namespace {

struct Article {
  std::string text, language;
};

}  // namespace

// An article's address may end with the page to read: "cup-es" is es.html in the folder "cup", and
// "cup-en-booster" is en-booster.html. Otherwise `language` names the page.
static std::optional<Article> FindArticle(const std::filesystem::path& folder, std::string id,
                                          std::string language) {
  if (!core::IsPlainFileName(id)) return std::nullopt;
  const std::string asked = id;
  for (size_t end; !std::filesystem::exists(folder / id) && (end = id.rfind('-')) != id.npos;) {
    id.resize(end);
    language = asked.substr(end + 1);
  }
  if (!core::IsPlainFileName(id)) return std::nullopt;
  if (core::IsPlainFileName(language))
    if (auto text = core::ReadFile(folder / id / (language + ".html"))) return Article{*text, language};
  auto text = core::ReadFile(folder / id / "en.html");
  return text ? std::optional(Article{*text, "en"}) : std::nullopt;
}

// Fills in the counters of {{count_...}}, which clients send with the request.
static std::string WithCounts(std::string text, const httplib::Request& request) {
  constexpr std::string_view begin = "{{count_", end = "}}";
  for (size_t at = text.find(begin); at != text.npos; at = text.find(begin, at)) {
    const size_t until = text.find(end, at);
    if (until == text.npos) break;
    const std::string name = text.substr(at + 2, until - at - 2);
    const auto count = core::ParseNumber<int64_t>(request.get_param_value(name));
    text.replace(at, until + end.size() - at, std::to_string(count.value_or(0)));
  }
  return text;
}

namespace {

struct Video {
  json::Value title, picture, file;  // the latter two are addresses
};

}  // namespace

// Describes one of the game's own videos as a video site would. Clients can read the formats of two sites.
static json::Value InYoutubeFormat(const Video& video) {
  return json::Object(
      {{"media$title", json::Object({{"$t", video.title}})},
       {"media$thumbnail", json::Array({json::Object({{"url", video.picture}, {"yt$name", "sddefault"}})})},
       {"link", json::Array({json::Object({{"href", video.file}})})}});
}

static json::Value InVimeoFormat(const Video& video) {
  return json::Array(
      {json::Object({{"title", video.title}, {"thumbnail_large", video.picture}, {"url", video.file}})});
}

static void AddVideos(httplib::Server& server, const std::string& route, const std::filesystem::path& folder,
                      json::Value (*describe)(const Video& video)) {
  server.Get(route, [=](const httplib::Request& request, httplib::Response& response) {
    const auto file = core::ReadFile(folder / "videos.json");
    const std::string id = request.matches[1];
    const json::Value video = file ? json::ParseUnlimited(*file, "the mails' videos")[id] : json::Value();
    if (!video.IsObject()) {
      response.status = 404;
      return;
    }
    const auto at = [&](const char* place, const char* key) {
      return json::Value(SchemeFor(request) + request.get_header_value("Host") + place +
                         video.At(key).Text());
    };
    const Video found{video.At("title"), at("/mail/", "picture"), at("/videos/", "file")};
    response.set_content(json::Write(describe(found)), "application/json");
  });
}

// The inbox: news, gifts and what the community does. Each mail is a folder in content/mail, which operators
// may change while players read. What a player may claim is in the player's document.
void AddMailboxService(httplib::Server& server, const SharedPlatform& platform) {
  const std::filesystem::path folder = platform->content / "mail";
  const auto answer = [folder](const httplib::Request& request, httplib::Response& response,
                               const std::string& body) {
    const std::string styles = core::ReadFile(folder / "styles.css").value_or("");
    const bool readsFromRight = ReadsFromRight(request.get_param_value("language"));
    response.set_content("<html><head><style>" + styles + "</style></head><body" +
                             (readsFromRight ? " dir=\"rtl\" align=\"right\"" : "") + ">" + body +
                             "</body></html>",
                         "text/html");
  };

  // The inbox lists mails without a login, but only shows players themselves what is in their gifts.
  server.Get("/public/([^/]+)/news", PlayerRoute(platform, [folder](const PlayerRequest& request) {
               Player& player = request.Named(request.http.get_param_value("player"));
               const bool isOwner = request.HasLogin() && &request.Asker() == &player;
               const std::string language = request.http.get_param_value("language");
               json::Value list = json::Array();
               for (const Mail& mail : ReadMails(folder))
                 if (IsFor(player, mail))
                   list.Add(json::Object(
                       {{"id", mail.id},
                        {"type", mail.content["kind"]},
                        {"releaseEpoch", ReceivedAt(mail.content, player)},
                        {"title", In(language, mail.content["title"])},
                        {"message", In(language, mail.content["line"])},
                        {"resources",
                         isOwner && mail.IsGift() ? player.data["compensations"][mail.id] : json::Object()},
                        {"claimed", isOwner && mail.IsGift() && HasClaimed(player, mail.id)}}));
               return list;
             }));

  // The platform's mailbox shows players their own claims only.
  const auto asker = [](const PlayerRequest& request) -> Player& {
    Player& player = request.Asker();
    if (player.id != request.http.matches[1].str()) throw HttpRefusal(401, "these are somebody else's");
    return player;
  };
  const auto success = json::Object({{"success", true}, {"message", ""}});
  const std::string claims = "/games/[^/]+/players/([^/]+)/claims";
  server.Get(claims, PlayerRoute(platform, [=](const PlayerRequest& request) {
               return json::Object({{"claims", ClaimsOf(asker(request), folder)}});
             }));
  server.Put("/v2" + claims + "/([^/]+)/claim", PlayerRoute(platform, [=](const PlayerRequest& request) {
               request.Ask("metagame.claimsHandler.claimReward", asker(request),
                           json::Object({{"claimId", request.http.matches[2].str()}}));
               return success;
             }));
  // Only marks the claim, as the game has given the goods itself. Clients repeat the request until it
  // succeeds.
  server.Put(claims + "/([^/]+)/claim", PlayerRoute(platform, [=](const PlayerRequest& request) {
               Player& player = asker(request);
               const std::string id = request.http.matches[2], what = "compensation/" + id;
               Wallet wallet(player);
               if (player.data["compensations"][id].IsObject() && !wallet.HasClaimed(what))
                 wallet.Claim(what);
               return success;
             }));
  server.Post("/v2" + claims, PlayerRoute(platform, [=](const PlayerRequest& request) -> json::Value {
                asker(request);
                throw HttpRefusal(403, "only operators give presents");
              }));
  // Returns the requested page's mails: those for the reader, or all if the reader is unknown.
  const auto cardsFor = [=](Player* reader, const httplib::Request& request) {
    std::string cards;
    for (const Mail& mail : ReadMails(folder))
      if (TemplateOf(mail.content["kind"].Text()) == request.get_param_value("template") &&
          (!reader || IsFor(*reader, mail)))
        cards += Card(mail, request.get_param_value("language"), reader && HasClaimed(*reader, mail.id));
    return cards;
  };
  server.Get("/public/rudara/html", [=](const httplib::Request& request, httplib::Response& response) {
    const auto& game = platform->game;
    const auto cards = [&]() -> json::Value {
      return cardsFor(game->services.players.Find(request.get_param_value("player")), request);
    };
    HttpService::LetNextBegin();
    answer(request, response, game ? game->Enter(cards).Text() : cardsFor(nullptr, request));
  });
  server.Get("/public/rudara/html/([^/]+)", [=](const httplib::Request& request,
                                                httplib::Response& response) {
    const std::string language = request.get_param_value("language");
    const auto article = FindArticle(folder, request.matches[1], language);
    if (!article) {
      response.status = 404;
      return;
    }
    std::string text = WithCounts(article->text, request);
    if (ReadsFromRight(language) && !ReadsFromRight(article->language))
      text = "<div" + std::string(kFromLeft) + ">" + text + "</div>";
    answer(request, response,
           text + R"(<div class="foot"><a class="more" href="rudara-back://news">{{mail_back}}</a></div>)");
  });
  AddVideos(server, "/feeds/api/videos/([^/]+)", folder, &InYoutubeFormat);
  AddVideos(server, "/api/v2/video/([^/]+)\\.json", folder, &InVimeoFormat);
  server.set_mount_point("/mail", folder);  // pictures and style sheets
  server.set_mount_point("/videos", platform->content / "videos");
}

}  // namespace backend
