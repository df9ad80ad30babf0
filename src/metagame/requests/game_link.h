#pragma once

namespace metagame {

// Returns what follows `path` in a link with the game's own scheme or web host, which may begin anywhere in
// `url`. Nullopt if there is no such link.
std::optional<std::string_view> AfterGamePath(std::string_view url, std::string_view path);

// Removes letters, digits, underscores and `allowed` characters from the start of `text`, and returns them.
std::string TakeWord(std::string_view& text, std::string_view allowed = {});
// Removes `start` from the start of `text`. Returns false if `text` doesn't begin with it.
bool Take(std::string_view& text, std::string_view start);

}  // namespace metagame
