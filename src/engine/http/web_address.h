#pragma once

namespace http {

std::string PercentDecoded(std::string_view text);  // what encodes nothing stays as it is
bool IsWebAddress(std::string_view text);
// Where a link on a page leads, which may leave out what it has in common with the page's own address.
std::string CompleteAddress(const std::string& page, const std::string& link);

}  // namespace http
