#include "backend/platform/player_route.h"

#include <future>

#include "backend/backend.h"
#include "backend/http/http_service.h"
#include "backend/http/web_client.h"
#include "backend/platform/main_thread_gate.h"
#include "backend/wallet.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/until.h"
#include "foundation/network/tarrow_codes.h"
#include "platform/api/player_headers.h"

namespace backend {
namespace {

struct WebOfPlayersTest : core::EngineTest {
  const std::filesystem::path data = core::Folders::Data() / "backend";

  static int64_t Coins(Services& services, const std::string& id) {
    return Wallet::BalanceOf(*services.players.Find(id), "softCurrency");
  }
  // Returns the answer's status and body. This thread serves the back end meanwhile.
  static std::pair<int, std::string> Get(uint16_t port, const std::string& path,
                                         const httplib::Headers& headers = {},
                                         const std::optional<std::string>& posted = {}) {
    auto answer = std::async(std::launch::async, [=] {
      testing::WebClient client(port);
      const httplib::Response answer =
          posted ? client.Post(path, *posted, headers) : client.Get(path, headers);
      return std::pair(answer.status, answer.body);
    });
    EXPECT_TRUE(core::testing::Until(
        [&] { return answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
    return answer.get();
  }
};

TEST_F(WebOfPlayersTest, ARouteChangesPlayersWhollyOrNotAtAll) {
  Services services(data, core::Folders::Content() / "metagame", "default");
  Routes routes;
  routes.Add("coins", [](const Request& request) {
    return json::Object(
        {{"more", Wallet(request.Asker()).Add("softCurrency", request.parameters.Int("more"))}});
  });
  const std::string id = services.Change([&] { return services.players.Create().player.id; });
  const auto door = std::make_shared<MainThreadGate>(services, routes);
  const auto platform =
      std::make_shared<const Platform>(Platform{data, {}, services.controls, services.clock, nullptr, door});
  const HttpService service("127.0.0.1", 0, [&](httplib::Server& server) {
    server.Get("/coins/([^/]+)/(.*)", PlayerRoute(platform, [](const PlayerRequest& request) {
                 EXPECT_TRUE(core::DispatchQueue::IsMainThread());
                 Player& player = request.Named(request.http.matches[1]);
                 const json::Value answer = request.Ask("coins", player, json::Object({{"more", 5}}));
                 if (const std::string code = request.http.matches[2]; !code.empty())
                   throw Refusal(code, "not today");
                 return answer;
               }));
    server.Post("/large", PlayerRoute(platform, [](const PlayerRequest&) { return json::Object(); }));
  });
  EXPECT_EQ(Get(service.Port(), "/large", {}, std::string(200'000, ' ')).first, 413);
  const std::string coins = "/coins/" + id + "/";
  EXPECT_EQ(Get(service.Port(), coins), (std::pair(200, std::string(R"({"more":5})"))));
  EXPECT_EQ(Get(service.Port(), coins + "DOZ-403").first, 403);
  EXPECT_EQ(Get(service.Port(), coins + "DOZ-427").first, 409);  // already claimed
  EXPECT_EQ(Get(service.Port(), "/coins/nobody/").first, 404);
  core::ReplaceFile(data / "controls.json", R"({"answers":{")" + coins + R"(":{"code":"DOZ-503"},")" + coins +
                                                R"(DOZ-403":{"code":"DOZ-200","payload":{"more":9}}}})");
  EXPECT_EQ(Get(service.Port(), coins).first, 503);
  EXPECT_EQ(Get(service.Port(), coins + "DOZ-403"), (std::pair(200, std::string(R"({"more":9})"))));
  EXPECT_EQ(Coins(services, id), 1005);

  // The program ends while a request waits.
  core::ReplaceFile(data / "controls.json", "{}");
  auto late =
      std::async(std::launch::async, [&] { return testing::WebClient(service.Port()).Get(coins).status; });
  core::DispatchQueue::WaitForPost(std::chrono::seconds(10));
  door->Close();
  EXPECT_EQ(late.get(), 503);
  core::DispatchQueue::Run();
  EXPECT_EQ(Coins(services, id), 1005);
}

TEST_F(WebOfPlayersTest, OnlyTheTokenSaysWhoAsks) {
  Services services(data, core::Folders::Content() / "metagame", "default");
  const Routes routes;
  const auto door = std::make_shared<MainThreadGate>(services, routes);
  const auto shared =
      std::make_shared<const Platform>(Platform{data, {}, services.controls, services.clock, nullptr, door});
  const HttpService service("127.0.0.1", 0, [&](httplib::Server& server) {
    server.Get("/me", PlayerRoute(shared, [](const PlayerRequest& request) {
                 return json::Value(request.Asker().id);
               }));
  });
  const auto [ana, anasToken] = services.Change([&] {
    const auto [player, token] = services.players.Create();
    return std::pair(player.id, token);
  });
  const std::string eve = services.Change([&] { return services.players.Create().player.id; });
  const auto ask = [&](const std::string& id, const std::string& token) {
    return Get(service.Port(), "/me", {{platform::PlayerIdHeader, id}, {platform::PlayerTokenHeader, token}});
  };
  EXPECT_EQ(ask(ana, anasToken), (std::pair(200, '"' + ana + '"')));
  EXPECT_EQ(ask(eve, anasToken).first, 401);
  EXPECT_EQ(ask(ana, "").first, 401);
  EXPECT_EQ(Get(service.Port(), "/me").first, 401);
  services.Change([&] {
    services.players.Find(ana)->data.Set("ban", json::Object({{"reason", "bots"}}));
    return true;
  });
  EXPECT_EQ(ask(ana, anasToken).first, 403);
}

// After a restart, thousands of games connect at once. Requests of players who have logged in go before those
// of newcomers.
TEST_F(WebOfPlayersTest, LoggedInPlayersDontWaitAmongNewcomers) {
  Services services(data, core::Folders::Content() / "metagame", "default");
  const Routes routes;
  // The queue reads its clock, which stands still here, once for each request that comes.
  std::atomic<size_t> came = 0;
  const auto turns = std::make_shared<FairQueue>([&] {
    ++came;
    return FairQueue::Clock::time_point();
  });
  const auto door = std::make_shared<MainThreadGate>(services, routes, turns);
  const auto shared =
      std::make_shared<const Platform>(Platform{data, {}, services.controls, services.clock, nullptr, door});
  std::string served;
  const HttpService service("127.0.0.1", 0, [&](httplib::Server& server) {
    server.Get("/(.+)", PlayerRoute(shared, [&](const PlayerRequest& request) {
                 served += request.http.matches[1].str() + " ";
                 return json::Object();
               }));
  });
  door->Remember("her token", "ana");
  std::vector<std::future<void>> asked;
  for (const auto& [path, token] : {std::pair("/ana", "her token"),
                                    {"/anybody", ""},
                                    {"/newcomer", "made up"},
                                    {"/newcomer", "made up"}}) {
    asked.push_back(std::async(std::launch::async, [=, port = service.Port()] {
      testing::WebClient(port).Get(path, {{platform::PlayerTokenHeader, token}});
    }));
    ASSERT_TRUE(core::testing::Until([&] { return came == asked.size(); }, [] {}));  // serves nobody yet
  }
  for (const std::future<void>& one : asked)
    EXPECT_TRUE(core::testing::Until(
        [&] { return one.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
  EXPECT_EQ(served, "newcomer ana anybody newcomer ");  // newcomers still get a turn now and then
}

TEST_F(WebOfPlayersTest, ARepeatedRequestCountsOnce) {
  Services services(data, core::Folders::Content() / "metagame", "default");
  const Routes routes;
  const auto door = std::make_shared<MainThreadGate>(services, routes);
  const auto shared =
      std::make_shared<const Platform>(Platform{data, {}, services.controls, services.clock, nullptr, door});
  const HttpService service("127.0.0.1", 0, [&](httplib::Server& server) {
    server.Post("/earn", PlayerRoute(shared, [](const PlayerRequest& request) {
                  Player& player = request.Asker();
                  Wallet(player).Add("softCurrency", 5);
                  if (request.http.has_param("fails")) throw Refusal(foundation::TarrowCodes::Internal, "no");
                  if (request.http.has_param("long")) return json::Value(std::string(50'000, 'x'));
                  return json::Value(Wallet(player).Balance("softCurrency"));
                }));
    server.Get("/earned", PlayerRoute(shared, [](const PlayerRequest& request) {
                 return json::Value(Wallet(request.Asker()).Balance("softCurrency"));
               }));
  });
  const auto [id, token] = services.Change([&] {
    const auto [player, token] = services.players.Create();
    return std::pair(player.id, token);
  });
  const auto ask = [&](const std::string& key, const char* path, bool isPost) {
    return Get(service.Port(), path,
               {{platform::PlayerIdHeader, id},
                {platform::PlayerTokenHeader, token},
                {platform::IdempotencyKeyHeader, key}},
               isPost ? std::optional("") : std::nullopt);
  };
  const auto earn = [&](const std::string& key, const char* path = "/earn") { return ask(key, path, true); };
  const std::pair first(200, std::string("1005")), second(200, std::string("1010"));
  // A failed request may be repeated with the same key.
  EXPECT_EQ(earn(id + "/a", "/earn?fails=1").first, 500);
  EXPECT_EQ(earn(id + "/a"), first);
  EXPECT_EQ(earn(id + "/b"), second);
  EXPECT_EQ(earn(id + "/a"), first);
  EXPECT_EQ(earn("somebody/a").first, 401);  // another player used this device before
  EXPECT_EQ(Coins(services, id), 1010);

  for (int i = 0; i < 150; ++i) earn(id + "/" + std::to_string(i));
  EXPECT_EQ(services.players.Find(id)->data["answers"].Size(), 100u);
  EXPECT_EQ(earn(id + "/149").second, std::to_string(1010 + 150 * 5));
  services.clock.Move(86401);
  EXPECT_EQ(earn(id + "/149").second, std::to_string(1010 + 151 * 5));
  EXPECT_EQ(ask(id + "/c", "/earned", false).second, std::to_string(1010 + 151 * 5));
  EXPECT_EQ(services.players.Find(id)->data["answers"].Size(), 1u);  // answers to GET requests aren't kept
  for (int i = 0; i < 5; ++i) earn(id + "/long" + std::to_string(i), "/earn?long=1");
  // Few long answers are kept, because each change writes them all.
  EXPECT_EQ(services.players.Find(id)->data["answers"].Size(), 2u);
}

TEST_F(WebOfPlayersTest, PlayersSaveALittleWhileTheDiskIsFull) {
  Backend backend({.data = data, .content = core::Folders::Content() / "metagame"});
  const auto [id, token] = backend.GetServices().Change([&] {
    const auto [player, token] = backend.GetServices().players.Create();
    return std::pair(player.id, token);
  });
  const auto save = [&](size_t size) {
    return Get(backend.PlatformPort(), "/documents/deck",
               {{platform::PlayerIdHeader, id}, {platform::PlayerTokenHeader, token}},
               R"({"account_id":")" + id + R"(","document":")" + std::string(size, 'x') + "\"}")
        .first;
  };
  EXPECT_EQ(save(100'000), 200);
  core::ReplaceFile(data / "controls.json", R"({"leastFreeDisk":1e18})");
  EXPECT_EQ(save(100'001), 503);
  EXPECT_EQ(save(99'999), 200);
  EXPECT_EQ(save(60'000), 200);
  EXPECT_EQ(save(99'999), 503);
}

TEST_F(WebOfPlayersTest, PlayersReadTheirMailInTheirLanguage) {
  Backend backend({.data = data, .content = core::Folders::Content() / "metagame"});
  Services& services = backend.GetServices();
  const std::string id = services.Change([&] { return services.players.Create().player.id; });
  const auto get = [&](const std::string& path) { return Get(backend.PlatformPort(), path); };

  const auto [status, list] = get("/public/rudara/news?player=" + id);
  std::map<std::string, std::string> types;
  const json::Value mails = json::Parse(list);
  for (const json::Value& mail : mails.Items()) {
    types[mail["id"].Text()] = mail["type"].Text();
    EXPECT_NEAR(double(mail["releaseEpoch"].Int()), double(services.clock.Now()), 60);
  }
  EXPECT_EQ(types, (std::map<std::string, std::string>{
                       {"cup", "Community"}, {"gift-1", "claim:resource"}, {"welcome", "news"}}));
  // The list is public, but a gift's content is for its player alone.
  EXPECT_EQ(list.find("softCurrency"), list.npos);
  services.clock.Move(100'000);
  // The dates stay, or the mail would seem new again.
  EXPECT_EQ(get("/public/rudara/news?player=" + id).second, list);

  const std::pair<const char*, const char*> pages[] = {
      {"?template=main_template_claims&language=es", "<h2>Un regalo para ti</h2>"},
      {"?template=main_template_news&language=xx", R"(href="rudara-new://welcome">)"},
      {"/cup?language=en", "<h2>The community cup</h2>"},
      {"/cup?count_wins=7", "<h2>Wins so far: 7</h2>"},
      {"/cup?count_wins=%3Cb%3E", "<h2>Wins so far: 0</h2>"},
      {"/cup-es", "<h2>La copa de la comunidad</h2>"},
      {"/cup-en-booster", "<h2>The community cup</h2>"},
      {"/cup?language=..%2Fwelcome%2Fen", "<h2>The community cup</h2>"}};
  for (const auto& [path, part] : pages)
    EXPECT_NE(get(std::string("/public/rudara/html") + path).second.find(part), std::string::npos) << path;
  // An English article stays readable for Arabic players, whose pages read from the right.
  const std::string fromLeft = R"(<div dir="ltr" align="left">)";
  EXPECT_NE(get("/public/rudara/html/cup-en?language=ar").second.find(fromLeft), std::string::npos);
  EXPECT_EQ(get("/public/rudara/html/cup?language=ar").second.find(fromLeft), std::string::npos);
  EXPECT_EQ(get("/public/rudara/html/..%2Fplatform").first, 404);
  for (const char* path : {"/feeds/api/videos/rally?v=2", "/api/v2/video/rally.json"}) {
    EXPECT_NE(get(path).second.find("/videos/rally.mp4"), std::string::npos) << path;
  }
  EXPECT_EQ(get("/api/v2/video/none.json").first, 404);
  EXPECT_EQ(get("/mail/gift-1/gift.png").second.substr(1, 3), "PNG");
}

TEST_F(WebOfPlayersTest, TheLatestMailComesFirst) {
  const std::filesystem::path content = core::Folders::Data() / "content";
  std::filesystem::create_directories(content);
  std::filesystem::create_directory_symlink(core::Folders::Content() / "metagame", content / "metagame");
  constexpr std::pair<const char*, const char*> mails[] = {
      {"a", ""}, {"b", "2020-02-01T00:00:00Z"}, {"c", "2020-03-01T00:00:00Z"}, {"d", "2020-02-01T00:00:00Z"}};
  for (const auto& [id, released] : mails) {
    json::Value mail = json::Object({{"kind", "news"}, {"title", json::Object({{"en", "The cup"}})}});
    if (*released) mail.Set("released", released);
    std::filesystem::create_directories(content / "mail" / id);
    core::ReplaceFile(content / "mail" / id / "mail.json", json::Write(mail));
  }
  Backend backend({.data = data, .content = content / "metagame"});
  Services& services = backend.GetServices();
  const std::string id = services.Change([&] { return services.players.Create().player.id; });
  const json::Value list =
      json::Parse(Get(backend.PlatformPort(), "/public/rudara/news?player=" + id).second);
  std::string order;
  for (const json::Value& mail : list.Items()) order += mail["id"].Text();
  EXPECT_EQ(order, "cbda");
  EXPECT_EQ(list[0]["releaseEpoch"], json::Value(1583020800)) << "or old news would be new to new players";
  // On an Arabic page, a mail without Arabic still reads from left to right.
  const char* const inArabic = "/public/rudara/html?template=main_template_news&language=ar";
  EXPECT_NE(Get(backend.PlatformPort(), inArabic).second.find(R"(<td dir="ltr" align="left"><h2>The cup)"),
            std::string::npos);
}

}  // namespace
}  // namespace backend
