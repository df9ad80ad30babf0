#include "platform/pages/video_description.h"

#include "engine/core/text.h"

namespace platform {

namespace {

// Returns the text behind `part`. Empty if `part` isn't there.
std::string_view After(std::string_view text, std::string_view part) {
  const size_t found = text.find(part);
  return found == text.npos ? "" : text.substr(found + part.size());
}

std::string UpToQuote(std::string_view text) {
  size_t end = text.find('"');
  while (end != text.npos && end > 0 && text[end - 1] == '\\') end = text.find('"', end + 1);
  return end == text.npos ? "" : core::Replace(text.substr(0, end), "\\\"", "\"");
}

std::string ReadAddress(std::string_view text) {
  const size_t start = text.find("http");
  return start == text.npos ? "" : core::Replace(UpToQuote(text.substr(start)), "\\", "");
}

struct Thumbnail {
  std::string_view Key;
  const char *Width, *Height;
};

void TakeSize(VideoDescription& video, const Thumbnail& thumbnail) {
  video.Width = thumbnail.Width;
  video.Height = thumbnail.Height;
}

}  // namespace

VideoDescription VideoDescription::ReadYoutube(std::string_view answer) {
  constexpr Thumbnail kThumbnails[] = {{"sddefault", "640px", "480px"},
                                       {"hqdefault", "480px", "360px"},
                                       {"mqdefault", "320px", "180px"},
                                       {"default", "120px", "90px"}};
  VideoDescription video;
  video.Title = UpToQuote(After(After(After(answer, "\"media$title\""), "\"$t\""), "\""));
  const std::string_view pictures = After(answer, "\"media$thumbnail\"");
  if (!pictures.empty()) TakeSize(video, std::end(kThumbnails)[-1]);
  for (const Thumbnail& thumbnail : kThumbnails) {
    const size_t key = pictures.find(thumbnail.Key);
    if (key == pictures.npos) continue;
    const size_t start = pictures.rfind("http", key);  // the key is a part of the address
    if (start != pictures.npos) video.ImageUrl = ReadAddress(pictures.substr(start));
    TakeSize(video, thumbnail);
    break;
  }
  video.LinkUrl = ReadAddress(After(answer, "\"link\""));
  return video;
}

VideoDescription VideoDescription::ReadVimeo(std::string_view answer) {
  constexpr Thumbnail kThumbnails[] = {{"thumbnail_large", "640px", "360px"},
                                       {"thumbnail_medium", "200px", "150px"},
                                       {"thumbnail_small", "100px", "75px"}};
  VideoDescription video;
  video.Title = UpToQuote(After(After(answer, "\"title\""), "\""));
  TakeSize(video, std::end(kThumbnails)[-1]);
  for (const Thumbnail& thumbnail : kThumbnails) {
    const std::string_view picture = After(answer, thumbnail.Key);
    if (picture.empty()) continue;
    video.ImageUrl = ReadAddress(picture);
    TakeSize(video, thumbnail);
    break;
  }
  video.LinkUrl = ReadAddress(After(answer, "\"url\""));
  return video;
}

}  // namespace platform
