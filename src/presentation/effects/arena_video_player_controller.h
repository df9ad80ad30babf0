#pragma once

#include "configuration/remote_configuration.h"
#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "foundation/client/events/scriptable_event.h"

namespace render {
class SpriteRenderer;
class Texture;
}  // namespace render
namespace video {
class VideoPlayer;
}

namespace presentation {

// The screens of an arena. Events choose the video, and say whether to keep a copy of it. The screens play it
// if the graphics quality allows videos. Otherwise they show a picture, or are hidden.
class ArenaVideoPlayerController : public core::Behaviour {
 public:
  static constexpr const char *PlayArenaVideoEvent = "PlayArenaVideoEvent",
                              *CacheVideoEvent = "CacheVideoEvent";

  static ArenaVideoPlayerController& Create(core::SceneObject& arena);

  // Chooses the video for the arena on display. Raises an event, as the screens and the caller don't know
  // each other.
  static void Choose(const configuration::ArenaVideoConfiguration& video);

  std::string videoFolder = "arena";               // on the server and in the data folder
  std::shared_ptr<render::Texture> staticTexture;  // shown while no video plays; null hides the screens

 protected:
  void Awake() override;
  void OnApplicationPause(bool paused) override;
  void OnDestroy() override { _cancel.Cancel(); }

 private:
  void SetArenaVideoGroupName(std::string name);
  void SetCacheVideo(bool cacheVideo);
  void TryPlayArenaVideo();
  core::Task<> SetupArenaVideo(std::string groupName);
  void Prepare(std::string source);
  void OnVideoReady(video::VideoPlayer& player);
  void OnFailToLoadVideo(video::VideoPlayer& player, const std::string& message);
  void DisableArenaVideo();
  void Show(const std::shared_ptr<render::Texture>& texture);
  std::string RemoteAddress(const std::string& groupName) const;

  core::Ref<video::VideoPlayer> _videoPlayer;
  core::Ref<core::SceneObject> _stand;
  std::vector<core::Ref<render::SpriteRenderer>> _screens;
  std::shared_ptr<render::Texture> _renderTexture;
  std::string _remoteVideosABGroupName;
  std::optional<bool> _cacheVideo;
  core::CancelSource _cancel;
};

}  // namespace presentation
