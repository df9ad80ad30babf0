/*
 * Downloads newer texts from a local backend and checks what the player then sees, which status is
 * reported, and what remains after a restart. Publish puts the answer and the texts into the
 * backend's storage, and Update runs one download and waits for its end. The fixture selects
 * Spanish first, so downloaded texts compete with the built Spanish ones.
 */
#include "ui/kit/localization/remote_assets_client.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/online_player.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"

namespace ui {
namespace {

using Status = RemoteAssetsClient::LocalizationStatus;

struct RemoteAssetsClientTest : metagame::OnlineTest {
  RemoteAssetsClientTest() {
    Localization::Reset();
    StartBackend();
    Localization::SetPreferredLanguageAsync("es").Forget();
  }
  ~RemoteAssetsClientTest() override { Localization::Reset(); }

  // Publishes the service's answer and the file to which it refers.
  void Publish(int64_t version, const std::string& textVersion, const std::string& texts,
               const std::string& language = "es") {
    // The texts are stored first, since the answer has to hold the address that Store returns for
    // them. The language in the answer can differ from the one asked for, to try a bad answer.
    const json::Value info = json::Object({{"url", Store("texts/es.json", texts)},
                                           {"language", language},
                                           {"version", version},
                                           {"metadata", json::Object({{"qel_i18n_version", textVersion}})}});
    Store("texts/api/url/localization", json::Write(info));
  }
  // Returns the status that is finally reported, if any.
  std::optional<Status> Update(const std::function<void()>& meanwhile = [] {}) {
    const std::string address = "http://127.0.0.1:" + std::to_string(backend->ObjectStoragePort()) + "/texts";
    // Stays empty if the callback isn't called, which is how a dropped download is recognised.
    std::optional<Status> status;
    const auto task = Localization::DownloadFromRemoteAssetsAsync(
        RemoteAssetsClient(address, "court-fall", 7),
        [&](const RemoteAssetsClient::Outcome& outcome) { status = outcome.status; }, 3);
    // Runs while the download is still under way. If the task has already ended, it is skipped.
    if (!task.IsEnded()) meanwhile();
    EXPECT_TRUE(Until([&] { return task.IsEnded(); }));
    task.Get();
    return status;
  }
};

TEST_F(RemoteAssetsClientTest, ShowsNewerTextsAtOnceAndAfterTheNextStart) {
  int loaded = 0;
  const auto loading = Localization::StringsLoaded.Add([&] { ++loaded; });
  Publish(12, "1.1", R"({"qel_i18n_version": "1.1", "deuce_text": "Empate"})");
  EXPECT_EQ(Update(), Status::SameLanguageDownloaded);
  EXPECT_EQ(loaded, 1);
  EXPECT_EQ(Localizer::Localize("deuce_text").Text, "Empate");
  // The download holds one text. Keys it doesn't mention keep their built texts.
  EXPECT_EQ(Localizer::Localize("match_point_text").Text, "Punto de partido");
  // The version stands among the texts in the file but isn't taken as one, so looking it up
  // returns the key.
  EXPECT_EQ(Localizer::Localize("qel_i18n_version").Text, "qel_i18n_version");
  // The same version is still published, so there is nothing to fetch.
  EXPECT_EQ(Update(), Status::Latest);

  // Forgets what is in memory. The new text can then only come from what the download has stored.
  Localization::Reset();
  Localization::SetPreferredLanguageAsync().Forget();
  EXPECT_EQ(Localizer::Localize("deuce_text").Text, "Empate");
}

TEST_F(RemoteAssetsClientTest, TakesOnlyWhatIsNewerAndWhole) {
  logging::Capture log;
  // Text version 1.0 isn't newer than the built one, although the file is whole.
  Publish(12, "1.0", R"({"qel_i18n_version": "1.0", "deuce_text": "Empate"})");
  EXPECT_EQ(Update(), Status::UserCancel);
  // The file breaks off in the middle of a key and can't be parsed.
  Publish(13, "1.1", R"({"qel_i18n_version": "1.1", "deuce_te)");
  EXPECT_EQ(Update(), Status::DownloadS3Error);
  // A language that looks like a path is refused as a bad answer.
  Publish(13, "1.1", "{}", "../../es");
  EXPECT_EQ(Update(), Status::ServerError);
  // None of the three attempts has replaced the built text.
  EXPECT_EQ(Localizer::Localize("deuce_text").Text, "Iguales");
}

TEST_F(RemoteAssetsClientTest, DropsTextsOfALanguageThatIsNoLongerWanted) {
  Publish(12, "1.1", R"({"qel_i18n_version": "1.1", "deuce_text": "Empate"})");
  logging::Capture log;
  const auto reported = Update([] { Localization::SetPreferredLanguageAsync("en").Forget(); });
  // On a busy machine, the answers may arrive before the language is changed.
  const bool hasChanged = Localization::GetSelectedLanguageId() == "en";
  EXPECT_EQ(reported.has_value(), !hasChanged);
  EXPECT_EQ(Localizer::Localize("deuce_text").Text, hasChanged ? "Deuce" : "Empate");
}

}  // namespace
}  // namespace ui
