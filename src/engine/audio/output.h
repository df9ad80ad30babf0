#pragma once

namespace audio {

class Mixer;

// Plays a mixer on the machine's loudspeakers. Without any it stays silent, and says so once in the log.
class Output {
 public:
  explicit Output(Mixer& mixer);
  ~Output();
  Output(const Output&) = delete;
  Output& operator=(const Output&) = delete;

  // If false, the loudspeakers don't call the mixer, so other threads may.
  bool IsRunning() const { return _device != 0 && !_isPaused; }
  void SetPaused(bool paused);  // while the program is in the background

 private:
  uint32_t _device = 0;
  bool _isPaused = false;
};

}  // namespace audio
