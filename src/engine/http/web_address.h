#pragma once

namespace http {

std::string PercentDecoded(std::string_view text);  // invalid escapes stay as they are
bool IsWebAddress(std::string_view text);
// Returns the full address of a link on a page. The link may be relative to the page's address.
std::string CompleteAddress(const std::string& page, const std::string& link);

}  // namespace http
