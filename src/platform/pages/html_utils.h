#pragma once

namespace platform {

inline constexpr std::string_view kHtmlSpaces = " \t\r\n\f\v";

// "&amp;", "&#38;" and "&#x26;" are a "&". What nobody knows stays as it is; "&nbsp;" is a plain space.
std::string DecodeHtml(std::string_view text);
std::string EncodeHtml(std::string_view text);  // so that it is no mark-up

}  // namespace platform
