#include "presentation/effects/arena_video_player_controller.h"

#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/render/effects.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "engine/video/video_player.h"
#include "foundation/client/quality_wrapper.h"
#include "net/storage/s3_file_downloader.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace presentation {

using core::SceneObject;
using video::VideoPlayer;

namespace {

constexpr core::Vector2 kScreen{4.2f, 2.36f};
constexpr float kLongestSide = 512;  // pixels: the screens are far away

std::shared_ptr<render::Mesh> FrameMesh() {
  render::Solids solids;
  solids.Box({0, 0, 0.1f}, {kScreen.x + 0.2f, kScreen.y + 0.2f, 0.2f},
             render::Paint::Hex("4F78C8", "2C55AE", "081A45"));
  return std::make_shared<render::Mesh>(solids.Take("VideoScreen"));
}

}  // namespace

ArenaVideoPlayerController& ArenaVideoPlayerController::Create(SceneObject& arena) {
  static const auto frame = FrameMesh();
  SceneObject& object = SceneObject::Create("VideoScreens", &arena.GetTransform());
  SceneObject& screens = SceneObject::Create("Screens", &object.GetTransform());
  screens.SetActive(false);
  std::vector<core::Ref<render::SpriteRenderer>> pictures;
  for (const float x : {-6.1f, 5.4f}) {  // on both sides of the scoreboard
    SceneObject& screen = SceneObject::Create("Screen", &screens.GetTransform());
    screen.GetTransform().SetLocalPosition({x, 4.6f, 20.6f});
    screen.Add<render::MeshFilter>(frame);
    screen.Add<render::MeshRenderer>(std::make_shared<render::Material>()).castShadows = false;
    SceneObject& face = SceneObject::Create("Picture", &screen.GetTransform());
    face.GetTransform().SetLocalPosition({0, 0, -0.05f});
    auto& picture = face.Add<render::SpriteRenderer>();
    picture.size = kScreen;
    pictures.emplace_back(&picture);
  }
  auto& controller = object.Add<ArenaVideoPlayerController>();
  controller._screens = std::move(pictures);
  controller._stand = &screens;
  return controller;
}

void ArenaVideoPlayerController::Choose(const configuration::ArenaVideoConfiguration& video) {
  foundation::ScriptableEventInstance<foundation::BoolScriptableEvent>(CacheVideoEvent)
      .Instance->Raise(video.CacheVideo);
  foundation::ScriptableEventInstance<foundation::StringScriptableEvent>(PlayArenaVideoEvent)
      .Instance->Raise(video.RemoteVideosABGroupName);
}

void ArenaVideoPlayerController::Awake() {
  auto& player = GetObject().Add<VideoPlayer>();
  _videoPlayer = &player;
  player.PrepareCompleted.Add<&ArenaVideoPlayerController::OnVideoReady>(this);
  player.ErrorReceived.Add<&ArenaVideoPlayerController::OnFailToLoadVideo>(this);

  foundation::ListenTo<std::string>(GetObject(), PlayArenaVideoEvent)
      .Add<&ArenaVideoPlayerController::SetArenaVideoGroupName>(this);
  foundation::ListenTo<bool>(GetObject(), CacheVideoEvent)
      .Add<&ArenaVideoPlayerController::SetCacheVideo>(this);
}

void ArenaVideoPlayerController::SetArenaVideoGroupName(std::string name) {
  _remoteVideosABGroupName = std::move(name);
  TryPlayArenaVideo();
}

void ArenaVideoPlayerController::SetCacheVideo(bool cacheVideo) {
  _cacheVideo = cacheVideo;
  TryPlayArenaVideo();
}

std::string ArenaVideoPlayerController::RemoteAddress(const std::string& groupName) const {
  return core::Environment::At("objectStorage").Url() + "/videos/" + videoFolder + "/" + groupName +
         "/arena_video.mp4";
}

void ArenaVideoPlayerController::TryPlayArenaVideo() {
  if (_remoteVideosABGroupName.empty() || !_cacheVideo) return;
  if (!foundation::QualityWrapper::EnableVideo())
    DisableArenaVideo();
  else if (*_cacheVideo)
    SetupArenaVideo(_remoteVideosABGroupName).Forget();
  else
    Prepare(RemoteAddress(_remoteVideosABGroupName));
}

core::Task<> ArenaVideoPlayerController::SetupArenaVideo(std::string groupName) {
  const auto copy = core::Folders::Data() / videoFolder / groupName / "arena_video.mp4";
  const std::string key = "video_" + videoFolder + "_" + groupName + "_version";
  try {
    co_await net::S3FileDownloader::DownloadFile(copy, RemoteAddress(groupName), key, videoFolder,
                                                 _cancel.Token());
    Prepare(copy.string());
  } catch (const core::Cancelled&) {
  } catch (const net::S3RequestConnectionException& error) {
    logging::Error("{reason}", {error.what()});
  } catch (const core::Error& error) {
    platform::ObservabilityToolsWrapper::RecordException(error);
  }
}

void ArenaVideoPlayerController::Prepare(std::string source) {
  _videoPlayer->source = std::move(source);
  _videoPlayer->Prepare();
}

void ArenaVideoPlayerController::OnVideoReady(VideoPlayer& player) {
  if (!_renderTexture) {
    const float width = float(player.Width()), height = float(player.Height());
    const float scale = std::min(1.f, kLongestSide / std::max(width, height));
    _renderTexture = std::make_shared<render::Texture>(std::max(1, core::RoundToInt32(width * scale)),
                                                       std::max(1, core::RoundToInt32(height * scale)));
  }
  player.texture = _renderTexture;
  Show(_renderTexture);
  player.Play();
}

void ArenaVideoPlayerController::OnFailToLoadVideo(VideoPlayer&, const std::string& message) {
  logging::Error("failed to load video: {0} with message {1}", {videoFolder, message});
  DisableArenaVideo();
}

void ArenaVideoPlayerController::DisableArenaVideo() {
  _videoPlayer->Stop();
  Show(staticTexture);
}

void ArenaVideoPlayerController::Show(const std::shared_ptr<render::Texture>& texture) {
  for (const auto& screen : _screens) screen->texture = texture;
  _stand->SetActive(texture != nullptr);
}

void ArenaVideoPlayerController::OnApplicationPause(bool paused) {
  if (paused)
    _videoPlayer->Stop();
  else
    TryPlayArenaVideo();
}

}  // namespace presentation
