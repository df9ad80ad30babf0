#include "engine/core/json_text.h"

#include "engine/core/utf8.h"

namespace json {

// True if a text needs no escaping, as nearly all texts.
static bool IsPlain(std::string_view text) {
  return std::ranges::all_of(text, [](uint8_t c) { return c >= 0x20 && c <= 0x7F && c != '"' && c != '\\'; });
}

void AppendText(std::string& out, std::string_view text) {
  if (IsPlain(text)) {
    out += '"';
    out += text;
    out += '"';
    return;
  }
  // One invalid character would make the whole document unreadable.
  if (!core::utf8::IsValid(text)) return AppendText(out, core::utf8::Sanitized(text));
  out += '"';
  for (const char c : text) {
    switch (c) {
      case '"': out += "\\\""; break;
      case '\\': out += "\\\\"; break;
      case '\n': out += "\\n"; break;
      case '\r': out += "\\r"; break;
      case '\t': out += "\\t"; break;
      default:
        if (static_cast<unsigned char>(c) < 0x20) {
          char escaped[8];
          std::snprintf(escaped, sizeof escaped, "\\u%04x", c);
          out += escaped;
        } else {
          out += c;
        }
    }
  }
  out += '"';
}

}  // namespace json
