/*
 * Runs a ResourceManager with a real folder on disk and a replaced network transport. A test puts
 * the service's JSON in `answer`, asks for popups by id and runs the dispatch queue. It then
 * compares three records: the events in `ends`, the addresses in `requests` and the files under
 * `folder`. Because the folder outlives a manager, creating a new manager over it shows what is
 * reused from disk and what is downloaded again.
 */
#include "platform/popups/resource_manager.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/text.h"
#include "foundation/network/secure_networking.h"
#include "platform/api/recording_analytics.h"

namespace platform {
namespace {

using Net = foundation::SecureNetworking;

// A service that returns the popups in `answer`, and their pictures.
class ResourceManagerTest : public core::EngineTest {
 protected:
  ResourceManagerTest() {
    Net::Transport = [this](const http::Request& request) {
      requests.push_back(request.url);
      http::Response response;
      response.status = status;
      response.body = answer;
      if (request.url.find("/popups?") == request.url.npos) {
        response.status = request.url.ends_with(".png") ? 200 : 404;
        response.body = "picture " + request.url;
      }
      return core::Task<http::Response>::Completed(response);
    };
    Start();
  }
  ~ResourceManagerTest() override { Net::Transport = original; }

  // Acts as a restart of the game: the new service and manager know just what lies in `folder`.
  // The request log starts afresh, so sizes checked later count from here, whereas `ends` is
  // cleared by Ask.
  void Start() {
    requests.clear();
    service = std::make_shared<ApiClient>("https://liveops.example:81/some/path", "p 1", 12);
    manager = core::Make<ResourceManager>(std::make_shared<PopupEvents>("popuptool:", "1", analytics),
                                          service, folder, [] { return "en"; });
    finished = manager->OnResourceDownloaded.Add([this](const auto& args) {
      ends.push_back(args.Data->Id + " " + std::to_string(args.DownloadQueueCount));
    });
    failed = manager->OnResourceErrorDownload.Add(
        [this](const auto& args) { ends.push_back(args.Id + ": " + args.ErrorMessage); });
  }

  // Asks for these popups. Returns how each download ended.
  std::string Ask(const std::vector<std::string>& ids) {
    // Events of an earlier call are dropped, so an empty result means that nothing finished or
    // failed during this one. `requests` keeps growing until the next Start.
    ends.clear();
    manager->UpdatePopupsToDownload(ids);
    core::DispatchQueue::Run();
    return core::Join(ends, ", ");
  }

  // `more` must hold at least one JSON member, since the text before it ends with a comma. In the
  // page, {{panel}} is filled by the picture whose templateKey is "panel"; {{price}} stays until
  // TransformPopup gets a value for it.
  static std::string Popups(const std::string& id, const std::string& more) {
    return R"({"popups":[{"id":")" + id + R"(","html":"<img src={{panel}}>{{price}}","hashHtml":"1f",)" +
           more + "}]}";
  }
  static std::string Pictures(const std::string& name, const std::string& url = "http://pictures/a.png") {
    return R"("images":[{"key":")" + name + R"(","url":")" + url + R"(","templateKey":"panel"}])";
  }
  std::string Page(const std::string& id) const {
    return core::ReadFile(manager->GetPopupHtmlPath(id)).value_or("none");
  }

