#pragma once

namespace http {

// Encodes everything but letters, digits, "-._~" and the characters in `kept`.
std::string PercentEncoded(std::string_view text, std::string_view kept = {});

// A web address, parsed by the same rules that Send uses: Host is where the request goes.
class Url {
 public:
  static std::optional<Url> Parse(
      const std::string& text);  // nullopt unless it is a whole http or https address

  std::string Host() const;  // in lower case
  void SetHost(const std::string& host);
  std::string Path() const;  // from its first slash on
  void AddToQuery(std::string_view name, std::string_view value);
  std::string ToString(bool withDefaultPort = true) const;

 private:
  using Handle = std::unique_ptr<void, void (*)(void*)>;
  explicit Url(Handle handle) : _handle(std::move(handle)) {}

  Handle _handle;
};

}  // namespace http
