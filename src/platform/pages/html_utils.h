#pragma once

namespace platform {

inline constexpr std::string_view kHtmlSpaces = " \t\r\n\f\v";

// Decodes character references: "&amp;", "&#38;" and "&#x26;" become "&", "&nbsp;" a plain space. Unknown
// names stay as they are.
std::string DecodeHtml(std::string_view text);
std::string EncodeHtml(std::string_view text);  // escapes characters that would be mark-up

}  // namespace platform
