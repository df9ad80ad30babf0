/*
 * Decodes percent escapes, recognises web addresses by their prefix and joins a link with the
 * address of its page, all as plain text and without keeping state.
 */
#include "engine/http/web_address.h"

namespace http {

std::string PercentDecoded(std::string_view text) {
  std::string decoded;
  for (size_t i = 0; i < text.size(); ++i) {
    uint8_t byte = 0;
    const char* digits = text.data() + i + 1;
    // Both characters must be hex digits: %41 becomes A, while %4G stops from_chars after one
    // digit and keeps its percent sign.
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2)
      i += 2;
    else
      byte = static_cast<uint8_t>(text[i]);
    decoded += static_cast<char>(byte);
  }
  return decoded;
}

bool IsWebAddress(std::string_view text) {
  return text.starts_with("http://") || text.starts_with("https://");
}

std::string CompleteAddress(const std::string& page, const std::string& link) {
  if (link.find("://") != link.npos || !IsWebAddress(page)) return link;
  const size_t host = page.find("://") + 3;
  if (link.starts_with("//")) return page.substr(0, host - 2) + link;
  const std::string place = page.substr(0, page.find_first_of("?#"));
  // On a page at /c/d?x, the link e becomes /c/e. Without a path, the last slash is the scheme's,
  // below host.
  const size_t root = std::min(place.find('/', host), place.size()), folder = place.rfind('/');
  if (link.starts_with('/')) return place.substr(0, root) + link;
  if (link.starts_with('?')) return place + link;
  return (folder < host ? place : place.substr(0, folder)) + "/" + link;
}

}  // namespace http
