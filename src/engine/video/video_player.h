#pragma once

#include <future>

#include "engine/audio/audio_source.h"
#include "engine/core/behaviour.h"
#include "engine/core/task.h"
#include "engine/render/texture.h"

namespace video {

class VideoDecoder;

// Shows a video, over and over unless told otherwise. Its own sound is heard if it is asked for and was never packed.
// Pictures are unpacked beside the game's own work, so a slow device shows fewer of them.
class VideoPlayer : public core::Behaviour {
 public:
  std::string source;                        // a file, or an address from which it is fetched whole
  std::shared_ptr<render::Texture> texture;  // to draw into; its size is that of the pictures
  bool isLooping = true;
  bool hasNativeSound = false;                 // from its next Play on
  core::Event<VideoPlayer&> LoopPointReached;  // the last picture has had its time
  core::Event<VideoPlayer&> PrepareCompleted;  // from now on the video's size is known, and it can play
  core::Event<VideoPlayer&, const std::string&> ErrorReceived;

  void Prepare();  // anew, whatever it did before
  void Play();
  void Stop();  // forgets the video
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
  std::future<std::vector<std::byte>> _picture;  // the next one; it waits for its decoder's work when dropped
  size_t _shown = 0;                             // of this round
  double _due = 0;                               // seconds until it is shown
  uint32_t _attempt = 0;
  bool _isPlaying = false;
  core::Ref<audio::AudioSource> _sound;
};

}  // namespace video
