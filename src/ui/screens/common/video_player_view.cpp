#include "ui/screens/common/video_player_view.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/video/video_player.h"
#include "foundation/client/quality_wrapper.h"
#include "liveops/api/promotional_video_cache.h"
#include "net/storage/s3_file_downloader.h"
#include "ui/kit/loading_circle.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using video::VideoPlayer;

static std::string SelectedLanguage() {
  std::string language = Localization::GetSelectedLanguageId();
  std::ranges::transform(language, language.begin(), [](uint8_t c) { return std::tolower(c); });
  return language;
}

std::string RemoteVideo::GenerateVideoUrl() const {
  return FilePath + "/" + (Localizable ? SelectedLanguage() + "/" : "") + FileName;
}

std::string RemoteVideo::ReplacementImage() const {
  auto image = ReplacementImages.find(SelectedLanguage());
  if (image == ReplacementImages.end()) image = ReplacementImages.find("");
  return image == ReplacementImages.end() ? "" : image->second;
}

RemoteVideoView& RemoteVideoView::Create(theme::Parent parent, bool hasLoadingCircle) {
  Image& image = theme::CreateIcon(parent, "");
  image.GetRect().Fill();
  image.SetEnabled(false);
  auto& view = image.GetObject().Add<RemoteVideoView>();
  view._videoDisplayImage = &image;
  if (hasLoadingCircle) view._loadingContentView = &LoadingCircle::Create(image.GetTransform()).GetObject();
  view.ShowLoading(false);

  auto& player = image.GetObject().Add<VideoPlayer>();
  player.isLooping = false;
  player.PrepareCompleted.Add<&RemoteVideoView::OnVideoReady>(&view);
  player.ErrorReceived.Add<&RemoteVideoView::OnError>(&view);
  player.LoopPointReached.Add<&RemoteVideoView::OnVideoEnd>(&view);
  view._player = &player;
  return view;
}

void RemoteVideoView::ShowLoading(bool shown) {
  if (_loadingContentView) _loadingContentView->SetActive(shown);
}

void RemoteVideoView::Play(const RemoteVideo& video) {
  Stop();
  _sound = video.Sound;
  ShowLoading(true);
  _videoDisplayImage->SetEnabled(false);
  Prepare(video).Forget();
}

void RemoteVideoView::ShowPicture(std::string_view sprite) {
  Stop();
  ShowLoading(false);
  _videoDisplayImage->texture = nullptr;
  _videoDisplayImage->sprite = Sprites::Find(sprite);
  _videoDisplayImage->SetEnabled(true);
  Began();
}

void RemoteVideoView::Stop() {
  _cancel.Cancel();
  _cancel = core::CancelSource();
  _player->Stop();
  _audio.Stop(std::exchange(_sound, VideoSound::None));
}

void RemoteVideoView::WithVideoNativeSound() { _player->hasNativeSound = true; }

void RemoteVideoView::OnDestroy() {
  _cancel.Cancel();
  _audio.Stop(_sound);
}

core::Task<> RemoteVideoView::Prepare(RemoteVideo video) {
  if (!video.File.empty()) {
    _player->source = video.File;
    _player->Prepare();
    co_return;
  }
  const std::string name = video.GenerateVideoUrl();
  std::string source = core::Environment::At("objectStorage").Url() + "/videos/" + name;
  if (video.Cacheable) {
    const auto copy = core::Folders::Data() / "videos" / name;
    if (video.CheckMD5 || !std::filesystem::exists(copy)) {
      try {
        co_await net::S3FileDownloader::DownloadFile(copy, source, "remote-file:" + name, name,
                                                     _cancel.Token());
      } catch (const core::Cancelled&) {
        co_return;
      } catch (const core::Error& error) {
        logging::Error("Error downloading video {name}: {reason}", {name, error.what()});
      }
    }
    // An older copy is played if the storage can't be reached.
    if (std::filesystem::exists(copy)) source = copy.string();
  }
  _player->source = source;
  _player->Prepare();
}

void RemoteVideoView::OnVideoReady(VideoPlayer& player) {
  player.texture = std::make_shared<render::Texture>(player.Width(), player.Height());
  _videoDisplayImage->texture = player.texture;
  _videoDisplayImage->SetEnabled(true);
  ShowLoading(false);
  player.Play();
  _audio.Play(_sound);
  Began();
}

