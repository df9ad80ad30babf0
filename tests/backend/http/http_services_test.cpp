#include <arpa/inet.h>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>
#include <semaphore>

#include "backend/http/country_service.h"
#include "backend/http/http_service.h"
#include "backend/http/object_storage.h"
#include "backend/http/request_end.h"
#include "backend/http/time_service.h"
#include "backend/http/web_client.h"
#include "backend/matches/room_scheduler.h"
#include "backend/platform/platform_services.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/no_more_threads.h"
#include "engine/core/until.h"
#include "engine/http/http_client.h"
#include "engine/http/url.h"
#include "foundation/time/time_source.h"

static std::atomic<bool> areStrangersDialling = false;

// Replaces the system's function. While strangers dial, another one has always just dialled and hung up.
extern "C" int accept4(int listener, sockaddr* from, socklen_t* size, int flags) {
  static const auto usual = reinterpret_cast<decltype(&accept4)>(dlsym(RTLD_NEXT, "accept4"));
  const int caller = usual(listener, from, size, flags);
  if (caller >= 0 || !areStrangersDialling) return caller;
  int ends[2] = {-1, -1};
  socketpair(AF_UNIX, SOCK_STREAM | flags, 0, ends);
  close(ends[1]);
  return ends[0];
}

namespace backend {

class HttpServicesTest : public ::testing::Test {
 protected:
  HttpServicesTest() { std::filesystem::remove_all(_folder); }

