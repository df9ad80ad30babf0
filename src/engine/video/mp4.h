#pragma once

namespace video {

// The compressed pictures of an MP4 file, in decoding order. Its sound is available if it isn't compressed.
struct Mp4 {
  struct Sample {
    size_t offset, size;
  };

  std::string bytes;  // the file
  int width = 0, height = 0;
  double seconds = 0;
  int lengthPrefixSize = 4;  // bytes in front of each part of a picture, which hold its length
  std::vector<std::string> parameterSets;
  std::vector<Sample> samples;
  std::vector<float> sound;  // one channel, from −1 to 1; empty without any
  int soundRate = 0;         // samples a second

  // Throws core::Format when the file holds no H.264 video.
  static Mp4 Read(std::string bytes);
  // In the form that decoders read: each part begins with a start code.
  std::string Header() const;
  std::string Picture(size_t index) const;
};

}  // namespace video
