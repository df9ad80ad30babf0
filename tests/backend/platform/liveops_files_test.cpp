#include "backend/platform/liveops_files.h"

#include <gtest/gtest.h>

#include "backend/platform/page_keys.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"

namespace backend {
namespace {

TEST(LiveopsFilesTest, AMistakeIsNamedAndTheFormerRulesStay) {
  const auto content = core::Folders::Data() / "liveops_files_test", shipped = core::Folders::Content();
  std::filesystem::remove_all(content);
  std::filesystem::create_directories(content / "metagame");
  for (const char* part : {"liveops", "popups", "metagame/store.json"})
    std::filesystem::copy(shipped / part, content / part, std::filesystem::copy_options::recursive);
  const Controls controls(content / "controls.json");
  const Clock clock(controls);
  LiveopsFiles files(content, clock);
  const auto former = files.Get();
  ASSERT_FALSE(former->journeys.empty());

  const struct {
    const char *file, *right, *wrong, *told;
  } cases[] = {
      {"liveops/rules.json", "$GEQ", "$EQL", "criteria 11: there is no operator $EQL"},
      {"liveops/rules.json", R"("$GEQ", )", "", "doesn't compare two values"},
      {"liveops/rules.json", "well-played", "well-plaid", "action 201: there is no popup well-plaid"},
      {"liveops/rules.json", R"("action": {"id": 200})", R"("action": {"id": 2})", "there is no action 2"},
      {"liveops/rules.json", "composable", "composeable", "composeable: there is no such member"},
      {"liveops/rules.json", "!event.MatchCount", "~matches", "criteria 13: the game has no value ~matches"},
      {"liveops/rules.json", "days.0.actions.201", "day.0.actions.201",
       "no value !counter.day.0.actions.201"},
      {"liveops/journeys.json", "cup-half", "cup-full", "cup: there is no popup cup-full"},
      {"popups/cup-half/popup.json", R"("endDate": "")", R"("endDate": "tonight")", "tonight is no date"},
      {"popups/cup-half/popup.json", R"("endDate": "")", R"("endDate": "<+2d>")", "<+2d> never comes"},
      {"popups/cup-half/popup.json", "endDate", "endDat", "cup-half/endDat: there is no such member"},
      {"popups/cup-half/popup.json", "_ANNOUNCEMENTS", "_NEWS", "there is no CATEGORY_NEWS"},
      {"popups/cup-half/popup.json", "_ANNOUNCEMENTS", "_ROLLING_OFFER",
       "there is no CATEGORY_ROLLING_OFFER"},
      {"popups/welcome/popup.json", R"("id": "welcome")", R"("id": "hello")", "there is no pack hello"},
      {"popups/welcome/popup.json", "courtfall.welcome", "courtfall.gems500",
       "the pack welcome is sold as com.orvaneworks.courtfall.welcome, not as"}};
  for (const auto& [name, right, wrong, told] : cases) {
    const std::string text = core::ReadFile(content / name).value();
    ASSERT_NE(text.find(right), text.npos) << right;
    std::string changed = text;
    core::ReplaceFile(content / name, changed.replace(text.find(right), strlen(right), wrong));
    logging::Capture log;
    EXPECT_EQ(files.Get(), former) << wrong;
    EXPECT_TRUE(log.Contains(told)) << told;
    core::ReplaceFile(content / name, text);
  }
  EXPECT_NE(files.Get(), former);  // valid files are read again

  // A popup that is broken at the start is left out, and the others are shown.
  {
    const std::string popup = core::ReadFile(content / "popups/cup-half/popup.json").value();
    core::ReplaceFile(content / "popups/cup-half/popup.json", "{");
    logging::Capture log;
    const auto sound = LiveopsFiles(content, clock).Get();
    EXPECT_TRUE(log.Contains("cup-half"));
    EXPECT_TRUE(sound->popups.Find("cup-half").IsNull());
    EXPECT_EQ(sound->popups.All().size() + 1, former->popups.All().size());
    EXPECT_EQ(sound->journeys.size(), former->journeys.size());
    EXPECT_EQ(sound->rules, former->rules);
    core::ReplaceFile(content / "popups/cup-half/popup.json", popup);
  }

  // The popup is saved before its pack, and is only taken once both fit.
  const auto replace = [&](const char* file, const std::string& from, const std::string& to) {
    std::string text = core::ReadFile(content / file).value();
    core::ReplaceFile(content / file, text.replace(text.find(from), from.size(), to));
  };
  const auto pack = [&] { return files.Get()->popups.Find("welcome")["offers"][0]["id"].Text(); };
  replace("popups/welcome/popup.json", R"("id": "welcome")", R"("id": "hello")");
  EXPECT_EQ(pack(), "welcome");
  replace("metagame/store.json", R"("packId": "welcome")", R"("packId": "hello")");
  EXPECT_EQ(pack(), "hello");

  // Games would take a time without a zone as the player's local time.
  replace("popups/welcome/popup.json", R"("endDate": "")", R"("endDate": "2027-01-05")");
  EXPECT_EQ(files.Get()->popups.Find("welcome")["endDate"], "2027-01-05T00:00:00Z");

  // Players would see an unknown placeholder. It is reported at the start and after changes, and the mail is
  // shown anyway.
  std::filesystem::create_directories(content / "mail/news");
  core::ReplaceFile(content / "mail/news/en.html", "{{count_wins}} {{count_losses}}");
  std::filesystem::copy(shipped / "metagame/remote_config.json", content / "metagame");
  for (const bool isStart : {true, false}) {
    logging::Capture log;
    if (isStart)
      LiveopsFiles(content, clock).Get();
    else
      files.Get();
    EXPECT_TRUE(log.Contains("{{count_losses}}")) << isStart;
    EXPECT_FALSE(log.Contains("{{count_wins}}")) << isStart;
  }
}

// Authors write pages as for the web. The log says what the game can't show.
TEST(PageKeysTest, NamesWhatAPageCantShow) {
  const auto content = core::Folders::Data() / "page_keys_test", shipped = core::Folders::Content();
  std::filesystem::remove_all(content);
  for (const char* folder : {"popups/a", "mail/a", "metagame", "texts/en"})
    std::filesystem::create_directories(content / folder);
  core::ReplaceFile(content / "popups/a/popup.json", "{}");
  core::ReplaceFile(content / "metagame/remote_config.json", "{}");
  const struct {
    const char *page, *written, *instead;  // instead: what the log says; null: the game can show it
  } cases[] = {{"mail/a/en.html", "<p style='background: red'>", "background-color"},
               {"mail/a/look.css", "p {border-radius: 8px}", "corner-radius"},
               {"mail/a/en.html", "<p style='margin: 0 2rem'>", "px"},
               {"mail/a/en.html", "<p style='width: 100'>", "20px"},
               {"mail/a/en.html", "<p style='margin: 4px 12 0 0'>", "20px"},
               {"mail/a/en.html", "<p style='margin: 0 4.5px; width: 10%; height: 0'>", nullptr},
               {"mail/a/en.html", "<p style='color: rgba(0, 0, 0, 0.5)'>", "255"},
               {"mail/a/en.html", "<p style='color: rgba(0, 0, 0, 128)'>", nullptr},
               {"mail/a/en.html", "<b>a</b><br><body>", nullptr},
               {"popups/a/en.html", "<p>a <b>b</b></p>", "an element of its own"},
               {"popups/a/en.html", "<body><button>a</button><img src='a'>", nullptr},
               {"popups/a/en.html", "<video src='a'>", "video/mp4"}};
  for (const auto& [page, written, instead] : cases) {
    core::ReplaceFile(content / page, written);
    logging::Capture log;
    CheckPageKeys(content);
    if (instead)
      EXPECT_TRUE(log.Contains(instead)) << written;
    else
      EXPECT_TRUE(log.Lines().empty()) << written << ": " << log.Lines().front();
    std::filesystem::remove(content / page);
  }
  logging::Capture log;
  CheckPageKeys(shipped);
  EXPECT_TRUE(log.Lines().empty()) << log.Lines().front();
}

}  // namespace
}  // namespace backend
