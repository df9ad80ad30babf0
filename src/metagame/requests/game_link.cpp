/*
 * Reads links from front to back through string views: AfterGamePath finds where the game's part
 * starts, and TakeWord and Take cut pieces off the caller's view, whose text must outlive it.
 */
#include "metagame/requests/game_link.h"

#include "engine/core/environment.h"

namespace metagame {

std::optional<std::string_view> AfterGamePath(std::string_view url, std::string_view path) {
  for (std::string place :
       {"https://" + core::Environment::At("links").host + "/", std::string("courtfall://")}) {
    place += path;
    if (const size_t found = url.find(place); found != url.npos) return url.substr(found + place.size());
  }
  return std::nullopt;
}

std::string TakeWord(std::string_view& text, std::string_view allowed) {
  const auto end = std::ranges::find_if_not(text, [&](char c) {
    // The cast matters, as std::isalnum is undefined for the negative values that a plain char can
    // hold.
    return std::isalnum(static_cast<uint8_t>(c)) || c == '_' || allowed.find(c) != allowed.npos;
  });
  const std::string word(text.begin(), end);
  text.remove_prefix(word.size());
  return word;
}

bool Take(std::string_view& text, std::string_view start) {
  if (!text.starts_with(start)) return false;
  text.remove_prefix(start.size());
  return true;
}

}  // namespace metagame
