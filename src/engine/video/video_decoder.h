#pragma once

#include "engine/video/mp4.h"

class ISVCDecoder;

namespace video {

// Unpacks the pictures of a video one after the other, and after the last one from the start again.
class VideoDecoder {
 public:
  explicit VideoDecoder(Mp4 video);
  ~VideoDecoder();
  const Mp4& Video() const { return _video; }
  double SecondsPerFrame() const;

  // RGBA rows from the bottom up, in the size asked for. Throws core::Format when nothing can be read.
  std::vector<std::byte> Next(int width, int height);
  void Skip(size_t pictures);  // in less time than Next takes; throws as it does

 private:
  struct Planes;
  Planes Decode();
  bool Feed(const std::string& packed, Planes& planes);

  const Mp4 _video;
  ISVCDecoder* _decoder = nullptr;
  size_t _next = 0;  // past the last sample, the decoder still hands out the pictures that it holds
  bool _isRewound = true;
};

}  // namespace video
