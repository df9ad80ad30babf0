#pragma once

namespace platform {

// Where two video sites tell what a video is called and how it looks. Without an address nobody is asked.
struct VideoServices {
  std::string Youtube, Vimeo;  // "http://host"
};

// What they answer. Pages show it in place of the <iframe> that would play the video.
struct VideoDescription {
  std::string Title, ImageUrl, LinkUrl;
  std::string Width, Height;  // of the picture, as styles have it

  // The answers are searched as plain text: what isn't there stays empty.
  static VideoDescription ReadYoutube(std::string_view answer);
  static VideoDescription ReadVimeo(std::string_view answer);
};

}  // namespace platform
