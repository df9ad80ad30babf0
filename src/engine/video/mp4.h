#pragma once

namespace video {

// The pictures of an MP4 file, still packed, in the order in which they are to be decoded. Its sound is there if
// it was never packed.
struct Mp4 {
  struct Sample {
    size_t offset, size;
  };

  std::string bytes;  // the file
  int width = 0, height = 0;
  double seconds = 0;
  int nameLength = 4;  // bytes before each part of a picture, which tell how long it is
  std::vector<std::string> parameterSets;
  std::vector<Sample> samples;
  std::vector<float> sound;  // one channel, from −1 to 1; empty without any
  int soundRate = 0;         // how many of these a second

  // Throws core::Format when the file holds no H.264 video.
  static Mp4 Read(std::string bytes);
  // In the form that decoders read: each part begins with a start code.
  std::string Header() const;
  std::string Picture(size_t index) const;
};

}  // namespace video
