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

// The screens of an arena. They play a video once they have heard which one, and whether to keep a copy of
// it, where the chosen quality allows videos. Without one they show their picture, or nothing at all.
class ArenaVideoPlayerController : public core::Behaviour {
 public:
  static constexpr const char *PlayArenaVideoEvent = "PlayArenaVideoEvent",
                              *CacheVideoEvent = "CacheVideoEvent";

  static ArenaVideoPlayerController& Create(core::SceneObject& arena);

  // Tells the screens of the arena that shows now: they don't know who decides.
  static void Choose(const configuration::ArenaVideoConfiguration& video);

  std::string videoFolder = "arena";               // on the server and among the copies
  std::shared_ptr<render::Texture> staticTexture;  // while no video plays; none: the screens are away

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
