#pragma once

namespace metagame {

// What follows that path in a link that names it in the game's own scheme or on its web host, wherever that
// stands.
std::optional<std::string_view> AfterGamePath(std::string_view url, std::string_view path);

// Cuts the letters, digits, underscores and what else is allowed off the text's start.
std::string TakeWord(std::string_view& text, std::string_view allowed = {});
// Whether it began with that, which is cut off too.
bool Take(std::string_view& text, std::string_view start);

}  // namespace metagame
