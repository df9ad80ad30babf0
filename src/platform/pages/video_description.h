#pragma once

namespace platform {

// The addresses at which two video sites describe their videos. A site without an address isn't asked.
struct VideoServices {
  std::string Youtube, Vimeo;  // "http://host"
};

// A site's description of a video. Pages show it in place of the <iframe> that would play the video.
struct VideoDescription {
  std::string Title, ImageUrl, LinkUrl;
  std::string Width, Height;  // of the picture, as in styles: "640px"

  // These search the sites' answers as plain text. What they don't find stays empty.
  static VideoDescription ReadYoutube(std::string_view answer);
  static VideoDescription ReadVimeo(std::string_view answer);
};

}  // namespace platform
