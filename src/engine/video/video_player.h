#pragma once

#include <future>

#include "engine/audio/audio_source.h"
#include "engine/core/behaviour.h"
#include "engine/core/task.h"
#include "engine/render/texture.h"

namespace video {

class VideoDecoder;

// Plays a video into a texture, in a loop by default. The video's own sound is heard only with
// `hasNativeSound`, and if it isn't compressed. Pictures are decoded on another thread: a slow device shows
// fewer of them, but the video takes as long as on others.
class VideoPlayer : public core::Behaviour {
 public:
  std::string source;                        // a file, or an address from which it is fetched whole
  std::shared_ptr<render::Texture> texture;  // receives the pictures, which are scaled to its size
  bool isLooping = true;
  bool hasNativeSound = false;                 // takes effect at the next Play
  core::Event<VideoPlayer&> LoopPointReached;  // the end was reached, also if it doesn't loop
  core::Event<VideoPlayer&> PrepareCompleted;  // from now on the video's size is known, and it can play
  core::Event<VideoPlayer&, const std::string&> ErrorReceived;

  void Prepare();  // loads `source`; stops what was playing
  void Play();
  void Stop();  // also unloads the video
  bool IsPrepared() const { return _decoder != nullptr; }
  bool IsPlaying() const { return _isPlaying; }
  int Width() const;
  int Height() const;

 protected:
  void Update() override;
  void OnDisable() override { Stop(); }

 private:
  core::Task<> Load(std::string source, uint32_t attempt);
  void Fail(const std::string& reason);
  void DecodeNext();
  void PlaySound();

  std::shared_ptr<VideoDecoder> _decoder;
  std::future<std::vector<std::byte>> _picture;  // the next picture; destroying this waits for the decoder
  size_t _shown = 0;                             // pictures since the video last began, with those skipped
  double _due = 0;                               // seconds until the next picture; below 0 it is late
  uint32_t _attempt = 0;
  bool _isPlaying = false;
  core::Ref<audio::AudioSource> _sound;
};

}  // namespace video
