#pragma once

namespace http {

// Keeps letters, digits, "-._~" and what else is named.
std::string PercentEncoded(std::string_view text, std::string_view kept = {});

// An address, read by the same rules as Send goes by: the host it names is the one that gets the request.
class Url {
 public:
  static std::optional<Url> Parse(
      const std::string& text);  // none unless it is a whole http or https address

  std::string Host() const;  // in lower case
  std::string Path() const;  // from its first slash on
  void AddToQuery(std::string_view name, std::string_view value);
  std::string ToString(bool withDefaultPort = true) const;

 private:
  using Handle = std::unique_ptr<void, void (*)(void*)>;
  explicit Url(Handle handle) : _handle(std::move(handle)) {}

  Handle _handle;
};

}  // namespace http
