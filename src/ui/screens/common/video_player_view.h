#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/theme/widgets.h"

namespace video {
class VideoPlayer;
}

namespace ui {

// A video in the object storage's "videos".
struct RemoteVideo {
  std::string FilePath, FileName;
  bool Localizable = false;  // each language has its own
  bool Skippable = true;
  bool Cacheable = false;  // this installation keeps a copy
  std::string
      ReplacementImage;  // shown where the chosen quality allows no videos; empty: they are shown all the same

  std::string GenerateVideoUrl() const;  // within the storage's folder
};

// Shows a video all over the screen.
class VideoPlayerView : public CanvasView {
 public:
  static VideoPlayerView& Create();

  core::Event<> Ended;  // or skipped, or it can't be shown

  void Setup(const RemoteVideo& video);
  void Stop();

 protected:
  void OnDestroy() override { _cancel.Cancel(); }

 private:
  core::Task<> Prepare(RemoteVideo video);
  void OnVideoReady(video::VideoPlayer& player);
  void OnError(video::VideoPlayer& player, const std::string& message);
  void OnVideoEnd(video::VideoPlayer&) { Ended(); }
  void OnSkipClicked() { Ended(); }

  core::Ref<video::VideoPlayer> _player;
  core::Ref<Image> _videoDisplayImage;
  core::Ref<core::SceneObject> _loadingContentView, _skipButton;
  core::CancelSource _cancel;
};

// Plays it once, with the music turned down, and goes.
class VideoPlayerViewController : public ViewControllerImplementation<VideoPlayerView> {
 public:
  VideoPlayerViewController(const Services& services, RemoteVideo video);
  void Destroy() override;

  core::Event<> Closed;

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override;

 private:
  void Leave() { SelfDismiss(); }

  const Services _services;
  const RemoteVideo _video;
};

std::shared_ptr<VideoPlayerViewController> CreateVideoPlayerViewController(const Services& services,
                                                                           RemoteVideo video);

}  // namespace ui
