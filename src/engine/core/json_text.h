#pragma once

namespace json {

// Appends a text in quotes, escaped. What isn't UTF-8 in it is replaced.
void AppendText(std::string& out, std::string_view text);

}  // namespace json
