#include "engine/http/url.h"

#include <curl/curl.h>

namespace http {

static CURLU* Of(void* handle) { return static_cast<CURLU*>(handle); }

static std::string Part(void* url, CURLUPart part, unsigned flags = 0) {
  char* text = nullptr;
  if (curl_url_get(Of(url), part, &text, flags) != CURLUE_OK) return {};
  const std::unique_ptr<char, void (*)(void*)> owner(text, curl_free);
  return text;
}

std::string PercentEncoded(std::string_view text, std::string_view kept) {
  std::string encoded;
  for (const char c : text) {
    const auto byte = static_cast<uint8_t>(c);
    if (byte < 0x80 && (std::isalnum(byte) || std::string_view("-._~").find(c) != std::string_view::npos ||
                        kept.find(c) != std::string_view::npos)) {
      encoded += c;
    } else {
      encoded += '%';
      encoded += "0123456789ABCDEF"[byte >> 4];
      encoded += "0123456789ABCDEF"[byte & 15];
    }
  }
  return encoded;
}

std::optional<Url> Url::Parse(const std::string& text) {
  Handle handle(curl_url(), [](void* url) { curl_url_cleanup(Of(url)); });
  if (text.find('\0') != text.npos ||
      curl_url_set(Of(handle.get()), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK)
    return std::nullopt;
  const std::string scheme = Part(handle.get(), CURLUPART_SCHEME);
  if (scheme != "http" && scheme != "https") return std::nullopt;
  return Url(std::move(handle));
}

std::string Url::Host() const {
  std::string host = Part(_handle.get(), CURLUPART_HOST);
  std::ranges::transform(host, host.begin(), [](uint8_t c) { return std::tolower(c); });
  return host;
}

void Url::SetHost(const std::string& host) {
  curl_url_set(Of(_handle.get()), CURLUPART_HOST, host.c_str(), 0);
}

std::string Url::Path() const { return Part(_handle.get(), CURLUPART_PATH); }

void Url::AddToQuery(std::string_view name, std::string_view value) {
  const std::string parameter = PercentEncoded(name) + "=" + PercentEncoded(value);
  curl_url_set(Of(_handle.get()), CURLUPART_QUERY, parameter.c_str(), CURLU_APPENDQUERY);
}

std::string Url::ToString(bool withDefaultPort) const {
  return Part(_handle.get(), CURLUPART_URL, withDefaultPort ? 0 : CURLU_NO_DEFAULT_PORT);
}

}  // namespace http