  const std::filesystem::path folder = core::Folders::Data();
  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  // Initialized before the constructor body replaces the transport, so it holds the one that the
  // destructor has to put back for later tests.
  const decltype(Net::Transport) original = Net::Transport;
  int32_t status = 200;
  std::string answer;
  std::vector<std::string> requests, ends;
  std::shared_ptr<PopupService> service;
  std::shared_ptr<ResourceManager> manager;
  core::Connection finished, failed;
};

TEST_F(ResourceManagerTest, APopupIsLoadedOnceAndServesUntilItsPageChanges) {
  const std::string offers = R"(,"offers":[{"id":"gems","sku":"s","initialSupply":2,"supply":2}])";
  answer = Popups("welcome", Pictures("resources/a.png") + offers);
  // The empty id and the duplicate are dropped: three ids lead to one popup request and one event,
  // with 0 downloads left in the queue.
  EXPECT_EQ(Ask({"welcome", "", "welcome"}), "welcome 0");
  // Scheme, host and port of the service address are kept, but its path "/some/path" gives way to
  // the API path. The player "p 1" is escaped as p%201.
  EXPECT_EQ(requests,
            (std::vector<std::string>{
                "https://liveops.example:81/api/v1/games/12/popups?ids=welcome&language=en&playerId=p%201",
                "http://pictures/a.png"}));
  // The key "resources/a.png" loses its directory, and the picture lies beside the page, so the
  // page can name it as plain a.png.
  EXPECT_EQ(Page("welcome"), "<img src=a.png>{{price}}\n");
  EXPECT_EQ(core::ReadFile(manager->GetPopupHtmlPath("welcome").parent_path() / "a.png"),
            "picture http://pictures/a.png");
  EXPECT_EQ(Ask({"welcome"}), "");

  const OffersDataSynchronizer supplies(folder);
  OfferData bought{"gems", "s", 2, 2};
  // One of two gems is sold, which leaves 1 on disk. The service goes on reporting a supply of 2,
  // and the check after the restart shows that this doesn't overwrite the player's remaining 1.
  supplies.Sell(bought);
  Start();
  // The hash is still "1f", so the stored page and picture serve again, while the new end date is
  // taken over from the answer.
  answer = Popups("welcome", Pictures("resources/a.png") + offers + R"(,"endDate":"2030-01-01")");
  EXPECT_EQ(Ask({"welcome"}), "welcome 0");
  EXPECT_EQ(requests.size(), 1) << "no picture";
  EXPECT_EQ(manager->GetPopupDataById("welcome")->EndDate, "2030-01-01");
  EXPECT_EQ(supplies.LoadSharedOfferDataResource("gems"), 1);

  const std::filesystem::path own = manager->GetPopupHtmlPath("welcome").parent_path();
  // Each change spoils one thing that a stored page depends on: its hash, a picture, the done.bin
  // marker, the metadata or the stored offers. Any one of them must cause a full download, seen as
  // a second request for the picture. The download also repairs the damage, so the next round
  // starts from a complete page.
  const std::function<void()> changes[] = {
      [&] { answer = core::Replace(answer, "1f", "20"); },
      [&] { std::filesystem::remove(own / "a.png"); },
      [&] { std::filesystem::remove(own / "done.bin"); },
      [&] { core::ReplaceFile(own / "welcome.metadata", "?"); },
      [&] { std::filesystem::remove_all(folder / "offers"); },
  };
  for (size_t i = 0; i < std::size(changes); ++i) {
    Start();
    changes[i]();
    EXPECT_EQ(Ask({"welcome"}), "welcome 0");
    EXPECT_EQ(requests.size(), 2) << i;
  }
}

TEST_F(ResourceManagerTest, AFailedDownloadIsReportedOnceAndMayBeRequestedAgain) {
  struct Case {
    int32_t status;
    std::string id, answer, error;
  };
  const std::string wanted = Popups("a", Pictures("a.png"));
  // An answer that holds just popup "b" counts as empty when "a" was asked for. Names with "../"
  // are refused for popups and pictures alike, because both become parts of file paths.
  const Case cases[] = {
      {404, "a", "", "response status code: 404. Should retry"},
      {200, "a", "<html>", "exception occurred when parsing and processing response data"},
      {200, "a", "{}", "Popups json data is empty"},
      {200, "a", Popups("b", Pictures("a.png")), "Popups json data is empty"},
      {200, "../a", Popups("../a", Pictures("a.png")), R"("../a" is no name for a popup)"},
      {200, "a", Popups("a", Pictures("../../a.png")), R"("../../a.png" is no name for a picture)"},
      {200, "a", Popups("a", Pictures("a.png", "http://gone")),
       "Error while downloading resources of popup a: 404"},
      {200, "a", Popups("a", R"("category":"CATEGORY_ROLLING_OFFER")"),
       "nobody can show a popup of the category CATEGORY_ROLLING_OFFER"},
  };
  for (const Case& wrong : cases) {
    Start();
    status = wrong.status;
    answer = wrong.answer;
    EXPECT_EQ(Ask({wrong.id}), wrong.id + ": " + wrong.error);
    EXPECT_FALSE(manager->GetPopupDataById(wrong.id));
    // The same manager is asked again without a restart, so an id that failed must not remain
    // marked as being downloaded or finished.
    status = 200;
    answer = wanted;
    EXPECT_EQ(Ask({"a"}), "a 0") << wrong.error;
    // Without this the next round would find a finished page for "a", and its faulty answer might
    // not lead to a download.
    std::filesystem::remove_all(folder / "_popuptool");
  }
  // From the popup's directory _popuptool/a, the name "../../a.png" would lead to this very file.
  EXPECT_FALSE(std::filesystem::exists(folder / "a.png"));
}

TEST_F(ResourceManagerTest, AListenerThatFailsOrLeavesHarmsNobody) {
  answer = R"({"popups":[{"id":"a","html":"a"},{"id":"b","html":"b"}]})";
  // The exception must neither keep the fixture's own listener from recording the event nor stop
  // the later download of "b".
  auto listener = manager->OnResourceDownloaded.Add([](const auto&) { throw core::Error("not now"); });
  EXPECT_EQ(Ask({"a"}), "a 0");
  EXPECT_EQ(Ask({"b"}), "b 0");
  // The listener drops the fixture's pointer to the manager while that manager is raising the
  // event and a second popup is still wanted. The test demands that the queue runs to its end
  // regardless.
  listener = manager->OnResourceDownloaded.Add([this](const auto&) { manager = nullptr; });
  std::filesystem::remove_all(folder / "_popuptool");
  manager->ResetCache();
  manager->UpdatePopupsToDownload({"a", "b"});
  core::DispatchQueue::Run();
  EXPECT_FALSE(manager);
}

TEST_F(ResourceManagerTest, PagesTellPricesAndTheNextOffersPicture) {
  answer = Popups("a", R"("images":[{"key":"1.png","url":"http://p/1.png","templateKey":"panel"},
                                    {"key":"2.png","url":"http://p/2.png","templateKey":"panel"}])");
  EXPECT_FALSE(manager->TransformPopup(PopupData{.Id = "a"}, {}, 0));
  Ask({"a"});
  const PopupData popup = *manager->GetPopupDataById("a");
  // Both pictures share the key "panel", and the order chooses between them, starting over after
  // the last: 2 leads back to picture 1. A negative order gives the first one. Since picture 2
  // appears after a round that wrote picture 1, pages must be built from the unfilled template and
  // not from the previous result.
  for (const auto& [order, picture] :
       std::map<int32_t, std::string>{{-1, "1"}, {0, "1"}, {1, "2"}, {2, "1"}}) {
    EXPECT_TRUE(manager->TransformPopup(popup, {{"{{price}}", "$ 2"}}, order));
    EXPECT_EQ(Page("a"), "<img src=" + picture + ".png>$ 2\n");
  }
}

TEST_F(ResourceManagerTest, WhilePausedNothingIsAskedAndPopupsComeAfterwards) {
  answer = Popups("a", Pictures("a.png"));
  manager->SetDownloadEnabled(false);
  EXPECT_EQ(Ask({"a"}), "");
  // The manager's pause also holds for direct calls to the service: they fail with a 403 made up
  // locally, as the empty request log proves.
  for (const core::Task<>& asking : {service->GetPopupsById({"a"}, "en").WithoutValue(),
                                     service->GetPopupIdsWithTags("en").WithoutValue()})
    try {
      asking.Get();
      ADD_FAILURE();
    } catch (const ApiError& error) {
      EXPECT_EQ(error.StatusCode, 403);
      EXPECT_STREQ(error.what(), "Popup API calls are paused");
    }
  EXPECT_TRUE(requests.empty());
  // The popup isn't asked for again here: the request made during the pause is remembered and
  // carried out now.
  manager->SetDownloadEnabled(true);
  core::DispatchQueue::Run();
  EXPECT_EQ(ends, std::vector<std::string>{"a 0"});
}

TEST_F(ResourceManagerTest, AllPopupsCanBeDeletedAndDownloadedAgain) {
  answer = Popups("a", Pictures("a.png"));
  Ask({"a"});
  manager->ClearsCache = false;
  manager->CleanAllCache();
  // With ClearsCache off, cleaning leaves the popup in place, so there is nothing to download and
  // no event.
  EXPECT_EQ(Ask({"a"}), "");
  manager->ClearsCache = true;
  manager->CleanAllCache();
  EXPECT_FALSE(manager->GetPopupDataById("a") || std::filesystem::exists(folder / "_popuptool"));
  EXPECT_EQ(Ask({"a"}), "a 0");
  // Two downloads, each with one request for the popup and one for its picture.
  EXPECT_EQ(requests.size(), 4);

  // A popup whose download is interrupted by the cleaning is downloaded again, too.
  const auto usual = Net::Transport;
  // Keeps the picture's answer open, so that the cleaning falls in the middle of the download of
  // "b".
  const core::CompletionSource<http::Response> picture;
  Net::Transport = [&](const http::Request& request) {
    return request.url.ends_with(".png") ? picture.GetTask() : usual(request);
  };
  answer = Popups("b", Pictures("b.png"));
  EXPECT_EQ(Ask({"b"}), "");
  manager->CleanAllCache();
  http::Response late;
  late.status = 200;
  picture.Complete(late);
  core::DispatchQueue::Run();
  EXPECT_EQ(ends, std::vector<std::string>{"b 0"});
  EXPECT_NE(Page("b"), "none");
}

TEST_F(ResourceManagerTest, APopupInTheFormerLanguageNoLongerComes) {
  const auto usual = Net::Transport;
  const core::CompletionSource<http::Response> former;
  Net::Transport = [&](const http::Request&) { return former.GetTask(); };
  EXPECT_EQ(Ask({"a"}), "");
  Net::Transport = usual;
  answer = R"({"popups":[{"id":"a","html":"Hola"}]})";
  // Resetting the cache stands for the change of language, as the fixture's language function
  // returns "en" throughout. The request still under way thereby becomes outdated.
  manager->ResetCache();
  manager->UpdatePopupsToDownload({"a"});
  // The old answer arrives after the new request was made. It must neither raise a second event
  // nor replace "Hola" on the page.
  former.Complete({.status = 200, .body = R"({"popups":[{"id":"a","html":"Hello"}]})"});
  core::DispatchQueue::Run();
  EXPECT_EQ(ends, std::vector<std::string>{"a 0"});
  EXPECT_EQ(Page("a"), "Hola\n");
}

TEST_F(ResourceManagerTest, AGameMayBringThePicturesItself) {
  struct Painter final : ResourceDownloader {
    using ResourceDownloader::ResourceDownloader;
    core::Task<> DownloadImage(RemoteImageData image, std::filesystem::path file) override {
      core::ReplaceFile(file, "painted " + image.ImageKey);
      return core::Task<>::Completed();
    }
  };
  // Has to be set before the popup is asked for. The single request counted below is the one for
  // the popup data, as Painter writes the picture without the network.
  manager->DownloaderBuilder = core::Make<Painter, std::shared_ptr<const PopupData>, std::filesystem::path,
                                          std::shared_ptr<PopupEvents>>;
  answer = Popups("a", Pictures("a.png"));
  EXPECT_EQ(Ask({"a"}), "a 0");
  EXPECT_EQ(requests.size(), 1);
  // The image key handed to the downloader is the templateKey "panel", while the file is named
  // after the key "a.png".
  EXPECT_EQ(core::ReadFile(folder / "_popuptool" / "a" / "a.png"), "painted panel");
  EXPECT_EQ(Page("a"), "<img src=a.png>{{price}}\n");
}

TEST_F(ResourceManagerTest, PagesThatNobodyAsksForGoInTime) {
  answer = Popups("a", R"("offers":[{"id":"gems"}])");
  Ask({"a"});
  const auto popups = folder / "_popuptool";
  // The age of a page is taken from the write time of its done.bin: 29 days are kept and 31 are
  // not. The younger age must come first, because the second round deletes the page.
  for (const int days : {29, 31}) {
    std::filesystem::last_write_time(popups / "a" / "done.bin",
                                     std::filesystem::file_time_type::clock::now() - std::chrono::days(days));
    // A directory without done.bin is an unfinished download and goes at once, whatever its age.
    std::filesystem::create_directories(popups / "half");
    Start();
    answer = Popups("b", Pictures("b.png"));
    Ask({"b"});
    EXPECT_EQ(Page("a") == "none", days == 31);
    EXPECT_NE(Page("b"), "none");
    EXPECT_FALSE(std::filesystem::exists(popups / "half"));
  }
  // Stored offers outlive the page that brought them, so a popup that returns later finds the
  // supply that was left.
  EXPECT_TRUE(OffersDataSynchronizer(folder).LoadSharedOfferDataResource("gems"));
}

}  // namespace
}  // namespace platform
