#include <sys/resource.h>
#include <zip.h>

#include <csignal>

#include "backend/controls.h"
#include "backend/http/httplib_server.h"
#include "backend/http/object_storage.h"
#include "backend/http/object_storage_files.h"
#include "backend/platform/platform_services.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/input/input.h"
#include "engine/render/device.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "metagame/online_platform.h"
#include "platform/api/recording_telemetry.h"
#include "platform/playtest/cache_manager.h"
#include "platform/playtest/playtest_analytics_trigger.h"
#include "platform/playtest/playtest_manager.h"

namespace platform {
namespace {

namespace fs = std::filesystem;
using metagame::OnlinePlatform;
using metagame::OnlinePlayer;

// Pictures by file name.
using Pictures = std::map<std::string, std::shared_ptr<render::Texture>>;

void Unpack(const std::string& archive, Pictures& pictures) {
  zip_source_t* const source = zip_source_buffer_create(archive.data(), archive.size(), 0, nullptr);
  zip_t* const zip = zip_open_from_source(source, ZIP_RDONLY, nullptr);
  for (int64_t i = 0; i < zip_get_num_entries(zip, 0); ++i) {
    zip_stat_t entry;
    zip_stat_index(zip, uint64_t(i), 0, &entry);
    std::vector<std::byte> bytes(entry.size);
    zip_file_t* const file = zip_fopen_index(zip, uint64_t(i), 0);
    EXPECT_EQ(zip_fread(file, bytes.data(), entry.size), int64_t(entry.size));
    zip_fclose(file);
    EXPECT_TRUE(pictures.emplace(entry.name, render::Texture::Decode(bytes, entry.name)).second);
  }
  zip_discard(zip);
}

struct PlaytestTest : metagame::OnlineTest {
  PlaytestTest() {
    CopyContent();
    Offer("min_duration", 1);
    StartBackend();
    input::Input::Start();
    input::Input::ReportScreen({450, 800}, 160);
    render::Screen::SetResolution(450, 800);
  }
  ~PlaytestTest() override { input::Input::Reset(); }

  logging::Capture log;

  // Offers the shipped experiment with small archives and one changed attribute.
  void Offer(const char* attribute, const json::Value& value) {
    json::Value all = json::ParseFile(core::Folders::Content() / "playtest" / "experiments.json");
    json::Value experiment = all["experiments"][0], attributes = experiment["attrs"];
    attributes.Set("min_duration", 1);
    attributes.Set("flush_interval_ms", 2000);
    attributes.Set("target_resolution", 144);
    attributes.Set(attribute, value);
    experiment.Set("attrs", attributes);
    json::Value unsound = experiment;
    unsound.Remove("attrs");
    fs::create_directories(Folder());
    core::ReplaceFile(Folder() / "experiments.json",
                      json::Write(json::Object({{"experiments", json::Array({unsound, experiment})}})));
  }
  fs::path Folder() const { return content.parent_path() / "playtest"; }

  static void WithPlaytest(OrvanePlatformBuilder& builder) { builder.WithAnalytics("", {}).WithPlaytest(); }

  static void Start(OnlinePlatform& device) {
    bool isFilming = false;
    const core::Connection started = device->Playtest->OnStart.Add([&] { isFilming = true; });
    ASSERT_TRUE(Until([&] {
      if (!isFilming) device->Analytics->SendEvent("PressedPlayOnMain");
      return isFilming;
    }));
  }
  static void Play(double seconds) { core::Frame::Step(0.1, int(seconds * 10)); }

  static fs::path Waiting(const OnlinePlatform& device) {
    return device.Folder() / "player" / "playtest-recordings";
  }
  static bool IsEmpty(const fs::path& folder) { return !fs::exists(folder) || fs::is_empty(folder); }

  // Returns the number of the chunk that pictures are added to, or 0 while others are being archived.
  static int OpenChunk(const fs::path& folder) try {
    int chunk = 0;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
      if (entry.is_directory() && entry.path().filename().string().size() == 4)
        chunk = chunk == 0 ? std::stoi(entry.path().filename()) : -1;
    return std::max(chunk, 0);
  } catch (const fs::filesystem_error&) {
    return 0;  // a folder has just been removed
  }

  static ui::Image& Cover(core::Color color) {
    ui::RectTransform& rect =
        ui::RectTransform::Create("ground", &ui::Canvas::Create("screen", 0).GetTransform());
    rect.Fill();
    ui::Image& image = rect.GetObject().Add<ui::Image>();
    image.color = color;
    return image;
  }

