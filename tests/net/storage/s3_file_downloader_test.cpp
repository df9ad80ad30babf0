#include "net/storage/s3_file_downloader.h"

#include "engine/core/files.h"
#include "engine/core/preferences.h"
#include "metagame/online_player.h"

namespace net {

using S3FileDownloaderTest = metagame::OnlineTest;

TEST_F(S3FileDownloaderTest, DownloadsOnlyWhatIsNew) {
  StartBackend();
  const std::string url = Store("videos/arena.mp4", "one");
  const auto file = core::Folders::Data() / "cache/videos/arena.mp4";
  // Returns the local copy's content after the download, or the error.
  const auto download = [&](const std::string& address) -> std::string {
    const auto task = S3FileDownloader::DownloadFile(file, address, "video_version", "arena", {});
    EXPECT_TRUE(Until([&] { return task.IsEnded(); }));
    try {
      task.Get();
    } catch (const core::Error& error) {
      return error.what();
    }
    return core::ReadFile(file).value_or("none");
  };
  EXPECT_EQ(download(url), "one");
  const auto written = std::filesystem::last_write_time(file);
  EXPECT_EQ(download(url), "one");
  EXPECT_EQ(std::filesystem::last_write_time(file), written);
  core::ReplaceFile(file, "on");  // the copy is damaged
  EXPECT_EQ(download(url), "one");
  Store("videos/arena.mp4", "two");
  EXPECT_EQ(download(url), "two");
  core::Preferences::Delete("video_version");
  core::ReplaceFile(file, "mine");
  EXPECT_EQ(download(url), "two");

  const std::string error = "error while retrieving video version for \"arena\" - error: ";
  EXPECT_EQ(download(url + "x"), "Server returned " + error + "HTTP 403");
  EXPECT_TRUE(download("http://127.0.0.1:1/x").starts_with("Connection " + error));
  EXPECT_EQ(core::ReadFile(file), "two");
}

}  // namespace net
