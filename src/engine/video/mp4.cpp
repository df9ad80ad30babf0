#include "engine/video/mp4.h"

#include "engine/core/error.h"
#include "engine/core/log.h"

namespace video {
namespace {

constexpr std::string_view kStartCode("\0\0\0\1", 4);
constexpr size_t kMaxSamples = 1'000'000;

// Reads numbers from the front and never beyond the end.
class Cursor {
 public:
  explicit Cursor(std::string_view rest) : _rest(rest) {}
  bool IsEmpty() const { return _rest.empty(); }
  std::string_view Take(uint64_t count) {
    if (count > _rest.size()) throw core::Format("the video file is cut off");
    const std::string_view taken = _rest.substr(0, size_t(count));
    _rest.remove_prefix(size_t(count));
    return taken;
  }
  uint64_t Number(size_t bytes) {
    uint64_t number = 0;
    for (const unsigned char byte : Take(bytes)) number = number << 8 | byte;
    return number;
  }
  uint32_t Int() { return uint32_t(Number(4)); }
  std::string_view Rest() const { return _rest; }

 private:
  std::string_view _rest;
};

// Follows a path of nested boxes and returns the content of the last one, or nullopt if one is missing.
std::optional<std::string_view> Find(std::string_view inside, std::initializer_list<std::string_view> path,
                                     const std::function<bool(std::string_view)>& isMeant = nullptr) {
  for (const std::string_view name : path) {
    std::optional<std::string_view> found;
    for (Cursor boxes(inside); !found && !boxes.IsEmpty();) {
      const std::string_view whole = boxes.Rest();
      uint64_t size = boxes.Int(), head = 8;
      const std::string_view type = boxes.Take(4);
      if (size == 1) {
        size = boxes.Number(8);
        head = 16;
      } else if (size == 0) {
        size = whole.size();
      }
      if (size < head) throw core::Format("a box of the video file is smaller than its name");
      const std::string_view content = boxes.Take(size - head);
      if (type == name && (!isMeant || isMeant(content))) found = content;
    }
    if (!found) return std::nullopt;
    inside = *found;
  }
  return inside;
}

std::string_view Get(std::string_view inside, std::initializer_list<std::string_view> path) {
  const auto found = Find(inside, path);
  if (!found) throw core::Format("the video file has no \"" + std::string(*(path.end() - 1)) + "\"");
  return *found;
}

// Returns the samples' sizes, in order.
std::vector<uint32_t> SizesOf(std::string_view table) {
  Cursor in(table);
  in.Take(4);
  const uint32_t common = in.Int(), count = in.Int();
  if (count > kMaxSamples) throw core::Format("the video file has too many pictures");
  std::vector<uint32_t> sizes(count, common);
  if (common == 0)
    for (uint32_t& size : sizes) size = in.Int();
  return sizes;
}

// Samples lie in chunks: one table says how many are in each chunk, another where the chunks begin. Calls
// `call` for each chunk, until it returns false.
void ForEachChunk(std::string_view tables, const std::function<bool(uint64_t offset, uint32_t count)>& call) {
  const auto small = Find(tables, {"stco"});
  Cursor chunks(small ? *small : Get(tables, {"co64"})), runs(Get(tables, {"stsc"}));
  chunks.Take(4);
  runs.Take(4);
  const uint32_t chunkCount = chunks.Int();
  uint32_t runsLeft = runs.Int(), nextRun = runsLeft ? runs.Int() : 0, inChunk = 0;
  for (uint32_t chunk = 1; chunk <= chunkCount; ++chunk) {
    const uint64_t offset = chunks.Number(small ? 4 : 8);
    if (runsLeft && chunk == nextRun) {
      inChunk = runs.Int();
      runs.Int();
      nextRun = --runsLeft ? runs.Int() : 0;
    }
    if (!call(offset, inChunk)) return;
  }
}

void ExpectInside(uint64_t offset, uint64_t size, size_t fileSize) {
  if (offset > fileSize || size > fileSize - offset) throw core::Format("the video file is cut off");
}

std::vector<Mp4::Sample> PlacesOf(std::string_view tables, size_t fileSize) {
  const std::vector<uint32_t> sizes = SizesOf(Get(tables, {"stsz"}));
  std::vector<Mp4::Sample> places;
  places.reserve(sizes.size());
  ForEachChunk(tables, [&](uint64_t offset, uint32_t count) {
    for (uint32_t i = 0; i < count && places.size() < sizes.size(); ++i) {
      const uint32_t size = sizes[places.size()];
      ExpectInside(offset, size, fileSize);
      places.push_back({size_t(offset), size});
      offset += size;
    }
    return places.size() < sizes.size();
  });
  if (places.size() != sizes.size() || places.empty()) throw core::Format("the video file lacks pictures");
  return places;
}

double SecondsOf(std::string_view header) {
  Cursor in(header);
  const bool isLong = in.Int() >> 24 == 1;
  in.Take(isLong ? 16 : 8);
  const double perSecond = in.Int();
  const double duration = double(in.Number(isLong ? 8 : 4));
  return perSecond > 0 ? duration / perSecond : 0;
}

void ReadDescription(std::string_view entry, Mp4& video) {
  Cursor in(entry);
  in.Take(24);
  video.width = int(in.Number(2));
  video.height = int(in.Number(2));
  if (video.width == 0 || video.height == 0) throw core::Format("the video has no size");
  in.Take(50);
  Cursor setup(Get(in.Rest(), {"avcC"}));
  setup.Take(4);
  video.lengthPrefixSize = int(setup.Number(1) & 3) + 1;
  for (const uint64_t mask : {0x1F, 0xFF})  // sequence parameter sets, then picture parameter sets
    for (uint64_t left = setup.Number(1) & mask; left > 0; --left)
      video.parameterSets.emplace_back(setup.Take(setup.Number(2)));
}

// Reads 16-bit samples, with the lower or the higher byte first. Several channels become one.
void ReadSound(std::string_view entry, bool lowerFirst, std::string_view tables, Mp4& video) {
  Cursor in(entry);
  in.Take(16);
  const size_t channels = in.Number(2), bits = in.Number(2);
  in.Take(4);
  video.soundRate = int(in.Int() >> 16);
  if (channels == 0 || bits != 16 || video.soundRate == 0) return;
  const size_t frame = 2 * channels;
  ForEachChunk(tables, [&](uint64_t offset, uint32_t count) {
    // Chunks that overlap must not add up to more than the file holds.
    ExpectInside(0, (video.sound.size() + count) * uint64_t{frame}, video.bytes.size());
    ExpectInside(offset, count * uint64_t{frame}, video.bytes.size());
    const std::string_view chunk = std::string_view(video.bytes).substr(size_t(offset), count * frame);
    for (size_t at = 0; at < chunk.size(); at += frame) {
      float sum = 0;
      for (size_t i = at; i < at + frame; i += 2) {
        const auto high = uint8_t(chunk[lowerFirst ? i + 1 : i]),
                   low = uint8_t(chunk[lowerFirst ? i : i + 1]);
        sum += float(int16_t(high << 8 | low)) / 32768;
      }
      video.sound.push_back(sum / float(channels));
    }
    return true;
  });
}

std::optional<std::string_view> TablesOf(std::string_view track) {
  return Find(track, {"mdia", "minf", "stbl"});
}

bool IsSound(std::string_view track) {
  const auto kind = Find(track, {"mdia", "hdlr"});
  return kind && kind->size() >= 12 && kind->substr(8, 4) == "soun";
}

// Returns the description of a track's samples, or nullopt if they have another format. The table's first 8
// bytes only count its entries.
std::optional<std::string_view> DescriptionOf(std::string_view track, std::string_view format = "avc1") {
  const auto tables = TablesOf(track);
  const auto descriptions = tables ? Find(*tables, {"stsd"}) : std::nullopt;
  if (!descriptions || descriptions->size() < 8) return std::nullopt;
  return Find(descriptions->substr(8), {format});
}

}  // namespace

Mp4 Mp4::Read(std::string bytes) {
  Mp4 video;
  video.bytes = std::move(bytes);
  const auto track = Find(Get(video.bytes, {"moov"}), {"trak"},
                          [](std::string_view content) { return DescriptionOf(content).has_value(); });
  if (!track) throw core::Format("the file holds no H.264 video");
  ReadDescription(*DescriptionOf(*track), video);
  video.seconds = SecondsOf(Get(*track, {"mdia", "mdhd"}));
  video.samples = PlacesOf(*TablesOf(*track), video.bytes.size());
  for (const std::string_view format : {"sowt", "twos"}) {
    const auto isMeant = [&](std::string_view content) { return DescriptionOf(content, format).has_value(); };
    const auto sound = Find(Get(video.bytes, {"moov"}), {"trak"}, isMeant);
    if (sound && video.sound.empty())
      ReadSound(*DescriptionOf(*sound, format), format == "sowt", *TablesOf(*sound), video);
  }
  if (video.sound.empty() && Find(Get(video.bytes, {"moov"}), {"trak"}, IsSound))
    logging::Warning("A video plays silently: its sound is compressed, and only 16-bit PCM is heard");
  return video;
}

std::string Mp4::Header() const {
  std::string header;
  for (const std::string& set : parameterSets) header.append(kStartCode).append(set);
  return header;
}

std::string Mp4::Picture(size_t index) const {
  const Sample& sample = samples.at(index);
  std::string picture;
  for (Cursor in(std::string_view(bytes).substr(sample.offset, sample.size)); !in.IsEmpty();)
    picture.append(kStartCode).append(in.Take(in.Number(size_t(lengthPrefixSize))));
  return picture;
}

}  // namespace video