  // Returns the back end's records of all recordings.
  static std::vector<json::Value> Recordings() {
    std::vector<json::Value> all;
    const fs::path folder = core::Folders::Data() / "backend" / "playtest" / "first-match";
    if (fs::exists(folder))
      for (const auto& file : fs::directory_iterator(folder))
        if (file.path().extension() == ".json") all.push_back(json::ParseFile(file.path()));
    return all;
  }
  static int CountFinished() {
    return int(std::ranges::count(Recordings(), json::Value(true),
                                  [](const json::Value& recording) { return recording["finished"]; }));
  }
  static bool UntilSent(const OnlinePlatform& device, int recordings) {
    return Until([&] { return CountFinished() == recordings && IsEmpty(Waiting(device)); });
  }

  // A recording's pictures in the storage.
  struct Film {
    explicit Film(const json::Value& recording) {
      const backend::ObjectStorageFiles storage(core::Folders::Data() / "backend" / "objects");
      const std::string folder = "playtest/first-match/" + recording["id"].Text() + "/";
      while (const auto archive = storage.Read(folder + core::FormatNumber(archives + 1, "D4") + ".zip")) {
        Unpack(*archive, pictures);
        ++archives;
      }
      if (const auto data = storage.Read(folder + "metadata.json")) timeline = *data;
    }
    json::Value Frames() const { return json::Parse(timeline)["data"]; }

    Pictures pictures;
    int archives = 0;
    std::string timeline;
  };
};

// The mark follows the finger, so pictures must show it where the finger was.
TEST_F(PlaytestTest, FilmsWhatThePlayerDoesAndSendsItAll) {
  const render::Device graphics({.title = "test"});
  const core::Connection drawing = render::Screen::Start();
  ui::Image& ground = Cover(core::Color::Black);
  ui::RectTransform& mark = ui::RectTransform::Create("mark", &ground.GetRect());
  mark.GetObject().Add<ui::Image>().color = core::Color::White;

  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithPlaytest);
  Start(device);
  EXPECT_TRUE(log.Contains("An experiment can't be read"));
  for (int swipe = 0; swipe < 4; ++swipe)
    for (int i = 0; i <= 10; ++i) {
      const core::Vector2 finger{60.f + 33 * float(i), 100.f + 150 * float(swipe) + 10 * float(i)};
      const core::Vector2 place{finger.x / 450, finger.y / 800}, half{0.04f, 0.04f * 450 / 800};
      mark.SetAnchors(place - half, place + half);
      input::Input::ReportTouch(0,
                                i == 0    ? input::TouchPhase::Began
                                : i == 10 ? input::TouchPhase::Ended
                                          : input::TouchPhase::Moved,
                                finger);
      core::Frame::Step(0.1);
    }
  device->Analytics->SendEvent("MatchFinished");
  ASSERT_TRUE(UntilSent(device, 1));

  const Film film(Recordings()[0]);
  const json::Value frames = film.Frames();
  ASSERT_EQ(frames.Size(), film.pictures.size());
  int touches = 0;
  for (size_t i = 0; i < frames.Size(); ++i) {
    if (!frames[i].Contains("touches")) continue;
    ++touches;
    const render::Texture& picture =
        *film.pictures.at(core::FormatNumber(int32_t(i + 1), "D4") + "_rgb@720p.jpg");
    core::Vector2 sum;
    float light = 0;
    for (int y = 0; y < picture.Height(); ++y)
      for (int x = 0; x < picture.Width(); ++x)
        if (const float pixel = picture.GetPixel(x, y).r; pixel > 0.5f) {
          sum += core::Vector2{float(x) + 0.5f, float(y) + 0.5f} * pixel;
          light += pixel;
        }
    const json::Value finger = frames[i]["touches"][0]["NormalizedPosition"];
    EXPECT_NEAR(finger["x"].Real(), sum.x / light / float(picture.Width()), 0.01);
    EXPECT_NEAR(finger["y"].Real(), sum.y / light / float(picture.Height()), 0.01);
  }
  EXPECT_GT(touches, 15);
}

TEST_F(PlaytestTest, EachRecordingHasItsOwnPictures) {
  const render::Device graphics({.title = "test"});
  const core::Connection drawing = render::Screen::Start();
  ui::Image& ground = Cover(core::Color::Black);
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithPlaytest);
  constexpr int count = 10;
  Start(device);
  for (int i = 0; i < count; ++i) {
    const float shade = float(i) / count;
    ground.color = {shade, shade, shade, 1};
    Play(0.7);
    const int width = render::Screen::Width();
    render::Screen::SetResolution(render::Screen::Height(), width);  // the player turns the phone
    Play(0.8);
    device->Analytics->SendEvent("MatchFinished");
    if (i + 1 < count) device->Analytics->SendEvent("PressedPlayOnMain");
  }
  ASSERT_TRUE(UntilSent(device, count));
  std::vector<json::Value> recordings = Recordings();
  std::ranges::sort(recordings, {},
                    [](const json::Value& recording) { return recording["metadata"]["start_time"].Int(); });
  for (int i = 0; i < count; ++i) {
    const Film film(recordings[size_t(i)]);
    EXPECT_FALSE(film.pictures.empty()) << i;
    const json::Value data = recordings[size_t(i)]["metadata"];
    EXPECT_EQ(data["original_width"].Int(), i % 2 == 0 ? 450 : 800);
    for (const auto& [name, picture] : film.pictures) {
      EXPECT_EQ(picture->Width() < picture->Height(), i % 2 == 0) << i << " " << name;
      EXPECT_NEAR(picture->GetPixel(40, 40).r, float(i) / count, 0.03) << i << " " << name;
    }
  }
}

