#include "engine/video/video_decoder.h"

#include <wels/codec_api.h>

#include "engine/core/error.h"
#include "engine/core/numbers.h"

namespace video {

// A decoded picture: its brightness, and two colours at half the size. Valid until the decoder's next call.
struct VideoDecoder::Planes {
  const uint8_t* data[3] = {};
  int width = 0, height = 0, stride[2] = {};

  std::vector<std::byte> ToRgba(int targetWidth, int targetHeight) const {
    std::vector<std::byte> pixels(size_t(targetWidth) * size_t(targetHeight) * 4);
    std::byte* out = pixels.data();
    for (int row = targetHeight - 1; row >= 0; --row) {
      const int y = row * height / targetHeight;
      for (int column = 0; column < targetWidth; ++column) {
        const int x = column * width / targetWidth;
        const auto colour = [&](int plane) { return data[plane][y / 2 * stride[1] + x / 2] - 128; };
        const int light = 298 * (data[0][y * stride[0] + x] - 16) + 128, blue = colour(1), red = colour(2);
        for (const int value :
             {light + 409 * red, light - 100 * blue - 208 * red, light + 516 * blue, 255 << 8})
          *out++ = std::byte(core::Clamp(value >> 8, 0, 255));
      }
    }
    return pixels;
  }
};

VideoDecoder::VideoDecoder(Mp4 video) : _video(std::move(video)) {
  if (WelsCreateDecoder(&_decoder) != 0 || !_decoder)
    throw core::InvalidOperation("no decoder for videos can be had");
  SDecodingParam parameters{};
  parameters.sVideoProperty.eVideoBsType = VIDEO_BITSTREAM_AVC;
  parameters.eEcActiveIdc = ERROR_CON_SLICE_COPY;
  int silent = WELS_LOG_QUIET;
  _decoder->SetOption(DECODER_OPTION_TRACE_LEVEL, &silent);
  if (_decoder->Initialize(&parameters) != 0) {
    WelsDestroyDecoder(_decoder);
    throw core::InvalidOperation("the decoder for videos doesn't start");
  }
}

VideoDecoder::~VideoDecoder() {
  _decoder->Uninitialize();
  WelsDestroyDecoder(_decoder);
}

double VideoDecoder::SecondsPerFrame() const {
  constexpr double least = 1.0 / 60, usual = 1.0 / 25;
  return _video.seconds > 0 ? std::max(_video.seconds / double(_video.samples.size()), least) : usual;
}

// Returns true if a picture came out. They come out in display order, so not every call gives one.
bool VideoDecoder::Feed(const std::string& packed, Planes& planes) {
  SBufferInfo info{};
  unsigned char* data[3] = {};
  if (packed.empty())
    _decoder->FlushFrame(data, &info);
  else
    _decoder->DecodeFrameNoDelay(reinterpret_cast<const unsigned char*>(packed.data()), int(packed.size()),
                                 data, &info);
  if (info.iBufferStatus != 1 || !data[0]) return false;
  const SSysMEMBuffer& buffer = info.UsrData.sSystemBuffer;
  planes = {
      {data[0], data[1], data[2]}, buffer.iWidth, buffer.iHeight, {buffer.iStride[0], buffer.iStride[1]}};
  return true;
}

VideoDecoder::Planes VideoDecoder::Decode() {
  Planes planes;
  for (size_t tries = 0; tries < 2 * _video.samples.size() + 2; ++tries) {
    if (_next < _video.samples.size()) {
      std::string packed = std::exchange(_isRewound, false) ? _video.Header() : std::string();
      if (Feed(packed + _video.Picture(_next++), planes)) return planes;
    } else if (Feed({}, planes)) {
      return planes;
    } else {
      _next = 0;
      _isRewound = true;
    }
  }
  throw core::Format("no picture of the video can be read");
}

std::vector<std::byte> VideoDecoder::Next(int width, int height) { return Decode().ToRgba(width, height); }

void VideoDecoder::Skip(size_t pictures) {
  for (; pictures > 0; --pictures) Decode();
}

}  // namespace video
