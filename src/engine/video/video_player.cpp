#include "engine/video/video_player.h"

#include "engine/core/files.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/http/http_client.h"
#include "engine/video/video_decoder.h"

namespace video {

int VideoPlayer::Width() const { return _decoder ? _decoder->Video().width : 0; }
int VideoPlayer::Height() const { return _decoder ? _decoder->Video().height : 0; }

void VideoPlayer::Prepare() {
  Stop();
  Load(source, _attempt).Forget();
}

core::Task<> VideoPlayer::Load(std::string source, uint32_t attempt) {
  const core::Ref<VideoPlayer> self(this);
  std::string bytes, error;
  if (source.find("://") != source.npos) {
    http::Request request{.url = source, .patience = 30};
    http::Response response = co_await http::Send(std::move(request));
    if (!response.IsSuccess())
      error = response.HasAnswer() ? "HTTP " + std::to_string(response.status) : response.error;
    bytes = std::move(response.body);
  } else if (auto file = core::ReadFile(source)) {
    bytes = std::move(*file);
  } else {
    error = "there is no such file";
  }
  if (!self || attempt != _attempt) co_return;  // another video was requested meanwhile
  try {
    if (error.empty()) _decoder = std::make_shared<VideoDecoder>(Mp4::Read(std::move(bytes)));
  } catch (const core::Error& unreadable) {
    error = unreadable.what();
  }
  if (error.empty())
    PrepareCompleted(*this);
  else
    Fail(error);
}

void VideoPlayer::Fail(const std::string& reason) {
  Stop();
  ErrorReceived(*this, reason);
}

void VideoPlayer::Play() {
  if (!_decoder || !texture || std::exchange(_isPlaying, true)) return;
  _due = 0;
  _shown = 0;
  DecodeNext();
  PlaySound();
}

void VideoPlayer::PlaySound() {
  const Mp4& video = _decoder->Video();
  if (!hasNativeSound || video.sound.empty()) return;
  if (!_sound) _sound = &GetObject().Add<audio::AudioSource>();
  if (!_sound->clip) {
    _sound->clip = std::make_shared<audio::Clip>(audio::Clip{video.sound});
    _sound->pitch = float(video.soundRate) / audio::SampleRate;
  }
  _sound->Play();
}

void VideoPlayer::Stop() {
  ++_attempt;
  _isPlaying = false;
  if (_sound) {
    _sound->Stop();
    _sound->clip = nullptr;
  }
  if (_picture.valid()) _picture.wait();
  _picture = {};
  _decoder = nullptr;
}

// Skips pictures whose time is over, but only a few at a time: if decoding itself is too slow, skipping more
// wouldn't help. The last picture always shows.
void VideoPlayer::DecodeNext() {
  constexpr size_t mostSkipped = 4;
  const double seconds = _decoder->SecondsPerFrame();
  size_t skipped = 0;
  const size_t last = _decoder->Video().samples.size() - 1;
  for (; skipped < mostSkipped && _due <= -seconds && _shown < last; ++skipped) {
    _due += seconds;
    ++_shown;
  }
  _picture = std::async(std::launch::async,
                        [decoder = _decoder, skipped, width = texture->Width(), height = texture->Height()] {
                          decoder->Skip(skipped);
                          return decoder->Next(width, height);
                        });
}

void VideoPlayer::Update() {
  if (!_isPlaying) return;
  _due -= core::Time::UnscaledDelta();  // keeps up with the sound, which plays on while the game stalls
  if (_due <= 0 && _shown == _decoder->Video().samples.size()) {
    _shown = 0;
    _due = 0;
    _isPlaying = isLooping;
    LoopPointReached(*this);
    if (!_isPlaying) return;
    PlaySound();
  }
  if (_due > 0 || _picture.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  try {
    std::ranges::copy(_picture.get(), texture->Bytes().begin());
  } catch (const core::Error& error) {
    return Fail(error.what());
  }
  texture->Changed();
  ++_shown;
  _due += _decoder->SecondsPerFrame();
  DecodeNext();
}

}  // namespace video