TEST_F(PlaytestTest, WhatWasFilmedBeforeTheGameEndedComesWithItsNextStart) {
  const OnlinePlayer player(*backend);
  for (const bool isKilled : {false, true}) {
    fs::remove_all(core::Folders::Data() / "backend" / "playtest");
    OnlinePlatform device(*backend, player, WithPlaytest);
    Start(device);
    int openChunk = 0;  // waits for a single chunk, or the workers would go on while the folder is copied
    ASSERT_TRUE(Until([&] { return (openChunk = OpenChunk(Waiting(device))) >= 3; }));
    isKilled ? device.RestartKilled() : device.Restart();
    ASSERT_TRUE(Until([&] { return IsEmpty(Waiting(device)); }));
    const std::vector<json::Value> recordings = Recordings();
    ASSERT_EQ(recordings.size(), 1u);
    const Film film(recordings[0]);
    EXPECT_EQ(film.archives, isKilled ? openChunk - 1 : openChunk);
    EXPECT_TRUE(film.pictures.contains("0001_rgb@720p.jpg"));
    EXPECT_TRUE(film.timeline.starts_with("{\"data\": ["));
    if (isKilled) continue;
    EXPECT_GE(film.Frames().Size(), film.pictures.size());
  }
}

TEST_F(PlaytestTest, TheServiceHearsAtOnceOfARecordingThatCannotGoOn) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithPlaytest);
  Start(device);
  // The game uploads archives once it knows that the service has the recording.
  ASSERT_TRUE(Until([&] { return Recordings().size() == 1 && Film(Recordings()[0]).archives > 0; }));
  dynamic_cast<OrvanePlatform&>(*device).ApplicationEvents->LowMemoryWarningReceived(15);
  ASSERT_TRUE(Until([&] { return CountFinished() == 1; }));
  EXPECT_EQ(Recordings()[0]["interrupted"], json::Value("memory_warning"));
  EXPECT_FALSE(IsEmpty(Waiting(device)));
}

TEST_F(PlaytestTest, ShortSessionsAreRejectedAndLeaveTheDevice) {
  Offer("min_duration", 20);
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithPlaytest);
  Start(device);
  Play(5);
  EXPECT_FALSE(IsEmpty(Waiting(device)));
  device->Analytics->SendEvent("MatchFinished");
  ASSERT_TRUE(UntilSent(device, 1));
  const json::Value recording = Recordings()[0];
  EXPECT_EQ(recording["rejected"], json::Value(true));
  EXPECT_EQ(recording["interrupted"], json::Value("analytics_stop"));
}

TEST_F(PlaytestTest, OnlyARecordingThatIsBeingMadeIsDiscardedInTheBackground) {
  Offer("discard_bg", true);
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithPlaytest);
  auto& application = *dynamic_cast<OrvanePlatform&>(*device).ApplicationEvents;
  Start(device);
  Play(3);
  device->Analytics->SendEvent("MatchFinished");
  core::Frame::Step(0.01, 3);
  application.ApplicationEnteredBackground();
  ASSERT_TRUE(UntilSent(device, 1));
  const json::Value finished = Recordings()[0];
  EXPECT_EQ(finished["rejected"], json::Value(false));

  Start(device);
  Play(3);
  application.ApplicationEnteredBackground();
  ASSERT_TRUE(UntilSent(device, 2));
  EXPECT_EQ(std::ranges::count(Recordings(), json::Value("background"),
                               [](const json::Value& recording) { return recording["interrupted"]; }),
            1);
}

