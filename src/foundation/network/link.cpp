/*
 * Splits an address into scheme, host, path and query by cutting pieces off a view, and looks up
 * query values by name. The order of the cuts matters, since each one relies on the earlier ones.
 */
#include "foundation/network/link.h"

#include "engine/core/text.h"
#include "engine/http/web_address.h"

namespace foundation {

std::optional<Link> Link::Parse(std::string_view url) {
  const size_t colon = url.find("://");
  if (colon == 0 || colon == url.npos) return std::nullopt;
  Link link;
  link.scheme = url.substr(0, colon);
  url = url.substr(colon + 3);
  // Cut off first, so a question mark after the '#' doesn't start a query.
  url = url.substr(0, url.find('#'));
  if (const size_t question = url.find('?'); question != url.npos) {
    // Pieces without '=' are dropped. Decoding follows the splitting, so an encoded '&' or '='
    // stays within its value.
    for (const std::string_view piece : core::Split(url.substr(question + 1), '&'))
      if (const size_t equals = piece.find('='); equals != piece.npos)
        link.query.emplace_back(http::PercentDecoded(piece.substr(0, equals)),
                                http::PercentDecoded(piece.substr(equals + 1)));
    url = url.substr(0, question);
  }
  const size_t slash = std::min(url.find('/'), url.size());
  link.path = url.substr(slash);
  std::string_view host = url.substr(0, slash);
  // Without an '@', rfind gives npos, and npos + 1 is 0: the host stays whole.
  host = host.substr(host.rfind('@') + 1);  // without the user's name, if there is one
  link.host = host.substr(0, host.find(':'));
  return link;
}

const std::string* Link::Find(std::string_view name) const {
  const auto found = std::ranges::find_if(
      query, [&](const auto& parameter) { return core::EqualsIgnoringCase(parameter.first, name); });
  return found == query.end() ? nullptr : &found->second;
}

}  // namespace foundation