void RemoteVideoView::OnError(VideoPlayer& player, const std::string& message) {
  logging::Error("Error streaming video from {source}: {reason}", {player.source, message});
  // Posted, because the video may fail at once, when its screen isn't presented yet and couldn't close.
  core::DispatchQueue::Post([self = core::Ref<RemoteVideoView>(this)] {
    if (self) self->Failed();
  });
}

VideoPlayerView& VideoPlayerView::Create() {
  auto& view = Canvas::Create("VideoPlayerView").GetObject().Add<VideoPlayerView>();
  Image& ground = theme::CreatePanel(view, {}, Surface(core::Color::Black));
  ground.GetRect().Fill();
  view._all = &ground.GetObject().Add<Group>();
  view._video = &RemoteVideoView::Create(ground);
  view._video->Began.Add<&VideoPlayerView::Appear>(&view);
  for (core::Event<>* ended : {&view._video->Ended, &view._video->Failed})
    ended->Add<&VideoPlayerView::Ended>(&view);
  AnimatedButton& skip = CreateTextButton(ground, "Skip", "video_skip_button");
  skip.Clicked.Add<&VideoPlayerView::OnSkip>(&view);
  view._skipButton = &skip.GetObject();
  view.PlaceSkipButton(false);
  return view;
}

// Places the button below a landscape video. A portrait video fills the screen, so there the button is in the
// upper corner, where it hides least.
void VideoPlayerView::PlaceSkipButton(bool isPortrait) {
  theme::Pin(*_skipButton->Get<AnimatedButton>(), {1, isPortrait ? 1.f : 0.f},
             {-200, isPortrait ? -150.f : 150.f}, {300, 110});
}

void VideoPlayerView::Appear() {
  core::Tween::KillAll(*_all);
  _all->alpha = 1;
}

void VideoPlayerView::OnSkip() {
  VideoAudioCollection().Play(_skipSound);
  Ended();
}

void VideoPlayerView::Setup(const RemoteVideo& video) {
  _skipSound = video.SkipSound;
  const std::string image = foundation::QualityWrapper::EnableVideo() ? "" : video.ReplacementImage();
  const bool isReplaced = !image.empty();
  PlaceSkipButton(video.IsPortrait);
  _skipButton->SetActive(video.Skippable || isReplaced);
  _all->alpha = 0;
  core::TweenTo(*_all, _all->alpha, 1, 0.25f).Delayed(0.75f);
  isReplaced ? _video->ShowPicture(image) : _video->Play(video);
}

VideoPlayerViewController::VideoPlayerViewController(const Services& services, RemoteVideo video)
    : ViewControllerImplementation(VideoPlayerView::Create()), _services(services), _video(std::move(video)) {
  TView().Ended.Add<&VideoPlayerViewController::Leave>(this);
}

void VideoPlayerViewController::Present() {
  _services->MetagameAudio->DimMusic();
  TView().Setup(_video);
}

void VideoPlayerViewController::Dismiss() {
  TView().Stop();
  if (_services) _services->MetagameAudio->UnDimMusic();
}

void VideoPlayerViewController::Back() {
  if (_video.Skippable) Leave();
}

void VideoPlayerViewController::Destroy() {
  const bool wasThere = View() != nullptr;
  ViewControllerImplementation::Destroy();
  if (wasThere) Closed.Raise();
}

PromotionalVideoViewController::PromotionalVideoViewController(const Services& services)
    : VideoPlayerViewController(services, {.IsPortrait = services->PromotionalVideoCache->IsPortrait(),
                                           .File = services->PromotionalVideoCache->VideoLocation()}),
      _services(services) {
  SetNativeSoundOn();
}

void PromotionalVideoViewController::Present() {
  VideoPlayerViewController::Present();
  _services->MetagameAudio->SetMusicState(MusicState::None);
}

void PromotionalVideoViewController::Dismiss() {
  VideoPlayerViewController::Dismiss();
  if (!_services) return;
  _services->MetagameAudio->SetMusicState(MusicState::MainMenu);
  _services->PromotionalVideoCache->RegisterImpression();
}

std::shared_ptr<VideoPlayerViewController> CreateVideoPlayerViewController(const Services& services,
                                                                           RemoteVideo video) {
  return core::Make<VideoPlayerViewController>(services, std::move(video));
}
std::shared_ptr<VideoPlayerViewController> CreatePromotionalVideoViewController(const Services& services) {
  return core::Make<PromotionalVideoViewController>(services);
}

}  // namespace ui
