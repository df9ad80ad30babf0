#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/sound/video_audio_collection.h"
#include "ui/theme/widgets.h"

namespace video {
class VideoPlayer;
}

namespace ui {

class Group;

// A video in the object storage's folder "videos", or one that this device has already.
struct RemoteVideo {
  std::string FilePath, FileName;
  bool Localizable = false;  // each language has its own
  bool Skippable = true;
  bool Cacheable = false;  // this installation keeps a copy
  bool CheckMD5 = false;   // checks each time whether there is a newer one
  VideoSound Sound = VideoSound::None, SkipSound = VideoSound::None;
  bool IsPortrait = false;  // else wide
  // Pictures by language, "" for all others, shown where the quality settings allow no videos. Without a
  // picture, the video is played all the same.
  std::map<std::string, std::string, std::less<>> ReplacementImages;

  std::string File;  // on this device: nothing needs to be downloaded

  std::string GenerateVideoUrl() const;  // the path within the storage's folder "videos"
  std::string ReplacementImage() const;  // empty: none
};

// Videos on a part of a screen, one at a time, or pictures in their place.
class RemoteVideoView : public core::Behaviour {
 public:
  // Fills `parent`. Without a loading circle, what lies below stays clearly visible until a video begins.
  static RemoteVideoView& Create(theme::Parent parent, bool hasLoadingCircle = true);

  core::Event<> Began;   // there is something to see
  core::Event<> Ended;   // after the last frame
  core::Event<> Failed;  // the video can't be shown

  void Play(const RemoteVideo& video);
  void ShowPicture(std::string_view sprite);
  void Stop();
  void WithVideoNativeSound();  // from the next video on

 protected:
  void OnDestroy() override;

 private:
  core::Task<> Prepare(RemoteVideo video);
  void ShowLoading(bool shown);
  void OnVideoReady(video::VideoPlayer& player);
  void OnError(video::VideoPlayer& player, const std::string& message);
  void OnVideoEnd(video::VideoPlayer&) { Ended(); }

  core::Ref<video::VideoPlayer> _player;
  core::Ref<Image> _videoDisplayImage;
  core::Ref<core::SceneObject> _loadingContentView;  // null: none
  core::CancelSource _cancel;
  const VideoAudioCollection _audio;
  VideoSound _sound = VideoSound::None;  // of the video that plays
};

// Shows a full-screen video. What lies below stays visible until the video begins, or until the wait takes so
// long that players must see why.
class VideoPlayerView : public CanvasView {
 public:
  static VideoPlayerView& Create();

  core::Event<> Ended;  // also if skipped, or if the video can't be shown

  void Setup(const RemoteVideo& video);
  void Stop() { _video->Stop(); }
  void WithVideoNativeSound() { _video->WithVideoNativeSound(); }

 private:
  void OnSkip();
  void Appear();
  void PlaceSkipButton(bool isPortrait);

  VideoSound _skipSound = VideoSound::None;
  core::Ref<Group> _all;
  core::Ref<RemoteVideoView> _video;
  core::Ref<core::SceneObject> _skipButton;
};

// Plays a video once, with the music turned down, then closes.
class VideoPlayerViewController : public ViewControllerImplementation<VideoPlayerView> {
 public:
  VideoPlayerViewController(const Services& services, RemoteVideo video);
  void Destroy() override;

  core::Event<> Closed;

  void SetNativeSoundOn() { TView().WithVideoNativeSound(); }

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override;

 private:
  void Leave() { SelfDismiss(); }

  const Services _services;
  const RemoteVideo _video;
};

// A video that greets players now and then. It counts how often it was seen.
class PromotionalVideoViewController final : public VideoPlayerViewController {
 public:
  explicit PromotionalVideoViewController(const Services& services);

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  const Services _services;
};

std::shared_ptr<VideoPlayerViewController> CreateVideoPlayerViewController(const Services& services,
                                                                           RemoteVideo video);
std::shared_ptr<VideoPlayerViewController> CreatePromotionalVideoViewController(const Services& services);

}  // namespace ui
