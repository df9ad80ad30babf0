/*
 * Loads each picture of a page once and fetches descriptions of its videos. LoadImage enters the
 * image in a map and returns it, often before it has loaded. The page's ImageLoad event may supply
 * a picture or another path; OnAnswer takes the picture or starts SetImageFromPath. That coroutine
 * gets the file from inline data, the network or the page's folder, decodes it and ends in
 * ImageLoadComplete, which fills the entry and tells the page. If loading fails, the page gets an
 * error and the image completes without a picture. LoadVideo and DescribeVideo work in a similar
 * way.
 */
#include "platform/pages/image_load_handler.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "engine/core/text.h"
#include "engine/core/worker_task.h"
#include "engine/http/http_client.h"
#include "engine/http/url.h"
#include "engine/http/web_address.h"
#include "foundation/security/crypto.h"
#include "platform/pages/html_document.h"
#include "platform/pages/picture_loading.h"

namespace platform {

namespace {

// Must stay the same on every device and in every version, because files are named by this hash.
std::string HashOf(std::string_view text) {
  // This is FNV-1a. Without the cast to uint8_t, bytes above 127 would change the hash where
  // `char` is signed. The result can be negative, so a file name may start with a minus sign.
  uint32_t hash = 2166136261;
  for (const char c : text) hash = (hash ^ uint8_t(c)) * 16777619;
  return std::to_string(int32_t(hash));
}

// "data:image/png;base64,…"
std::string ReadInlineData(std::string_view src) {
  const size_t comma = src.find(',');
  // For "data:image/png;base64," the parts are "image/png" and "base64". Data without a "base64"
  // part is percent-encoded.
  const auto header = core::Split(src.substr(src.find(':') + 1, comma - src.find(':') - 1), ';');
  const auto isPart = [&](std::string_view text) {
    return std::ranges::any_of(
        header, [&](std::string_view part) { return core::EqualsIgnoringCase(core::Trim(part), text); });
  };
  if (comma == src.npos) throw core::Format("it has no data");
  const std::string_view data = core::Trim(src.substr(comma + 1));
  return isPart("base64") ? foundation::FromBase64(data) : http::PercentDecoded(data);
}

struct KeptImage {
  std::string Content;  // empty if no picture is kept
  bool IsFresh = false;
};

std::chrono::hours AgeOf(const std::filesystem::path& file) {
  std::error_code gone;
  const auto written = std::filesystem::last_write_time(file, gone);
  // A file whose time can't be read counts as the oldest possible, so it is never fresh.
  return gone ? std::chrono::hours::max()
              : std::chrono::floor<std::chrono::hours>(std::filesystem::file_time_type::clock::now() -
                                                       written);
}

// Returns old pictures, too, because SetImageFromUrl falls back on them if the download fails.
KeptImage ReadKept(const std::filesystem::path& file) {
  constexpr std::chrono::hours kFresh = std::chrono::days(1);
  return {core::ReadFile(file).value_or(""), AgeOf(file) < kFresh};
}

// Stores a picture, and deletes those that no page has needed in a month. If that fails, the picture shows
// all the same.
void Keep(const std::filesystem::path& file, const std::string& content) try {
  constexpr std::chrono::hours kForgotten = std::chrono::days(30);
  std::filesystem::create_directories(file.parent_path());
  core::ReplaceFile(file, content);
  std::error_code gone;
  // A file's age counts from its last download, not its last use. The two stay close, because a
  // picture older than a day is downloaded again when a page needs it.
  for (const auto& entry : std::filesystem::directory_iterator(file.parent_path(), gone))
    if (AgeOf(entry.path()) > kForgotten) std::filesystem::remove(entry.path(), gone);
} catch (const std::exception& error) {
  logging::Error(error, "A page's picture can't be kept");
}

// Returns a copy of this part of the picture, because only whole textures can repeat.
std::shared_ptr<render::Texture> PartOf(std::shared_ptr<render::Texture> picture, const core::Rect& part) {
  const core::Rect all{0, 0, float(picture->Width()), float(picture->Height())},
      inside = part.Intersection(all);
  const int left = int(inside.x), top = int(inside.y), width = int(inside.width), height = int(inside.height);
  // An empty part, or one outside the picture, stands for the whole picture, which is then shared
  // and not copied.
  if (width == 0 || height == 0) return picture;
  const auto copy = std::make_shared<render::Texture>(width, height, picture->PixelFormat());
  const size_t pixel = size_t(render::BytesPerPixel(picture->PixelFormat()));
  // `top` counts from the upper edge, but rows count from the lower one. With a picture 100 high
  // and a part with top 10 and height 20, rows 70 to 89 are copied.
  for (int y = 0; y < height; ++y)  // the first row is the lowest
    std::ranges::copy(picture->Row(picture->Height() - top - height + y)
                          .subspan(size_t(left) * pixel, size_t(width) * pixel),
                      copy->Row(y).begin());
  copy->filter = picture->filter;
  return copy;
}

}  // namespace

std::string ImageLoadHandler::GetLocalfileName(std::string_view address) {
  const size_t slash = address.rfind('/');
  if (slash == address.npos) return {};
  const std::string_view rest = address.substr(slash + 1);
  const size_t question = std::min(rest.find('?'), rest.size());
  const size_t dot = std::min(rest.find('.'), question);
  // The query is moved before the file name extension.
  std::string name = HashOf(address.substr(0, slash)) + "_";
  // "logo.png?v=2" becomes "logo?v=2.png" here, and "logo_v=2.png" below. The query stays in the
  // name because it can decide which picture the server sends. Without an extension, ".png" is
  // added.
  name.append(rest.substr(0, dot)).append(rest.substr(question));
  name.append(dot < question ? rest.substr(dot, question - dot) : ".png");
  std::ranges::replace_if(
      name, [](char c) { return uint8_t(c) < ' ' || std::strchr("\"*/:<>?\\|", c); }, '_');
  constexpr size_t kLongestName = 25;
  if (name.size() <= kLongestName) return name;
  const std::string ending = name.substr(std::min(name.rfind('.'), name.size()));
  // The rest of a long name is hashed and not just dropped, so that names with the same beginning
  // stay apart. The result can therefore be longer than the limit.
  return name.substr(0, kLongestName - 1) + HashOf(name.substr(kLongestName - 1)) + ending;
}

const HtmlImage& ImageLoadHandler::LoadImage(const std::string& src, const HtmlAttributes& attributes,
                                             bool isPattern) {
  // References into a std::map stay valid when entries are added, so a caller can keep the image
  // and see it complete later.
  const auto [entry, isNew] = _images.try_emplace(src);
  HtmlImage& image = entry->second;
  (isPattern ? image.IsPattern : image.AffectsLayout) = true;
  // A picture that was loaded for an ordinary image may be needed as a pattern later.
  // ImageLoadComplete does the same for one that is still loading.
  if (isPattern && image.Picture) image.Picture->wrap = render::Wrap::Repeat;
  if (!isNew) return image;
  // The answer may come after the page is gone. `self` is then null, and the answer is ignored.
  HtmlImageLoadEventArgs question(
      src, attributes, [self = core::Ref<ImageLoadHandler>(this), src](const HtmlImageAnswer& answer) {
        if (self) self->OnAnswer(src, answer);
      });
  _page.Attempt(HtmlErrorType::Image, "Failed image load event", [&] { _page.ImageLoad(question); });
  // If no handler has taken over, `src` itself is the path. A handler that sets Handled must
  // answer at some time, or the image never completes.
  if (!question.Handled) OnAnswer(src, {.Path = src});
  return image;
}

void ImageLoadHandler::OnAnswer(const std::string& src, const HtmlImageAnswer& answer) {
  // A ready picture goes before a path. With neither, the image completes without a picture.
  if (answer.Image || answer.Path.empty())
    return ImageLoadComplete(src, answer.Image ? PartOf(answer.Image, answer.Rectangle) : nullptr);
  const core::Task<> loading = SetImageFromPath(src, answer.Path, answer.Rectangle);
  loading.Forget();
  if (_page.AvoidAsyncImagesLoading) _awaited.push_back(loading);
}

void ImageLoadHandler::FinishLoading() {
  // The list is emptied first and the loop has its own copy, because other work during the wait
  // may destroy this object.
  for (const core::Task<>& loading : std::exchange(_awaited, {})) core::RunUntilEnded(loading);
}

// The parameters are values because the coroutine can outlive the caller's arguments, and
// references to those would dangle.
core::Task<> ImageLoadHandler::SetImageFromPath(std::string src, std::string path, core::Rect part) {
  std::shared_ptr<render::Texture> picture;
  std::string problem;
  try {
    const core::Task<std::string> reading = ReadImage(path);
    std::string file = co_await reading;
    // The path is shortened because that of an inline picture contains all of its data.
    const auto decoding = DecodePicture(_workers, std::move(file), path.substr(0, 100));
    const PictureFrames frames = co_await decoding;
    picture = PartOf(frames.front().picture, part);
  } catch (const core::Cancelled&) {
    // A cancelled load is no failure: it reports no error and doesn't complete the image.
    throw;
  } catch (const std::exception& error) {
    problem = error.what();
    std::error_code notThere;
    std::filesystem::remove(CacheFileOf(path), notThere);  // it may be damaged: the next load gets a new one
  }
  // Reporting the error may destroy the page and this object, so `self` is checked before the
  // image is completed.
  const core::Ref<ImageLoadHandler> self = this;
  if (!picture) _page.ReportError(HtmlErrorType::Image, problem);
  if (self) ImageLoadComplete(src, std::move(picture));
}

core::Task<std::string> ImageLoadHandler::ReadImage(std::string path) {
  constexpr std::string_view kInline = "data:image";
  if (core::EqualsIgnoringCase(std::string_view(path).substr(0, kInline.size()), kInline)) {
    try {
      co_return ReadInlineData(path);
    } catch (const core::Error& error) {
      throw core::Format(std::string("Failed extract image from inline data: ") + error.what());
    }
  }
  if (http::IsWebAddress(path)) {
    const auto loading = SetImageFromUrl(path);
    std::string file = co_await loading;
    co_return file;
  }
  // Reads only files in the page's folder, because pages from elsewhere mustn't read others on this device.
  const auto loading = LoadPictureFile(path, _page.settings.Folder);
  std::string file = co_await loading;
  co_return file;
}

std::filesystem::path ImageLoadHandler::CacheFileOf(const std::string& path) const {
  const std::filesystem::path& cache = _page.settings.Cache;
  return cache.empty() || !http::IsWebAddress(path) ? "" : cache / GetLocalfileName(path);
}

core::Task<std::string> ImageLoadHandler::SetImageFromUrl(std::string address) {
  const std::filesystem::path place = CacheFileOf(address);
  const auto reading = core::RunOn(_workers, [place] { return ReadKept(place); });
  KeptImage kept = co_await reading;
  if (kept.IsFresh && !kept.Content.empty()) co_return std::move(kept.Content);

  http::Request request{.url = address, .patience = 30};
  const auto sending = http::Send(std::move(request), _leaving.Token());
  http::Response response = co_await sending;
  // Checked below because a server can answer with success and still send a web page, which must
  // not be kept as a picture.
  const std::string type = response.Header("content-type");
  std::string problem;
  if (!response.HasAnswer())
    problem = response.error;
  else if (!response.IsSuccess())
    problem = "the server answered " + std::to_string(response.status);
  else if (!core::EqualsIgnoringCase(std::string_view(type).substr(0, 5), "image"))
    problem = "not image content type: " + type;
  if (problem.empty()) {
    if (!place.empty()) Keep(place, response.body);
    co_return std::move(response.body);
  }
  if (!kept.Content.empty()) co_return std::move(kept.Content);  // an old picture is better than none
  throw core::InvalidOperation("Failed to load image from URL: " + address + ": " + problem);
}

const HtmlVideo& ImageLoadHandler::LoadVideo(const std::string& src) {
  const auto [entry, isNew] = _videos.try_emplace(src);
  if (!isNew) return entry->second;
  const auto address = http::Url::Parse(src);
  const std::string host = address ? address->Host() : "";
  const VideoServices& services = _page.settings.Videos;
  // The path is "/embed/ID".
  const std::string path = address ? address->Path() : "";
  // "/embed/abc" is split into "", "embed" and "abc", so the ID is the third part. For a shorter
  // path it is empty.
  const auto parts = core::Split(std::string_view(path).substr(0, path.find('?')), '/');
  const std::string id = parts.size() > 2 ? http::PercentEncoded(parts[2]) : "";
  const bool isYoutube = host.find("youtube.com") != host.npos, isVimeo = host.find("vimeo.com") != host.npos;
  // Depends on the host alone, so it is known before a description arrives, and also if no service
  // is set that could give one.
  entry->second.IsVideo = isYoutube || isVimeo;
  if (isYoutube && !services.Youtube.empty())
    DescribeVideo(src, services.Youtube + "/feeds/api/videos/" + id + "?v=2&alt=json",
                  VideoDescription::ReadYoutube)
        .Forget();
  else if (isVimeo && !services.Vimeo.empty())
    DescribeVideo(src, services.Vimeo + "/api/v2/video/" + id + ".json", VideoDescription::ReadVimeo)
        .Forget();
  else
    entry->second.IsComplete = true;
  return entry->second;
}

core::Task<> ImageLoadHandler::DescribeVideo(std::string src, std::string address,
                                             VideoDescription (*read)(std::string_view)) {
  http::Request request{.url = address, .patience = 30};
  const auto sending = http::Send(std::move(request), _leaving.Token());
  const http::Response response = co_await sending;
  HtmlVideo& video = _videos[src];
  video.IsComplete = true;
  constexpr int kNotFound = 404;
  const core::Ref<ImageLoadHandler> self = this;
  if (response.IsSuccess())
    video.Description = read(response.body);
  else if (response.status == kNotFound)
    video.Description.Title = "The video is not found, possibly removed by the user.";
  else
    _page.ReportError(HtmlErrorType::Iframe, "Failed to load video data: " + address);
  // Passes true so that the page is laid out again, as it is for a picture that affects the
  // layout.
  if (self) _page.OnImageLoaded(true);
}

void ImageLoadHandler::ImageLoadComplete(const std::string& src, std::shared_ptr<render::Texture> picture) {
  HtmlImage& image = _images[src];
  image.Picture = std::move(picture);
  if (image.Picture && image.IsPattern) image.Picture->wrap = render::Wrap::Repeat;
  // Must be set before the page is told, because the page may look at the image right away.
  image.IsComplete = true;
  _page.OnImageLoaded(image.AffectsLayout);
}

}  // namespace platform
