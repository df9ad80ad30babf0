#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"
#include "platform/pages/html_events.h"
#include "platform/pages/video_description.h"

namespace platform {

class HtmlDocument;

struct HtmlImage {
  std::shared_ptr<render::Texture> Picture;  // null while loading, and if that failed
  bool IsComplete = false;
  bool IsPattern = false;      // a background that repeats
  bool AffectsLayout = false;  // the page must be laid out again once the picture has loaded

  core::Vector2 Size() const { return {float(Picture->Width()), float(Picture->Height())}; }
};

struct HtmlVideo {
  VideoDescription Description;
  bool IsVideo = false;     // false if the <iframe> shows something else
  bool IsComplete = false;  // loading has ended, with or without a description
};

// Loads a page's pictures, each once. Downloads end with the page.
class ImageLoadHandler final : public core::Object {
 public:
  explicit ImageLoadHandler(HtmlDocument& page) : _page(page) {}
  ~ImageLoadHandler() override { _leaving.Cancel(); }

  // Returns the same image for each `src`. The first call starts to load it.
  const HtmlImage& LoadImage(const std::string& src, const HtmlAttributes& attributes,
                             bool isPattern = false);

  const HtmlVideo& LoadVideo(const std::string& src);  // the `src` of an <iframe>

  // For pages whose first layout needs the pictures. FinishLoading waits for them, while other work of the
  // main thread goes on. That may destroy the page.
  bool IsAwaited() const { return !_awaited.empty(); }
  void FinishLoading();

  // Where a downloaded picture is kept: "1234_logo.png".
  static std::string GetLocalfileName(std::string_view address);

 private:
  void OnAnswer(const std::string& src, const HtmlImageAnswer& answer);
  core::Task<> SetImageFromPath(std::string src, std::string path, core::Rect part);
  core::Task<std::string> SetImageFromUrl(std::string address);
  core::Task<std::string> ReadImage(std::string path);
  std::filesystem::path CacheFileOf(const std::string& path) const;  // empty if it isn't kept
  core::Task<> DescribeVideo(std::string src, std::string address,
                             VideoDescription (*read)(std::string_view));
  void ImageLoadComplete(const std::string& src, std::shared_ptr<render::Texture> picture);

  HtmlDocument& _page;
  std::map<std::string, HtmlImage> _images;  // by `src`
  std::map<std::string, HtmlVideo> _videos;
  std::vector<core::Task<>> _awaited;
  core::CancelSource _leaving;
  core::Workers _workers;
};

}  // namespace platform
