#pragma once

namespace audio {

class Mixer;

// The machine's loudspeakers. Without any it stays silent, and says so once in the log.
class Output {
 public:
  explicit Output(Mixer& mixer);
  ~Output();
  Output(const Output&) = delete;
  Output& operator=(const Output&) = delete;

  bool IsOpen() const { return _device != 0; }
  void SetPaused(bool paused);  // while the program is in the background

 private:
  uint32_t _device = 0;
};

}  // namespace audio
