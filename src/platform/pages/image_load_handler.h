#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"
#include "platform/pages/html_events.h"
#include "platform/pages/video_description.h"

namespace platform {

class HtmlDocument;

struct HtmlImage {
  std::shared_ptr<render::Texture> Picture;  // null: it is on its way, or there is none
  bool IsComplete = false;
  bool IsPattern = false;  // it repeats
  bool IsInText = false;   // what stands around it moves when it comes

  core::Vector2 Size() const { return {float(Picture->Width()), float(Picture->Height())}; }
};

struct HtmlVideo {
  VideoDescription Description;
  bool IsVideo = false;     // not some other page
  bool IsComplete = false;  // no more will be known
};

// Loads a page's pictures, each once. When the page is gone nothing more comes, and downloads end.
class ImageLoadHandler final : public core::Object {
 public:
  explicit ImageLoadHandler(HtmlDocument& page) : _page(page) {}
  ~ImageLoadHandler() override { _leaving.Cancel(); }

  // The same one for all who ask, from the first time on.
  const HtmlImage& LoadImage(const std::string& src, const HtmlAttributes& attributes,
                             bool isPattern = false);

  const HtmlVideo& LoadVideo(const std::string& src);  // what an <iframe> would play

  // For pages that don't want to wait for them later. Whatever else the main thread has to do goes on meanwhile, and
  // may end the page.
  bool IsAwaited() const { return !_awaited.empty(); }
  void FinishLoading();

  // Where a downloaded picture is kept: "1234_logo.png".
  static std::string GetLocalfileName(std::string_view address);

 private:
  void OnAnswer(const std::string& src, const HtmlImageAnswer& answer);
  core::Task<> SetImageFromPath(std::string src, std::string path, core::Rect part);
  core::Task<std::string> SetImageFromUrl(std::string address);
  core::Task<std::string> ReadImage(std::string path);
  std::filesystem::path CacheFileOf(const std::string& path) const;  // none: it isn't kept
  core::Task<> DescribeVideo(std::string src, std::string address,
                             VideoDescription (*read)(std::string_view));
  void ImageLoadComplete(const std::string& src, std::shared_ptr<render::Texture> picture);

  HtmlDocument& _page;
  std::map<std::string, HtmlImage> _images;  // by what the page calls them
  std::map<std::string, HtmlVideo> _videos;
  std::vector<core::Task<>> _awaited;
  core::CancelSource _leaving;
  core::Workers _workers;
};

}  // namespace platform