  const std::filesystem::path _folder = core::Folders::Data() / "http_services_test";
  Controls _controls{_folder / "controls.json"};
  Clock _clock{_controls};
};

TEST_F(HttpServicesTest, RoomsReportAndAreToldToEndAlsoAfterARestart) {
  std::filesystem::create_directories(_folder);
  const auto file = _folder / "match_servers.json";
  std::optional<Rooms> rooms(std::in_place, _clock, file);
  const auto scheduler = MakeRoomScheduler("127.0.0.1", 0, *rooms);
  testing::WebClient http(scheduler->Port());
  const auto report = [&](const char* body) { return http.Put("/rooms/s1", body).body; };
  EXPECT_EQ(report(R"({"status":"ready","runningMatches":2,"metadata":{"region":"us"}})"),
            R"({"terminate":false})");
  EXPECT_EQ(http.Get("/rooms").body,
            R"({"s1":{"status":"ready","runningMatches":2,"metadata":{"region":"us"}}})");
  EXPECT_EQ(http.Delete("/rooms/s1").status, 200);
  EXPECT_EQ(http.Delete("/rooms/s2").status, 404);
  rooms.reset();
  rooms.emplace(_clock, file);
  EXPECT_EQ(http.Get("/rooms").body,
            R"({"s1":{"status":"terminating","runningMatches":2,"metadata":{"region":"us"}}})");
  core::ReplaceFile(_folder / "controls.json", R"({"clock": 86400})");
  EXPECT_EQ(report("{}"), R"({"terminate":true})");
  std::filesystem::remove(_folder / "controls.json");
  EXPECT_EQ(http.Put("/rooms/s1", "{").status, 400);
  _clock.Move(100);
  EXPECT_TRUE(rooms->All().empty());
}

TEST_F(HttpServicesTest, AServerThatHasOnlySentPingsCountsAsReady) {
  Rooms rooms(_clock);
  rooms.Report("s1", json::Object({{"runningMatches", 0}}));
  EXPECT_EQ(rooms.All()["s1"].status, "ready");
}

TEST_F(HttpServicesTest, ClientsLearnTheBackEndsTime) {
  const auto service = MakeTimeService("127.0.0.1", 0, _clock);
  const auto clock = foundation::MakeHttpClock("http://127.0.0.1:" + std::to_string(service->Port()));
  _clock.Move(86'400);
  clock->Sync();
  while (!clock->ServerTime()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(100));
    core::DispatchQueue::Run();
  }
  EXPECT_NEAR(double(clock->ServerTime()->UnixSeconds() - time(nullptr)), 86'400, 2);
}

TEST_F(HttpServicesTest, AnswersAreCompressedOnlyOnRequest) {
  const auto service = MakeCountryService("127.0.0.1", 0);
  for (const char* coding : {"", "gzip"}) {
    const http::Response answer = core::RunUntilEnded(http::Send(
        {.url = "http://127.0.0.1:" + std::to_string(service->Port()) + "/", .unpacks = *coding != 0}));
    EXPECT_EQ(answer.Header("content-encoding"), coding);
    EXPECT_TRUE(answer.body.starts_with(R"({"countryCode":)")) << answer.body;
  }
}

TEST_F(HttpServicesTest, FormsAndSlowCompressionAreRefused) {
  const auto service = MakeCountryService("127.0.0.1", 0);
  testing::WebClient http(service->Port());
  EXPECT_EQ(http.Get("/", {{"Accept-Encoding", "gzip, deflate, br"}}).get_header_value("Content-Encoding"),
            "");
  EXPECT_EQ(http.Post("/", "--x--", {}, "multipart/form-data; boundary=x").status, 415);
}

TEST_F(HttpServicesTest, TheStorageTakesOnlySignedFilesAndHidesPrivateOnes) {
  using foundation::RequestSigner;
  const RequestSigner signer("key", "secret"), stranger("key", "guess");
  const auto storage = MakeObjectStorage("127.0.0.1", 0, _folder, signer, _controls, _clock);
  testing::WebClient http(storage->Port());
  std::string host = "replays.localhost:" + std::to_string(storage->Port());
  // Operators may have moved the game's clock. Match servers don't know that.
  _clock.Move(86'400);
  const auto text = [](core::DateTime time) { return time.Format("yyyyMMddTHHmmssZ"); };
  const std::string time = text(core::DateTime::Now()),
                    gameTime = text(core::DateTime::FromUnixSeconds(_clock.Now()));

  const auto put = [&](const RequestSigner& by, const char* path, const std::string& acl,
                       const std::string& body) {
    RequestSigner::Request request{
        "PUT", path, {}, {{"host", host}, {"x-amz-acl", acl}, {"x-amz-date", time}}};
    request.headers["x-amz-content-sha256"] = request.contentHash = RequestSigner::HashOf(body);
    httplib::Headers headers(request.headers.begin(), request.headers.end());
    headers.emplace("Authorization", by.Authorization(request, time));
    headers.emplace("x-amz-meta-version", "7");
    return http.Put(path, body, headers, "text/plain").status;
  };
  const httplib::Headers asBucket{{"Host", host}};
  EXPECT_EQ(put(stranger, "/m1.qvr", "public-read", "abc"), 403);
  // Without a right to read, missing objects are refused, too.
  EXPECT_EQ(http.Get("/m1.qvr", asBucket).status, 403);
  EXPECT_EQ(http.Get("/texts/en").status, 404);  // a missing text means that there is no news
  EXPECT_EQ(put(signer, "/m1.qvr", "public-read", "abc"), 200);
  EXPECT_EQ(http.Get("/m1.qvr", asBucket).body, "abc");
  const auto head = http.Head("/replays/m1.qvr");
  EXPECT_EQ(head.get_header_value("x-amz-meta-version"), "7");
  EXPECT_EQ(head.get_header_value("Content-Length"), "3");
  const std::string tag = head.get_header_value("ETag");
  EXPECT_EQ(put(signer, "/m1.qvr", "public-read", "abd"), 200);
  EXPECT_NE(http.Head("/replays/m1.qvr").get_header_value("ETag"), tag);

  const std::string large = std::string(5 << 20, 'x') + "end";
  EXPECT_EQ(put(signer, "/large", "public-read", large), 200);
  EXPECT_EQ(http.Get("/large", asBucket).body, large);

  EXPECT_EQ(put(signer, "/secret", "private", "x"), 200);
  EXPECT_EQ(http.Get("/secret", asBucket).status, 403);
  std::string address = "/secret?";
  for (const auto& [name, value] : signer.Presign({"GET", "/secret", {}, {{"host", host}}}, gameTime, 60))
    address += name + "=" + http::PercentEncoded(value) + "&";
  address.pop_back();
  EXPECT_EQ(http.Get(address, asBucket).body, "x");
  _clock.Move(100);
  EXPECT_EQ(http.Get(address, asBucket).status, 403);
  _clock.Move(-100);

  // Operators may give the storage a name of its own, or take it away again.
  host = "replays.play.example.com";
  EXPECT_EQ(http.Get("/m1.qvr", {{"Host", host}}).body, "abd");
  EXPECT_EQ(put(signer, "/m3.qvr", "public-read", "abe"), 200);
  EXPECT_EQ(http.Get("/m3.qvr", asBucket).body, "abe");
  EXPECT_EQ(http.Get("/replays/m3.qvr").body, "abe");

  core::ReplaceFile(_folder / "controls.json", R"({"leastFreeDisk": 1e18})");
  // Match servers try again to store the replay.
  EXPECT_EQ(put(signer, "/m2.qvr", "public-read", "abc"), 503);
}

TEST_F(HttpServicesTest, NamesUnderLocalhostLeadToTheMetagamesMachine) {
  const auto storage = MakeObjectStorage("127.0.0.2", 0, _folder, {"key", "secret"}, _controls, _clock);
  const http::Request request{"http://texts.localhost:" + std::to_string(storage->Port()) + "/en"};
  const core::Environment::Address usual = core::Environment::At("metagame");
  const auto statusFrom = [&](const char* machine) {
    core::Environment::Set("metagame", {machine, usual.port});
    return core::RunUntilEnded(http::Send(request)).status;
  };
  EXPECT_EQ(statusFrom("127.0.0.2"), 404);  // reached, but there are no news texts
  EXPECT_EQ(statusFrom("127.0.0.3"), 0);    // no server; at 127.0.0.1 another program may have the same port
  core::Environment::Set("metagame", usual);
}

TEST_F(HttpServicesTest, VideosThatNobodyHasMadeShowARally) {
  const std::filesystem::path content = core::Folders::Content();
  const auto storage = MakeObjectStorage("127.0.0.1", 0, _folder, {"key", "secret"}, _controls, _clock,
                                         content, content / "notifications");
  testing::WebClient http(storage->Port());
  std::filesystem::remove_all(_folder);  // operators may delete stored files at any time
  EXPECT_EQ(http.Get("/notifications/free_bag.png").status, 200);
  const auto video = http.Get("/videos/tutorial/en/welcome.mp4");
  ASSERT_EQ(video.status, 200);
  EXPECT_EQ(video.body.substr(4, 4), "ftyp");
  EXPECT_EQ(http.Head("/videos/any/other.mp4").get_header_value("ETag"), video.get_header_value("ETag"));
  // In these folders, a rally would be taken for the player's own match, or hide explanatory pictures.
  for (const char* folder : {"tower", "boosters", "football", "pop-a-barrel"})
    EXPECT_NE(http.Get("/videos/" + std::string(folder) + "/1.mp4").status, 200) << folder;
}

// Players behind TLS can't load pictures, videos and art from http addresses.
TEST_F(HttpServicesTest, AddressesForPlayersBeginAsTheirProxySays) {
  const std::filesystem::path content = core::Folders::Content();
  const auto storage =
      MakeObjectStorage("127.0.0.1", 0, _folder / "objects", {"key", "secret"}, _controls, _clock, content);
  const HttpService platform("127.0.0.1", 0, [&](httplib::Server& server) {
    AddPlatformServices(server, _folder, content, _controls, _clock);
  });
  testing::WebClient files(storage->Port()), http(platform.Port());
  for (const auto& [proxySays, scheme] :
       {std::pair("https", "https"), std::pair("http", "http"), std::pair("ftp", "http")}) {
    const httplib::Headers headers{{"Host", "play.example.com"}, {"X-Forwarded-Proto", proxySays}};
    const std::string server = std::string(scheme) + "://play.example.com/";
    EXPECT_EQ(files.Get("/content/android/1/assetbundles_url.txt", headers)
                  .get_header_value("x-amz-meta-assetbundle-url"),
              server + "content/bundles/1");
    const json::Value popups =
        json::Parse(http.Get("/api/v1/games/1/popups?ids=gem-rush", headers).body)["popups"];
    EXPECT_EQ(popups.Items()[0]["images"].Items()[0]["url"], server + "popups/gem-rush/buy.png");
    const json::Value videos = json::Parse(http.Get("/api/v2/video/rally.json", headers).body);
    EXPECT_EQ(videos.Items()[0]["url"], server + "videos/rally.mp4");
  }
}

// Sends anything.
class Stranger {
 public:
  explicit Stranger(uint16_t port, const char* from = "127.0.0.1") {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    inet_pton(AF_INET, from, &address.sin_addr);
    EXPECT_EQ(bind(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    EXPECT_EQ(connect(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
  }
  ~Stranger() { close(_socket); }
  bool Send(const std::string& text) const {  // false if the other side has hung up
    return send(_socket, text.data(), text.size(), MSG_NOSIGNAL) > 0;
  }
  std::string Answer() const {  // all until the other side hangs up
    std::string answer;
    char bytes[1024];
    for (ssize_t count; (count = recv(_socket, bytes, sizeof bytes, 0)) > 0;) answer.append(bytes, count);
    return answer;
  }
  bool IsConnected() const {
    char next;
    return recv(_socket, &next, 1, MSG_PEEK | MSG_DONTWAIT) < 0 && errno == EAGAIN;
  }

 private:
  const int _socket = socket(AF_INET, SOCK_STREAM, 0);
};

TEST_F(HttpServicesTest, AFirstLineWithManyBlanksIsRefusedAtOnce) {
  const auto service = MakeCountryService("127.0.0.1", 0);
  for (const std::string& blanks : {std::string(8000, ' '), std::string("\t")}) {
    const Stranger stranger(service->Port());
    stranger.Send("GET" + blanks + "/ HTTP/1.1\r\n\r\n");
    EXPECT_TRUE(stranger.Answer().starts_with("HTTP/1.1 400 "));
  }
}

TEST_F(HttpServicesTest, SlowCallersKeepNobodyWaiting) {
  const auto service = MakeTimeService("127.0.0.1", 0, _clock);
  std::deque<Stranger> strangers;
  for (int i = 0; i < 400; ++i)  // more callers than there are threads
    strangers.emplace_back(service->Port(), std::array{"127.0.0.2", "127.0.0.3", "127.0.0.4"}[i % 3])
        .Send("POST / HTTP/1.1\r\nContent-Length: 1000\r\n\r\nx");
  EXPECT_EQ(testing::WebClient(service->Port()).Get("/").status, 200);
  EXPECT_TRUE(strangers.front().IsConnected());  // nobody had to wait until others were cut off
}

TEST_F(HttpServicesTest, EndlessNewConnectionsKeepNobodyWaiting) {
  const auto service = MakeTimeService("127.0.0.1", 0, _clock);
  areStrangersDialling = true;
  EXPECT_EQ(testing::WebClient(service->Port()).Get("/").status, 200);
  areStrangersDialling = false;
}

TEST_F(HttpServicesTest, ATooLargeRequestGetsAnAnswer) {
  Rooms rooms(_clock);
  const auto scheduler = MakeRoomScheduler("127.0.0.1", 0, rooms);
  testing::WebClient http(scheduler->Port());
  EXPECT_EQ(http.Put("/rooms/s1", std::string(3 << 19, ' ')).status, 413);
  EXPECT_EQ(http.Put("/rooms/s1", "{}", {{"Expect", "100-continue"}}).status, 200);
}

TEST_F(HttpServicesTest, CallersWaitWhenTheSystemGivesNoMoreThreads) {
  std::promise<void> goOn;
  std::atomic<int> served = 0;
  const HttpService service("127.0.0.1", 0, [&](httplib::Server& server) {
    server.Get("/", [&, wait = goOn.get_future().share()](const httplib::Request&, httplib::Response&) {
      wait.wait();
      ++served;
    });
  });
  const core::testing::NoMoreThreads none;
  std::deque<Stranger> strangers;
  for (int i = 0; i < 3; ++i) strangers.emplace_back(service.Port()).Send("GET / HTTP/1.1\r\n\r\n");
  // The network thread refuses this request by itself. Once its answer is here, the three others have been
  // accepted, too.
  EXPECT_EQ(testing::WebClient(service.Port()).Put("/", std::string(3 << 19, ' ')).status, 413);
  goOn.set_value();
  EXPECT_TRUE(core::testing::Until([&] { return served == 3; }));
}

TEST_F(HttpServicesTest, AnAddressTakesAFewThreadsAndItsOtherRequestsWaitInLine) {
  std::promise<void> goOn;
  std::atomic<int> begun = 0, quick = 0;
  std::optional<HttpService> service(
      std::in_place, "127.0.0.1", 0, [&, wait = goOn.get_future().share()](httplib::Server& server) {
        server.Get("/quick", [&](const httplib::Request&, httplib::Response&) { ++quick; });
        server.Get("/work", [&, wait](const httplib::Request&, httplib::Response&) {
          ++begun;
          wait.wait();
        });
        server.Get("/wait", [&, wait](const httplib::Request&, httplib::Response&) {
          HttpService::LetNextBegin();
          ++begun;
          wait.wait();
        });
      });
  std::deque<Stranger> strangers;
  const auto ask = [&](const char* from, const std::string& path, int count = 40) {
    for (int i = 0; i < count; ++i)
      strangers.emplace_back(service->Port(), from).Send("GET " + path + " HTTP/1.1\r\n\r\n");
  };
  ask("127.0.0.2", "/quick", 300);  // as many games as may share an address, all at once
  EXPECT_TRUE(core::testing::Until([&] { return quick == 300; }));
  ask("127.0.0.3", "/wait");
  EXPECT_TRUE(core::testing::Until([&] { return begun == 32; }));
  ask("127.0.0.4", "/work");
  EXPECT_TRUE(core::testing::Until([&] { return begun == 36; }));
  // A service that ends doesn't serve those in line any more.
  const auto end = std::async([&] { service.reset(); });
  EXPECT_TRUE(core::testing::Until([&] { return !strangers.back().IsConnected(); }));
  goOn.set_value();
  end.wait();
  EXPECT_EQ(begun, 36);
}

// Otherwise strangers behind a proxy could fill the memory with large requests.
TEST_F(HttpServicesTest, OnlyLargeRequestsOfAProxyWaitInLineAndItsClientsTakeTurns) {
  std::counting_semaphore<> goOn(0);
  std::atomic<int> begun = 0, begunOfPlayer = 0, ended = 0;
  const std::string answer(1 << 20, 'x');  // is sent in several pieces
  const HttpService service("127.0.0.1", 0, [&](httplib::Server& server) {
    server.Post("/", [&](const httplib::Request& request, httplib::Response& response) {
      if (request.body.size() > 1000) {
        if (request.get_header_value("X-Real-IP") == "10.0.0.2") ++begunOfPlayer;
        ++begun;
        goOn.acquire();
        ++ended;
      }
      response.set_content_provider(answer.size(), "text/plain", [&](size_t start, size_t size, auto& sink) {
        return sink.write(answer.data() + start, size);
      });
    });
  });
  std::deque<Stranger> strangers;
  const auto sendLarge = [&](const std::string& client) {
    strangers.emplace_back(service.Port())
        .Send("POST / HTTP/1.1\r\nX-Real-IP: " + client + "\r\nContent-Length: 200000\r\n\r\n" +
              std::string(200'000, 'x'));
  };
  for (int i = 0; i < 40; ++i) sendLarge("10.0.0.1");
  EXPECT_TRUE(core::testing::Until([&] { return begun == 8; }));
  sendLarge("10.0.0.2");
  EXPECT_EQ(testing::WebClient(service.Port()).Post("/", "small").body, answer);
  EXPECT_EQ(begun, 8);
  goOn.release(2);
  EXPECT_TRUE(core::testing::Until([&] { return begun == 10; }));
  EXPECT_EQ(begunOfPlayer, 1);
  goOn.release(39);
  EXPECT_TRUE(core::testing::Until([&] { return ended == 41; }));
}

TEST(RequestEndTest, EndsWhereItsHeadSays) {
  const struct {
    std::string_view request;
    bool isTooLarge = false;
  } cases[] = {
      {"GET / HTTP/1.1\r\n\r\n"},
      {"PUT / HTTP/1.1\r\ncontent-length:  3\r\nHost: here\r\n\r\na\r\n"},
      {"PUT / HTTP/1.1\r\nTransfer-Encoding: "
       "chunked\r\n\r\n4\r\n\r\n\r\n\r\nB;x=1\r\n0123456789a\r\n0\r\n\r\n"},
      {"PUT / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n0\r\nTrailer: x\r\n\r\n"},
      {"PUT / HTTP/1.1\r\nContent-Length: 70000\r\n\r\n", true},
      {"PUT / HTTP/1.1\r\nContent-Length: 99999999999999999999\r\n\r\n", true},
      {"PUT / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\nfffffffffffffff0\r\n", true},
  };
  for (const auto& [request, isTooLarge] : cases) {
    RequestEndFinder end(1000);
    for (size_t size = 1; size < request.size(); ++size)
      EXPECT_EQ(end.Find(request.substr(0, size)), std::nullopt) << request << size;
    const std::string more = std::string(request) + "GET / HTTP/1.1\r\n\r\n";
    EXPECT_EQ(end.Find(more), isTooLarge ? std::nullopt : std::optional(request.size())) << request;
    EXPECT_EQ(end.IsTooLarge(), isTooLarge) << request;
  }
}

TEST_F(HttpServicesTest, EndlessRequestsAreCutOff) {
  Rooms rooms(_clock);
  const auto scheduler = MakeRoomScheduler("127.0.0.1", 0, rooms);
  const Stranger stranger(scheduler->Port());
  EXPECT_TRUE(stranger.Send("PUT /rooms/s1 HTTP/1.1\r\nHost: here\r\nTransfer-Encoding: chunked\r\n\r\n"));
  const std::string piece = "10000\r\n" + std::string(0x10000, 'x') + "\r\n";
  int pieces = 0;
  while (pieces < 10'000 && stranger.Send(piece)) ++pieces;
  EXPECT_LT(pieces, 1000);
}

}  // namespace backend