TEST_F(PlaytestTest, AStorageThatComesBackGetsAll) {
  const fs::path data = core::Folders::Data() / "backend";
  const backend::Controls& controls = backend->GetServices().controls;
  const backend::Clock& clock = backend->GetServices().clock;
  const auto makeStorage = [&](uint16_t port) {
    return backend::MakeObjectStorage("127.0.0.1", port, data / "objects", {"key", "secret"}, controls,
                                      clock);
  };
  auto storage = makeStorage(0);
  const uint16_t port = storage->Port();
  const backend::HttpService services("127.0.0.1", 0, [&](httplib::Server& server) {
    backend::AddPlatformServices(server, data, content.parent_path(), controls, clock, nullptr,
                                 {port, "key", "secret"});
  });
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, [&](OrvanePlatformBuilder& builder) {
    core::Environment::Set("platform", {"platform.localhost", services.Port()});
    WithPlaytest(builder);
  });
  Start(device);
  storage.reset();
  for (int i = 0; i < 120; ++i) {
    Play(1);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));  // lets the network work in real time
  }
  storage = makeStorage(port);
  device->Analytics->SendEvent("MatchFinished");
  ASSERT_TRUE(core::testing::Until([&] { return CountFinished() == 1 && IsEmpty(Waiting(device)); },
                                   [] { core::Frame::Step(0.05); }));
  const Film film(Recordings()[0]);
  EXPECT_EQ(film.Frames().Size(), film.pictures.size());
  EXPECT_GT(film.pictures.size(), 500u);
}

struct PlaytestAnalyticsTriggerTest : core::EngineTest {};

TEST_F(PlaytestAnalyticsTriggerTest, EntriesWithTheSameIdCombineTheirConditions) {
  const auto trigger = core::Make<PlaytestAnalyticsTrigger>();
  trigger->AddExperiments(
      {{.Id = "cup", .Triggers = {{"Begin", {}}}, .Stoppers = {{"End", {{"won", "yes"}}}, {"Leave", {}}}},
       {.Id = "cup", .Stoppers = {{"End", {{"won", "no"}}}}, .Aborters = {{"Leave", {}}}},
       {.Id = "other", .Stoppers = {{"Pause", {}}}}});
  std::string story;
  const core::Connection ends[] = {
      trigger->OnStopped.Add([&](const std::string& event) { story += event + " stopped "; }),
      trigger->OnAborted.Add([&](const std::string& event) { story += event + " aborted "; })};
  const std::tuple<const char*, const char*, const char*> cases[] = {{"End", "yes", "End stopped "},
                                                                     {"End", "no", "End stopped "},
                                                                     {"Leave", "", "Leave aborted "},
                                                                     {"Pause", "", ""}};
  for (const auto& [event, won, expected] : cases) {
    trigger->LogEvent("Begin", {}, false);
    trigger->LogEvent(event, {{"won", won}}, false);
    core::Frame::Step();
    EXPECT_EQ(std::exchange(story, ""), expected) << event << won;
  }
}

struct CacheManagerTest : core::EngineTest {};

TEST_F(CacheManagerTest, AFullDiskLeavesOnlyWholePictures) {
  const fs::path folder = core::Folders::Data() / "recordings";
  RecordingTelemetry telemetry;
  const auto cache = core::Make<CacheManager>(folder, std::make_shared<core::Workers>(1),
                                              MakeNullPlatformLogger(), telemetry);
  const auto metadata = std::make_shared<ExperimentMetadata>("experiment", "recording");
  metadata->FlushIntervalMs = 60'000;
  cache->StartRecording(std::make_shared<Recording>(Recording{.metadata = metadata}));
  const std::vector<std::byte> picture(5000);
  cache->CacheScreenRecording(1, picture);
  rlimit size;
  getrlimit(RLIMIT_FSIZE, &size);
  const rlimit small{1000, size.rlim_max};
  const auto former = std::signal(SIGXFSZ, SIG_IGN);  // writing then fails, as on a full disk
  setrlimit(RLIMIT_FSIZE, &small);
  cache->CacheScreenRecording(2, picture);
  setrlimit(RLIMIT_FSIZE, &size);
  std::signal(SIGXFSZ, former);
  std::vector<std::string> pictures;
  for (const auto& file : fs::directory_iterator(folder / "experiment" / "recording" / "0001"))
    pictures.push_back(file.path().filename());
  EXPECT_EQ(pictures, std::vector<std::string>{"0001_rgb@720p.jpg"});
}

}  // namespace
}  // namespace platform
